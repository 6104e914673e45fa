#pragma once

#include <string>
#include <vector>

#include "client/toolkit/displays/compound_display.h"
#include "master_data/campaigns.h"

namespace game {

class DynamicLocalize;

/// A siege, as its node on the map shows it.
struct ZozizNodeData {
  enum class State { CLOSED, CURRENT, COMPLETED };
  enum class RewardLevel { NORMAL, GOOD, VERYGOOD };

  int32_t Campaign = 0;
  int32_t Zoziz = 0;
  State Is = State::CLOSED;
  int32_t Difficulty = 0;
  CampaignType Type = CampaignType::PVECampaign;
  RewardLevel Rewards = RewardLevel::NORMAL;

  // Terms.
  std::string Title() const;
  std::string Description() const;
};

/// A siege on the map. A tap on the current one sends a `SelectObjectEvent<int>` with its index.
///
///     ZozizNodeDisplay:
///       titles: [Name]
///       levelTexts: [Level]        # get the variable {LEVEL}
///       easyFortressLevel: 2       # what the map recommends for each difficulty
///       hardFortressLevel: 5
///       insaneFortressLevel: 8
///
/// Its animator has the int "State", which is a `ZozizNodeData::State` and leads to "Closed", "Current" and
/// "Completed".
class ZozizNodeDisplay final : public CompoundObjectDisplay<ZozizNodeData> {
 public:
  void Describe(Fields& fields) override;
  /// Plays the change. A siege never goes back to an earlier state.
  Routine UpdateData(ZozizNodeData data) override;
  /// 0 for a difficulty that there isn't.
  int FortressLevel() const;

 private:
  void OnCreated() override;
  void OnDataChanged() override;
  void ShowState();
  void OnClick();

  std::vector<Ref<DynamicLocalize>> titles_, levelTexts_;
  int easyFortressLevel_ = 0, hardFortressLevel_ = 0, insaneFortressLevel_ = 0;
};

/// Shows one of three objects, by how good the rewards of the siege are. Each is optional.
///
///     ZozizNodeLockedDecorator: {normal: Chest, goodRewards: GoodChest, veryGoodRewards: BestChest}
class ZozizNodeLockedDecorator final : public BaseObjectDisplay<ZozizNodeData> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;

  Ref<SceneObject> normal_, goodRewards_, veryGoodRewards_;
};

}  // namespace game
