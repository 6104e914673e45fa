/*
 * Loads the server's keys from a JSON file, after creating that file if it is missing. New keys
 * are read back from disk like old ones, so both pass the same checks.
 */
#include "server/network/keys.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>
#include <stdexcept>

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
  // Outside the try, so that a failed read keeps its own error and isn't reported as damage.
  const std::string text = ReadFile(file);
  try {
    const auto json = nlohmann::json::parse(text);
    // at() throws for a missing entry, and the conversion throws for one that isn't a string.
    const Keys keys = {json.at("serverBundle"), json.at("clientBundle"), json.at("accessToken")};
    for (const std::string& bundle : {keys.ServerBundle, keys.ClientBundle}) GetCertificate(bundle);  // throws too
    return keys;
  } catch (const std::exception&) {
    // Without the reason, because that may quote a key.
    throw std::runtime_error(fmt::format(
        "[NetworkServer] {} is damaged. Restore it, or delete it to get new keys, which all clients need then.",
        file.string()));
  }
}

}  // namespace game::server
