#include "client/battle/view/zoziz_engine_preview_component.h"

#include "simulation/entities/component_registry.h"

namespace game {

void ZozizEnginePreviewComponent::Register() {
  RegisterUnstoredComponent<ZozizEnginePreviewComponent>("ZozizEnginePreviewComponent");
}

}  // namespace game
