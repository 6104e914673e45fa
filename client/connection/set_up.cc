#include "client/connection/set_up.h"

#include "client/connection/network_manager_service.h"
#include "client/connection/tls_link_opener.h"
#include "engine/app/app.h"

namespace game {

void SetUpConnection(AppOptions& options) { UseServer(options, {}); }

void UseServer(AppOptions& options, const ClientSettings& settings, std::shared_ptr<ILinkOpener> links) {
  if (!links) links = MakeTlsLinkOpener(settings);
  options.Factories.Add<NetworkManagerService>(
      [settings, links] { return MakeOwned<NetworkManagerService>(settings, links, nullptr); });
}

}  // namespace game
