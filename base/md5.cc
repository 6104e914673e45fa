/*
 * Hashes a text with OpenSSL's one-shot digest function and spells the 16 bytes in hex.
 */
#include "base/md5.h"

#include <fmt/format.h>
#include <openssl/evp.h>

#include <array>
#include <stdexcept>

namespace game {

std::string ToMD5(std::string_view input) {
  if (input.empty()) return {};
  std::array<unsigned char, 16> digest{};
  if (!EVP_Digest(input.data(), input.size(), digest.data(), nullptr, EVP_md5(), nullptr)) {
    throw std::runtime_error("[ToMD5] OpenSSL doesn't provide MD5 on this system.");
  }
  // Each byte takes two digits, so 10 becomes 0a and the length stays 32.
  return fmt::format("{:02x}", fmt::join(digest, ""));
}

}  // namespace game
