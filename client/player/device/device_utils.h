#pragma once

#include <string>

namespace game {

namespace DeviceUtils {
/// What the server knows this device by: 32 hexadecimal digits that stay the same from one run to the next.
std::string DeviceID();
}  // namespace DeviceUtils

namespace SecretGenerator {
inline constexpr size_t SECRET_LENGTH = 43;
/// Letters and digits from the operating system's cryptographic random source.
std::string GenerateSecret(size_t length = SECRET_LENGTH);
}  // namespace SecretGenerator

}  // namespace game
