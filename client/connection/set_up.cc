#include "client/connection/set_up.h"

#include "client/connection/network_manager_service.h"
#include "client/connection/tls_link_opener.h"
#include "client/platform/analytics_service.h"
#include "engine/app/app.h"
#include "schemas/protocol/analytics.pb.h"

namespace game {
namespace {

/// An event is no reason to open a connection.
bool SendAnalytics(const dtos::analytics::Events& batch) {
  const Ref<NetworkManagerService> network = Services::Find<NetworkManagerService>();
  if (network) network->Connection().SendMsg(msgtypes::SendAnalyticsEvent, batch);
  return static_cast<bool>(network);
}

}  // namespace

void SetUpConnection(AppOptions& options) {
  UseServer(options, {});
  options.Factories.Add<AnalyticsService>([] { return MakeOwned<AnalyticsService>(SendAnalytics); });
}

void UseServer(AppOptions& options, const ClientSettings& settings, std::shared_ptr<ILinkOpener> links) {
  if (!links) links = MakeTlsLinkOpener(settings);
  options.Factories.Add<NetworkManagerService>(
      [settings, links] { return MakeOwned<NetworkManagerService>(settings, links, Services::Get<Authenticator>()); });
}

}  // namespace game
