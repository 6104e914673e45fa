#pragma once

#include <cstdint>
#include <filesystem>
#include <string>

#include "protocol/routing.h"

namespace game {

/// What a client must be configured with to reach a server. The server writes it into its data folder as JSON, with
/// these names in camel case.
struct ClientSettings {
  std::string RoutingHost;  // "http://host:port"
  std::string AccessToken;
  std::string ServerCertificate;  // to pin; DER in base64
  std::string ClientCertificate;  // PKCS #12 without a password, in base64
  uint16_t GamePort = DEFAULT_PORT;
  std::string TesterKey = {};  // empty for ordinary players
};

void WriteClientSettings(const std::filesystem::path& file, const ClientSettings& settings);
/// Throws if the file is missing or malformed.
ClientSettings ReadClientSettings(const std::filesystem::path& file);

}  // namespace game
