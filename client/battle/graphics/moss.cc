#include "client/battle/graphics/moss.h"

#include "engine/models/ground.h"
#include "engine/models/model_renderer.h"
#include "engine/scene/scene_graph.h"

namespace game {

void Moss::OnFrame() {
  const std::vector<Ref<Ground>> grounds = CurrentScene().FindComponents<Ground>();
  if (grounds.empty()) return;  // the land is still being loaded
  SetEnabled(false);
  const Color grass = grounds.front()->Colors().GetColor("_LightGrass");
  if (grass.a > 0) GetComponent<ModelRenderer>()->SetTeamColor(grass);
}

}  // namespace game
