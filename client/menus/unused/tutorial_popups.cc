#include "client/menus/unused/tutorial_popups.h"

#include "client/player/data/player_data_service.h"
#include "client/player/leagues/league_service.h"

namespace game {

bool TutorialBehaviourFirstLeaguePopup::IsValid() const {
  return TutorialBehaviourPopup::IsValid() && Services::Get<LeagueService>().IsAssignedToLeague();
}

bool TutorialBehaviourFirstFullArmy::IsValid() const {
  return TutorialBehaviourPopup::IsValid() && Services::Get<PlayerDataService>().Data().HasCompleteArmy();
}

}  // namespace game
