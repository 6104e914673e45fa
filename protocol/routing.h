// What a client and a server must agree on before they can connect.
#pragma once

#include <cstdint>
#include <string_view>

namespace game {

/// The game server's port. The routing document names only its host.
inline constexpr uint16_t DEFAULT_PORT = 6555;

/// The subject of the server's certificate, whatever its host name is.
inline constexpr std::string_view SERVER_CERTIFICATE_NAME = "1.11";

/// The "gameModelVersion" of the routing document. Give it a new random value in any release that changes how matches
/// go, so that older clients are asked to update.
inline constexpr std::string_view GAME_MODEL_VERSION = "5f0c7e1ab2d94386a7c41e9b03d8f62c4e75a190";

/// The manifest's name. It is fetched from the login's `assetsRoot` + `configurationVersion` + "/" + this.
inline constexpr std::string_view MANIFEST_NAME = "master.config";

}  // namespace game
