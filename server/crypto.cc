/*
 * Hashes text with SHA-256 and encrypts it with AES-256 in counter mode. `Encrypt` puts a new
 * nonce in front of the cipher text and `Decrypt` takes it off again, so only the secret has to be
 * kept elsewhere. Both run the rest through `ApplyCipher`, where a failure of OpenSSL becomes a
 * `std::runtime_error`.
 */
#include "server/crypto.h"

#include <fmt/format.h>
#include <openssl/evp.h>
#include <openssl/sha.h>

#include <array>
#include <memory>
#include <stdexcept>

namespace game::server {
namespace {

// The size of the cipher's counter block. OpenSSL reads that many bytes from the nonce without
// being told its length.
constexpr size_t NONCE_SIZE = 16;

const unsigned char* AsBytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }

std::array<unsigned char, SHA256_DIGEST_LENGTH> Sha256(std::string_view bytes) {
  std::array<unsigned char, SHA256_DIGEST_LENGTH> digest;
  if (!SHA256(AsBytes(bytes), bytes.size(), digest.data())) throw std::runtime_error("[Crypto] SHA-256 failed");
  return digest;
}

/// In counter mode, encrypting and decrypting are the same operation.
std::string ApplyCipher(std::string_view input, std::string_view secret, std::string_view nonce) {
  const auto key = Sha256(fmt::format("encryption key:{}", secret));
  const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(),
                                                                               EVP_CIPHER_CTX_free);
  // Counter mode adds no padding, so the output is as long as the input and no final step is
  // needed.
  std::string output(input.size(), '\0');
  int written = 0;
  if (!cipher || EVP_EncryptInit_ex(cipher.get(), EVP_aes_256_ctr(), nullptr, key.data(), AsBytes(nonce)) != 1 ||
      EVP_EncryptUpdate(cipher.get(), reinterpret_cast<unsigned char*>(output.data()), &written, AsBytes(input),
                        static_cast<int>(input.size())) != 1) {
    throw std::runtime_error("[Crypto] AES failed");
  }
  return output;
}

}  // namespace

std::string Digest(std::string_view bytes) { return fmt::format("{:02x}", fmt::join(Sha256(bytes), "")); }

std::string Encrypt(std::string_view plain, std::string_view secret, Random& random) {
  // A repeated nonce under the same secret would repeat the key stream.
  const std::string nonce = random.Token().substr(0, NONCE_SIZE);
  return nonce + ApplyCipher(plain, secret, nonce);
}

std::string Decrypt(std::string_view encrypted, std::string_view secret) {
  // Exactly 16 bytes pass: they are an encrypted empty text.
  if (encrypted.size() < NONCE_SIZE) throw std::runtime_error("[Crypto] The encrypted text is too short");
  return ApplyCipher(encrypted.substr(NONCE_SIZE), secret, encrypted.substr(0, NONCE_SIZE));
}

}  // namespace game::server
