//     Label: {}
//     DynamicLocalize: {term: settings_player_id}     # with the variable {PLAYERID}
//     PlayerIDText: {}
#pragma once

#include "engine/scene/scene_component.h"

namespace game {

/// Shows the id that customer support asks for.
class PlayerIDText final : public SceneComponent {
 private:
  void OnStart() override;
};

}  // namespace game
