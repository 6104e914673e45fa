#include "client/menus/results/key_contents_screen.h"

#include "base/log.h"
#include "client/content/documents.h"
#include "client/menus/results/results_victory_screen.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/grid_layout_group.h"
#include "engine/core/clock.h"
#include "simulation/entities/entity_library.h"

namespace game {

void KeyContentsScreen::Describe(Fields& fields) {
  fields.Add("row", row_);
  fields.Add("unitTemplate", unitTemplate_);
  fields.Add("softCurrencyTemplate", softCurrencyTemplate_);
  fields.Add("hardCurrencyTemplate", hardCurrencyTemplate_);
  fields.Add("TapToContinue", &KeyContentsScreen::TapToContinue);
}

void KeyContentsScreen::ReceiveInput(const std::string&, const EventData& eventData) {
  const Shared<dtos::inventory::GachaReward> reward = eventData->Get(ResultsVictoryScreen::REWARD);
  for (const dtos::inventory::UnitReward& won : reward->units()) {
    const Entity* unit = GetDocument<EntityLibrary>()->Get(won.unitid());
    if (!unit) {
      Log::Error("[KeyContentsScreen] There is no unit '{}'", won.unitid());
      continue;
    }
    const auto element = AddReward<ResultsUnitUnlockReward>(*unitTemplate_, *row_);
    element->SetData(unit);
    element->ShowCount(won.count());
  }
  AddReward<ResultsCurrencyReward>(*hardCurrencyTemplate_, *row_)->SetCurrencyAmount(reward->hardcurrency());
  AddReward<ResultsCurrencyReward>(*softCurrencyTemplate_, *row_)->SetCurrencyAmount(reward->softcurrency());
  PlayRewardIntros(*row_, INTERVAL);
  const int count = static_cast<int>(row_->GetComponentsInChildren<ResultsRewardBase>().size());
  allShownTime_ = Time().GameTime() + INTERVAL * static_cast<float>(count);
  // Two rows of about the same length, rather than a full one and a rest.
  if (count > LONGEST_ROW)
    row_->GetComponent<GridLayoutGroup>()->SetConstraint(GridLayoutGroup::Constraint::FixedColumnCount,
                                                         (count + 1) / 2);
}

void KeyContentsScreen::TapToContinue() {
  if (Time().GameTime() >= std::exchange(allShownTime_, 0)) return SendEvent("Close");
  PlayRewardIntros(*row_, 0);
}

}  // namespace game
