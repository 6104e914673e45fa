#include "client/content/set_up.h"

#include "client/content/obb_service.h"
#include "client/content/resource_manager_service.h"
#include "client/content/unused/class_list.h"
#include "engine/app/app.h"

namespace game {

void SetUpContent(AppOptions& options) {
  RegisterUnusedContentClasses(options.Classes);
  options.Factories.Add<ObbService>([] { return MakeOwned<ObbService>(); });
  options.Factories.Add<ResourceManagerService>([] { return MakeOwned<ResourceManagerService>(); });
}

}  // namespace game
