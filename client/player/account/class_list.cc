#include "client/player/account/class_list.h"

#include "client/flow/registries.h"
#include "client/platform/current_device.h"
#include "client/player/account/authentication.h"
#include "client/player/account/main_connection_flow_behavior.h"
#include "client/player/account/native_account_service.h"
#include "client/player/analytics/plugin_settings.h"

namespace game {

void SetUpAccount(const Registries& registries) {
  registries.Factories.Add<NativeAccountService>([]() -> Owned<NativeAccountService> {
    Device& device = CurrentDevice();
    if (device.Facts().Platform == Platform::Ios)
      return MakeOwned<GameCenterNativeAccountService>(device.GameServices());
    return MakeOwned<GoogleNativeAccountService>(device.GameServices(),
                                                 PluginSettingsContainer::Current().GooglePlayServerClientId);
  });
  registries.Factories.Add<Authenticator>([] { return MakeOwned<Authentication>(); });
  registries.Flow.Add<MainConnectionFlowBehavior>();
}

}  // namespace game
