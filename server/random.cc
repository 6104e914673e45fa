#include "server/random.h"

#include <openssl/rand.h>

#include <stdexcept>

namespace game::server {

int32_t Random::Between(int32_t min, int32_t max) {
  if (max <= min) return min;
  const auto count = static_cast<uint64_t>(int64_t{max} - min + 1);
  return static_cast<int32_t>(min + static_cast<int64_t>(source_() % count));
}

double Random::Fraction() { return static_cast<double>(source_() >> 11) * 0x1p-53; }

std::string Random::Text(size_t length, std::string_view alphabet) {
  std::string text(length, ' ');
  for (char& c : text) c = alphabet[source_() % alphabet.size()];
  return text;
}

std::string Random::Token() { return Text(42, "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789"); }

uint64_t SecureRandomBits() {
  uint64_t bits = 0;
  if (RAND_bytes(reinterpret_cast<unsigned char*>(&bits), sizeof bits) != 1) {
    throw std::runtime_error("[Random] The system has no random numbers");
  }
  return bits;
}

}  // namespace game::server
