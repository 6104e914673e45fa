#pragma once

#include <memory>

namespace game {

class ILinkOpener;
struct AppOptions;
struct ClientSettings;

/// Until `UseServer` names a server, every attempt to connect fails.
void SetUpConnection(AppOptions& options);

/// Call it after `SetUpConnection`: `UseServer(options, ReadClientSettings(file))`. Links are opened over TLS, unless a
/// test brings its own.
void UseServer(AppOptions& options, const ClientSettings& settings, std::shared_ptr<ILinkOpener> links = nullptr);

}  // namespace game
