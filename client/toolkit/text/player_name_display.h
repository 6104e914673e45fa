//     Label: {}
//     PlayerNameDisplay: {}
#pragma once

#include <string>
#include <string_view>

#include "engine/scene/scene_component.h"

namespace game {

class Label;

/// Shows a player's name in capitals, on the `Label` beside it. Tags in the name are shown as they are.
class PlayerNameDisplay : public SceneComponent {
 public:
  /// As it is shown.
  const std::string& PlayerName() const;
  void SetPlayerName(std::string_view name);

  Label& TextComponent() const;
};

}  // namespace game
