#pragma once

#include "client/menus/results/results_base_screen.h"
#include "schemas/protocol/rewards.pb.h"

namespace game {

/// The page that says what a finished campaign has opened. Its three optional parts are inactive in the template.
class CampaignCompletedDisplay final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;
  void ShowUnitUnlocks(const std::vector<const Entity*>& units);
  void ShowLastCampaign() { lastCampaignIndicator_->SetActive(true); }

 private:
  Ref<SceneObject> unitUnlockHeader_;
  Ref<SceneObject> unitUnlocks_;
  Ref<SceneObject> unitTemplate_;
  Ref<SceneObject> emptyIndicator_;
  Ref<SceneObject> lastCampaignIndicator_;
};

/// Shows the rewards that `ValidateFlowBehaviour` collects, and after the last siege of a campaign what that has
/// opened. menus/results/victory.yaml shows its fields.
class ResultsVictoryScreen final : public ResultsBaseScreen {
 public:
  static constexpr size_t MAX_REWARD_ELEMENTS = 3;
  static constexpr char COMPLETION_TRIGGER_NAME[] = "Completion";

  /// A forge has taken the key.
  static constexpr char KEYS_RECEIVED_EVENT[] = "KeysReceived";
  static constexpr DataKey<std::string> HIGHLIGHT_FORGE{"highlightForge"};
  /// The key has opened at once.
  static constexpr char INSTANT_REWARD_EVENT[] = "InstantRewardReceived";

  void Describe(Fields& fields) override;

 private:
  Routine AwaitReward() override;
  void AddRewards() override;
  bool ShowNextPage() override;
  void CloseScreen() override;

  void ShowCompletion(int32_t campaignIndex);

  Ref<SceneObject> softCurrencyTemplate_;
  Ref<SceneObject> hardCurrencyTemplate_;
  Ref<SceneObject> keyTemplate_;
  Ref<CampaignCompletedDisplay> completionDisplay_;
  Term unlockResultTerm_;
  Term unlockReasonPveTerm_;

  Shared<dtos::inventory::PlayReward> playReward_;
  Shared<dtos::inventory::GachaReward> instantGachaReward_;
  Shared<core::GachaKey> gachaKey_;
};

}  // namespace game
