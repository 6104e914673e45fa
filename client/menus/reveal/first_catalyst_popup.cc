#include "client/menus/reveal/first_catalyst_popup.h"

#include "base/log.h"
#include "client/menus/reveal/reward_cards.h"
#include "engine/assets/codecs.h"
#include "engine/scene/instantiate.h"

namespace game {

void FirstCatalystPopup::Describe(Fields& fields) {
  fields.Add("catalystRewardCardTemplate", catalystRewardCardTemplate_);
  fields.Add("catalystRewardCardContainer", catalystRewardCardContainer_);
}

void FirstCatalystPopup::ReceiveInput(const std::string&, const EventData& eventData) {
  const Shared<dtos::inventory::Unit> catalyst = eventData->Get(DATA_CATALYST_UNIT);
  if (!catalyst) return Log::Warning("[FirstCatalystPopup] did not receive required data from DataChannel!");
  const Ref<SceneObject> card = Instantiate(*catalystRewardCardTemplate_, catalystRewardCardContainer_.Get());
  card->GetComponent<GachaRewardCard>()->Init(*catalyst, 0);
}

}  // namespace game
