#include "protocol/client_settings.h"

#include <nlohmann/json.hpp>
#include <stdexcept>

#include "base/files.h"

namespace game {

void WriteClientSettings(const std::filesystem::path& file, const ClientSettings& settings) {
  nlohmann::json json = {{"routingHost", settings.RoutingHost},
                         {"accessToken", settings.AccessToken},
                         {"serverCertificate", settings.ServerCertificate},
                         {"clientCertificate", settings.ClientCertificate},
                         {"gamePort", settings.GamePort}};
  if (!settings.TesterKey.empty()) json["testerKey"] = settings.TesterKey;
  ReplaceFile(file, json.dump(2), FileAccess::OwnerOnly);
}

ClientSettings ReadClientSettings(const std::filesystem::path& file) {
  // The parser's own error would quote the file, which holds secrets.
  const auto json = nlohmann::json::parse(ReadFile(file), nullptr, false);
  if (json.is_discarded()) throw std::runtime_error("[ClientSettings] Malformed JSON in " + file.string());
  return {json.at("routingHost"),       json.at("accessToken"), json.at("serverCertificate"),
          json.at("clientCertificate"), json.at("gamePort"),    json.value("testerKey", "")};
}

}  // namespace game
