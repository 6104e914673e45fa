#include "client/battle/scene/graphics_preloader.h"

#include "client/battle/runner/game_facade.h"
#include "client/battle/view/game_view.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_set.h"

namespace game {

void GraphicsPreloader::OnFrame() {
  const Ref<GameFacade> game = dataChannel_ ? dataChannel_->Get(GAME) : nullptr;
  if (!game) return;
  SetEnabled(false);

  for (const Entity* blueprint : game->Entities()) {
    for (const std::optional<std::string>& name : {GetGraphic(blueprint), GetPreviewGraphic(blueprint)}) {
      if (name && !name->empty()) game->View().LoadGraphic(*name);
    }
  }
}

}  // namespace game
