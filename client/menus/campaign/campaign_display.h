#pragma once

#include <vector>

#include "client/menus/campaign/difficulty_selector.h"
#include "client/toolkit/displays/collection_display.h"
#include "master_data/campaigns.h"

namespace game {

class DynamicLocalize;
class Image;

/// A campaign or event, as its card shows it.
struct CampaignData {
  Campaign Shown;
  bool IsLocked = true;
  std::vector<CampaignDifficultyData> Difficulties;
};

/// The card of a campaign or event, with a button for each difficulty. menus/campaign/card.yaml shows its fields.
///
/// Its animator has the bool "Locked", which leads to the states "Locked" and "Normal".
class CampaignDisplay final : public BaseObjectDisplay<Shared<CampaignData>> {
 public:
  /// Until a page has turned, and for the player to see what has changed.
  static constexpr float WAIT_TIME_FOR_PAGE_CHANGE = 0.75f;
  static constexpr float WAIT_TIME_AFTER_UNLOCK = 0.5f;

  void Describe(Fields& fields) override;
  /// Turns to the card's page and plays what is new there.
  Routine UpdateData(Shared<CampaignData> data) override;
  const std::vector<Ref<CampaignDifficultySelector>>& Difficulties() const { return selectors_; }

 private:
  void OnDataChanged() override;
  void ReadMore();
  void ExplainLock();
  Routine ShowPage();

  Ref<DynamicLocalize> campaignTitle_, campaignDescription_, campaignNumber_;
  Ref<Image> campaignImage_, campaignIcon_;
  Ref<SceneObject> difficulties_;
  Ref<CampaignDifficultySelector> difficultyButtonTemplate_;
  std::vector<Ref<CampaignDifficultySelector>> selectors_;
};

///     CampaignCollectionDisplay: {elementTemplate: card.yaml}
class CampaignCollectionDisplay final : public BaseObjectCollectionDisplay<Shared<CampaignData>> {};

}  // namespace game
