#include "client/battle/hud/cards/hud_army_select.h"

#include <algorithm>

#include "client/battle/hud/cards/hud_army_displayer.h"
#include "client/battle/hud/cards/hud_command_sender.h"
#include "client/player/data/player_data_service.h"
#include "client/units/army_selector.h"
#include "engine/app/services.h"
#include "engine/assets/codecs.h"

namespace game {

void HudArmySelect::Describe(Fields& fields) {
  fields.Add("armySelector", armySelector_);
  fields.Add("emptyArmyMessage", emptyArmyMessage_);
  fields.Add("hiddenForEmptyArmy", hiddenForEmptyArmy_);
}

void HudArmySelect::OnCreated() {
  armySelector_->ArmySelected.Subscribe<&HudArmySelect::OnArmySelected>(this);
  if (const auto sender = GetComponentInParents<HudCommandSender>()) {
    sender->GameStart.Subscribe<&HudArmySelect::OnGameStart>(this);
  }
}

void HudArmySelect::OnStart() {
  const LocalPlayerData::ArmyList& armies = Services::Get<PlayerDataService>().Data().Armies();
  armySelector_->SetData(MakeList(std::vector<Shared<PlayerArmy>>(armies.begin(), armies.end())));
  // A single army leaves nothing to choose.
  armySelector_->Owner().SetActive(std::ranges::count_if(armies, [](const auto& army) { return !army->IsEmpty(); }) >
                                   1);
}

void HudArmySelect::OnArmySelected(const Shared<PlayerArmy>& army) {
  emptyArmyMessage_->SetActive(army->IsEmpty());
  for (const Ref<SceneObject>& hidden : hiddenForEmptyArmy_) hidden->SetActive(!army->IsEmpty());
  GetComponentInParents<HudArmyDisplayer>()->OnArmySelected(army);
}

void HudArmySelect::OnGameStart() {
  Owner().SetActive(false);  // another finger may be about to choose in this same frame
  Owner().Destroy();
}

}  // namespace game
