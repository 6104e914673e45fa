#include "client/content/unused/resource_manager_load_test.h"

#include "client/content/resource_manager_service.h"
#include "engine/scene/instantiate.h"

namespace game {

void ResourceManagerLoadTest::OnStart() {
  LoadGraphic();
  LoadGraphic();
  CallLater(1, [this] { LoadGraphic(); });
  CallLater(2, [this] { LoadGraphic(); });
}

void ResourceManagerLoadTest::LoadGraphic() {
  Services::Get<ResourceManagerService>()
      .LoadAsset<SceneObject>("DebugGraphic")
      ->Finished(this, [](const Ref<SceneObject>& graphic) { Instantiate(*graphic); });
}

}  // namespace game
