#pragma once

#include "client/flow/screen_parts.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Has the view load the graphics of all blueprints as soon as the match exists, so that none is loaded in the middle
/// of the fight. The loading screen can't know them all: bots choose their armies later, and units bring shots,
/// explosions and other units.
///
///     GraphicsPreloader: {}
class GraphicsPreloader final : public SceneComponent, public IDataInteractor {
  void OnFrame() override;
};

}  // namespace game
