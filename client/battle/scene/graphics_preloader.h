#pragma once

#include <memory>
#include <vector>

#include "client/content/load_request.h"
#include "client/flow/screen_parts.h"
#include "engine/graphics/camera.h"
#include "engine/scene/scene_component.h"

namespace game {

class GameFacade;

/// Beside the battle's camera: prepares all that could appear, as soon as the match exists, so that the fight isn't
/// held up later. It has the view load the graphics of all blueprints, and then draws nothing with each of their
/// materials, which compiles the shaders.
///
///     GraphicsPreloader: {}
///
/// The loading screen can't know them all: bots choose their armies later, and units bring shots, explosions and other
/// units.
class GraphicsPreloader final : public SceneComponent, public IDataInteractor, public ICameraHooks {
 public:
  void OnAfterRender(Camera&) override;

 private:
  void OnFrame() override;

  Ref<GameFacade> game_;
  std::vector<const LoadRequest<Ref<SceneObject>>*> requests_;  // the match's view keeps them
};

}  // namespace game
