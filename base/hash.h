#pragma once

#include <cstdint>
#include <string_view>

namespace game {

/// A running 64-bit hash (FNV-1a) that is the same on every device. It detects differences, not tampering.
class Hash {
 public:
  void Add(std::string_view text) {
    for (const char c : text) Fold(static_cast<uint8_t>(c));
  }
  void Fold(uint64_t bits) { hash_ = (hash_ ^ bits) * 0x100000001B3; }
  uint64_t Value() const { return hash_; }

 private:
  uint64_t hash_ = 0xCBF29CE484222325;
};

}  // namespace game
