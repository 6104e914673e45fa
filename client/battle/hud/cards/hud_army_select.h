// Lets the player choose an army, and removes its object when the match starts. It needs the `HudCommandSender` and the
// `HudArmyDisplayer` above it.
//
//     HudArmySelect: {armySelector: Armies, emptyArmyMessage: Empty, hiddenForEmptyArmy: [Hint, Hand]}
#pragma once

#include <vector>

#include "client/toolkit/object_display.h"

namespace game {

class ArmySelector;
class PlayerArmy;

class HudArmySelect final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnCreated() override;
  void OnStart() override;
  void OnArmySelected(const Shared<PlayerArmy>& army);
  void OnGameStart();

  Ref<ArmySelector> armySelector_;
  Ref<SceneObject> emptyArmyMessage_;
  std::vector<Ref<SceneObject>> hiddenForEmptyArmy_;
};

}  // namespace game
