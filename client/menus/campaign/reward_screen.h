#pragma once

#include <string>
#include <vector>

#include "client/flow/screen_parts.h"
#include "client/menus/campaign/campaign_asset.h"
#include "client/menus/keys/key_displays.h"
#include "client/units/unit_portrait.h"
#include "client/units/unit_text_displays.h"
#include "engine/input/event_handlers.h"
#include "master_data/localized_string.h"

namespace game {

class Gradient;

/// What can be won in a campaign, an event or an arena. It opens the layer "rewards":
///
///     SendEvent("Rewards", {{RewardScreen::REWARDPROVIDER_KEY, RewardProvider::ForArena(arena)}});
///     Arena: {on: {Rewards: ArenaRewards}}    # in the flow
///     ArenaRewards: {push: rewards}
struct RewardProvider {
  static RewardProvider ForDifficulty(const Campaign& campaign, int32_t difficulty);
  static RewardProvider ForArena(const core::Arena& arena);

  LocalizedString Name;
  std::vector<std::string> UnlockableUnitIds;
  std::vector<std::string> KeyIds;
  Ref<CampaignAsset> Asset;  // none for an arena
};

/// The banner for keys that hold all units of a house or of a kind.
///
///     RewardAllUnitsFromHouseDisplay:
///       houseStyles: styles/houses.yaml
///       copyText: Text
///       rewardStyleImage: Icon
///       emblem: Emblem              # the same picture once more; optional
///       background: Back            # a Gradient, in the colours of the house; optional
class RewardAllUnitsFromHouseDisplay final : public BaseObjectDisplay<Ref<CampaignAsset>> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;

  Ref<HouseStyleLibrary> houseStyles_;
  Ref<DynamicLocalize> copyText_;
  Ref<Image> rewardStyleImage_, emblem_;
  Ref<Gradient> background_;
};

/// menus/campaign/rewards.yaml shows its fields.
class RewardScreen final : public BaseObjectDisplay<RewardProvider>, public IInputReceiver {
 public:
  static constexpr DataKey<RewardProvider> REWARDPROVIDER_KEY{"REWARDS"};

  void Describe(Fields& fields) override;
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;

 private:
  // The keys appear from left to right, if their template has a `DelayedAnimationPlay`.
  static constexpr float FIRST_KEY_DELAY = 0.2f;
  static constexpr float KEY_INTERVAL = 0.12f;

  void OnDataChanged() override;

  Ref<DynamicLocalize> title_;
  Ref<GachaKeyCollectionDisplay> keyRewards_;
  Ref<SceneObject> units_;  // holds the next two
  Ref<UnitPortraitCollectionDisplay> unitRewards_;
  Ref<EntityCollectionDisplay> catalystRewards_;
  Ref<RewardAllUnitsFromHouseDisplay> allUnitsDisplay_;
};

/// Lets the player pick the key that a `CompoundGachaKeyDisplay` on its object shows.
///
///     RewardKeyDisplay: {}
class RewardKeyDisplay final : public BaseObjectDisplay<Shared<core::GachaKey>>, public IPointerClickHandler {
 public:
  void OnPointerClick(PointerEventData& event) override;

 private:
  void OnDataChanged() override {}
};

}  // namespace game
