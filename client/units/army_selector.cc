#include "client/units/army_selector.h"

#include <fmt/format.h>

#include <algorithm>

#include "client/player/data/player_data_service.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/app/services.h"
#include "engine/assets/codecs.h"
#include "engine/text/label.h"
#include "engine/text/rich_text.h"

namespace game {

void ArmySelector::Describe(Fields& fields) {
  ObjectSelector::Describe(fields);
  fields.Add("setSelectionAsActiveArmy", setSelectionAsActiveArmy_);
  fields.Add("preselectActiveArmy", preselectActiveArmy_);
  fields.Add("preselectNonEmptyArmy", preselectNonEmptyArmy_);
  fields.Add("armySelected", ArmySelected);
  fields.Add("armyChanged", ArmyChanged);
}

void ArmySelector::FollowPlayer() {
  Follow<&ArmySelector::ShowPlayerArmies>(Services::Get<PlayerDataService>().ArmiesUpdated);
}

void ArmySelector::ShowPlayerArmies() {
  const LocalPlayerData::ArmyList& armies = Services::Get<PlayerDataService>().Data().Armies();
  std::vector<Shared<PlayerArmy>> shown(armies.begin(), armies.end());
  // The server sends the armies after each login, mostly without a change.
  if (!data_ || *data_ != shown) SetData(MakeList(std::move(shown)));
}

Shared<PlayerArmy> ArmySelector::GetDefaultSelection() const {
  Shared<PlayerArmy> selection = ObjectSelector::GetDefaultSelection();
  if (!selection) return nullptr;
  const Shared<PlayerArmy> active = Services::Get<PlayerDataService>().ActiveArmy();
  if (preselectActiveArmy_ && std::ranges::count(*data_, active) > 0) selection = active;
  if (!preselectNonEmptyArmy_ || !selection->IsEmpty()) return selection;

  for (const Shared<PlayerArmy>& army : *data_) {
    if (army->UnitCount() > selection->UnitCount()) selection = army;
  }
  return selection;
}

void ArmySelector::OnSelectionChanged() {
  const Shared<PlayerArmy> army = Selection();
  if (!army) return;
  if (setSelectionAsActiveArmy_) Services::Get<PlayerDataService>().SetActiveArmy(army.get());
  ArmySelected.Raise(army);
  if (std::exchange(firstArmySet_, true)) ArmyChanged.Raise(army);
}

int ArmyNameDisplay::GetArmyNumber(const PlayerArmy* army) {
  const LocalPlayerData::ArmyList& armies = Services::Get<PlayerDataService>().Data().Armies();
  const auto found = std::ranges::find(armies, army, &std::shared_ptr<PlayerArmy>::get);
  return found == armies.end() ? 0 : static_cast<int>(found - armies.begin()) + 1;
}

void ArmyNameDisplay::OnDataChanged() {
  if (!data_) return;
  const std::string& name = data_->Stored().name();
  const Ref<DynamicLocalize> localize = GetComponent<DynamicLocalize>();
  localize->SetEnabled(name.empty());
  if (name.empty()) {
    localize->SetVariable({"NUM", fmt::format("{:02}", GetArmyNumber(data_.get()))}, false);
    return localize->Localize();  // also with the same number: the label may show the name of another army
  }
  const Ref<Label> label = GetComponent<Label>();
  label->SetText(label->IsRichText() ? EscapeRichText(name) : name);
}

}  // namespace game
