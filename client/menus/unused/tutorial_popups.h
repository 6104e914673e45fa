// Steps of the tutorial whose popup waits for something.
#pragma once

#include "client/menus/tutorial/behaviours/popup_behaviours.h"

namespace game {

/// Waits until the player has a place in a league.
///
///     TutorialBehaviourFirstLeaguePopup: {eventName: SeasonIntroduction}
class TutorialBehaviourFirstLeaguePopup final : public TutorialBehaviourPopup {
  bool IsValid() const override;
};

/// Waits until the player has a complete army.
///
///     TutorialBehaviourFirstFullArmy: {tipId: full_army}
class TutorialBehaviourFirstFullArmy final : public TutorialBehaviourPopup {
 public:
  TutorialBehaviourFirstFullArmy() : TutorialBehaviourPopup("FullArmy") {}

 private:
  bool IsValid() const override;
};

}  // namespace game
