#include "client/player/account/class_list.h"

#include "client/content/resource_manager_service.h"
#include "client/flow/registries.h"
#include "client/platform/current_device.h"
#include "client/platform/links/app_config.h"
#include "client/player/account/authentication.h"
#include "client/player/account/main_connection_flow_behavior.h"
#include "client/player/account/native_account_service.h"

namespace game {

void SetUpAccount(const Registries& registries) {
  registries.Factories.Add<NativeAccountService>([]() -> Owned<NativeAccountService> {
    Device& device = CurrentDevice();
    if (device.Facts().Platform == Platform::Ios)
      return MakeOwned<GameCenterNativeAccountService>(device.GameServices());
    const Ref<AppConfig> config = ResourceManagerService::LoadEditorAssetConfiguration<AppConfig>();
    return MakeOwned<GoogleNativeAccountService>(device.GameServices(), config ? config->GooglePlayServerClientId : "");
  });
  registries.Factories.Add<Authenticator>([] { return MakeOwned<Authentication>(); });
  registries.Flow.Add<MainConnectionFlowBehavior>();
}

}  // namespace game
