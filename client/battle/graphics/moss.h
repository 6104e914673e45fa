#pragma once

#include "engine/scene/scene_component.h"

namespace game {

/// Gives the parts in team colour of the model beside it the colour of the land's grass, which differs with the season.
///
///     Moss: {}
class Moss final : public SceneComponent {
  void OnFrame() override;
};

}  // namespace game
