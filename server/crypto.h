#pragma once

#include <string>
#include <string_view>

#include "server/random.h"

namespace game::server {

/// SHA-256, as 64 hex digits.
std::string Digest(std::string_view bytes);

// AES-256 with a key derived from `secret`, which must be a random token. `Digest(secret)` doesn't reveal the key.

std::string Encrypt(std::string_view plain, std::string_view secret, Random& random);
std::string Decrypt(std::string_view encrypted, std::string_view secret);

}  // namespace game::server
