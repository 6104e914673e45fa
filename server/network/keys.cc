#include "server/network/keys.h"

#include <nlohmann/json.hpp>

#include "base/files.h"
#include "protocol/routing.h"
#include "server/random.h"
#include "transport/certificates.h"

namespace game::server {

Keys LoadOrMakeKeys(const std::filesystem::path& file) {
  if (!std::filesystem::exists(file)) {
    const nlohmann::json made = {{"serverBundle", MakeBundle(std::string(SERVER_CERTIFICATE_NAME))},
                                 {"clientBundle", MakeBundle("client")},
                                 {"accessToken", Random(SecureRandomBits).Token()}};
    ReplaceFile(file, made.dump(2), FileAccess::OwnerOnly);
  }
  const auto json = nlohmann::json::parse(ReadFile(file));
  return {json.at("serverBundle"), json.at("clientBundle"), json.at("accessToken")};
}

}  // namespace game::server
