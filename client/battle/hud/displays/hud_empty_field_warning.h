// Warns the player who has had no unit on the field for half the time after which that loses the match, and counts down
// the rest.
//
//     HudEmptyFieldWarning:
//       warning: Warning              # what is shown meanwhile
//       seconds: Warning/Seconds
//       callForCard: Warning/Call     # shown only while the player has a card left
//       countdownAudio: tick.yaml     # in each second
//       onTick: [Warning/Seconds:ClipPlayer.PlayDefault]
#pragma once

#include "client/battle/hud/hud_component.h"
#include "engine/assets/wired_event.h"

namespace game {

class AudioAsset;
class Label;
class ObjectiveInactivity;
class ObjectiveInactivityInterpolator;

class HudEmptyFieldWarning final : public HudComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnCreated() override;
  void OnFrame() override;
  /// Null while there is nothing to warn of.
  const ObjectiveInactivity* GetDanger();
  void ShowSeconds(int seconds);

  Ref<SceneObject> warning_;
  Ref<Label> seconds_;
  Ref<SceneObject> callForCard_;
  Ref<AudioAsset> countdownAudio_;
  WiredEvent<> onTick_;

  Ref<ObjectiveInactivityInterpolator> objective_;
  int shownSeconds_ = 0;
};

}  // namespace game
