#include "client/content/content_services.h"

#include "client/content/obb_service.h"
#include "client/content/resource_manager_service.h"

namespace game {

void AddContentServices(ServiceFactories& factories) {
  factories.Add<ObbService>([] { return MakeOwned<ObbService>(); });
  factories.Add<ResourceManagerService>([] { return MakeOwned<ResourceManagerService>(); });
}

}  // namespace game
