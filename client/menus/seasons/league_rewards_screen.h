#pragma once

#include <string>

#include "client/flow/screen_parts.h"
#include "client/menus/keys/key_displays.h"
#include "client/toolkit/displays/collection_display.h"
#include "schemas/protocol/rewards.pb.h"

namespace game {

/// A key that is covered until it is the player's turn to see it.
///
///     LeagueRewardDisplay: {key: Key, hiddenKeyDisplayRoot: Cover}    # the key's object has a CompoundGachaKeyDisplay
class LeagueRewardDisplay final : public BaseObjectDisplay<Shared<dtos::inventory::GachaReward>> {
 public:
  void Describe(Fields& fields) override;

  bool IsRewardVisible() const { return isRewardVisible_; }
  void SetRewardVisible(bool isVisible);

 private:
  void OnDataChanged() override;

  Ref<CompoundGachaKeyDisplay> key_;
  Ref<SceneObject> hiddenKeyDisplayRoot_;
  bool isRewardVisible_ = false;
};

///     LeagueRewardListDisplay: {elementTemplate: key.yaml}
class LeagueRewardListDisplay final
    : public BaseObjectCollectionDisplay<Shared<dtos::inventory::GachaReward>, LeagueRewardDisplay> {};

/// The keys of a season, one by one: a tap uncovers the next, another one opens it, and after the last the screen is
/// "Complete". The reveal leads back here, by activating the screen's node again.
///
///     LeagueRewardsScreen: {rewards: Keys}
///     Button: {onClick: [Tap]}
class LeagueRewardsScreen final : public BaseObjectDisplay<List<Shared<dtos::inventory::GachaReward>>>,
                                  public IDataInteractor,
                                  public IEventSender,
                                  public IInputReceiver {
 public:
  using Reward = dtos::inventory::GachaReward;

  /// The back key does the same as a tap.
  static constexpr char TAP_INPUT[] = "Tap";
  static constexpr DataKey<List<Shared<Reward>>> AVAILABLE_REWARDS_PARAMETER{"leagueRewards"};
  /// In the layer's data, the one that was opened last.
  static constexpr DataKey<Shared<Reward>> CURRENT_REWARD_PARAMETER{"reward"};
  static constexpr char OPEN_REWARD_EVENT[] = "OpenKey";
  static constexpr char ALL_REWARDS_OPENED_EVENT[] = "Complete";

  void Describe(Fields& fields) override;
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;
  void Tap();

 private:
  void OnDataChanged() override;
  void InspectCurrentReward();
  void Close();

  Ref<LeagueRewardListDisplay> rewards_;
  size_t current_ = 0;  // the next one to open
};

}  // namespace game
