#include "client/player/device/device_utils.h"

#include <random>
#include <string_view>

#include "base/md5.h"
#include "engine/app/app.h"

namespace game {

std::string DeviceUtils::DeviceID() { return ToMD5(App::Current().GetDevice().Id()); }

std::string SecretGenerator::GenerateSecret(size_t length) {
  constexpr std::string_view ALPHABET = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";
  std::random_device random("/dev/urandom");
  std::uniform_int_distribution<size_t> index(0, ALPHABET.size() - 1);
  std::string secret(length, ' ');
  for (char& character : secret) character = ALPHABET[index(random)];
  return secret;
}

}  // namespace game
