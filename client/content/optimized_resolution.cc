/*
 * Asks for the GameConfig document and hands its mindpilimit to SetDpi when the request finishes,
 * which may be after SetOptimizedResolution has returned.
 */
#include "client/content/optimized_resolution.h"

#include "client/content/resource_manager_service.h"
#include "engine/graphics/screen_utils.h"
#include "schemas/configuration.pb.h"

namespace game::ScreenUtils {

void SetOptimizedResolution() {
  ResourceManagerService& resources = Services::Get<ResourceManagerService>();
  resources.LoadConfiguration<core::GameConfig>()->Finished(&resources,
                                                            [](const auto& config) { SetDpi(config->mindpilimit()); });
}

}  // namespace game::ScreenUtils
