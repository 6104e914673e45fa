#pragma once

#include "client/menus/campaign/campaign_asset.h"
#include "client/player/campaigns/campaign_difficulty_data.h"
#include "client/toolkit/object_display.h"

namespace game {

class Animator;
class DynamicLocalize;
class Image;

/// A screen on which the player chooses a campaign or event and its difficulty. The cards below it find it.
class ICampaignSelectionScreen {
 public:
  virtual void PlayCampaignDifficulty(const DifficultySelectionData& difficulty) = 0;
  /// Asks first.
  virtual void StartOver(const DifficultySelectionData& difficulty) = 0;
  virtual void ViewRewards(const DifficultySelectionData& difficulty) = 0;
  virtual void ViewCampaignInfo(const std::string& loreTerm, const std::string& headerTerm) = 0;
  /// What opens a difficulty that is locked, or a whole campaign if the index is 0.
  virtual void ExplainLock(const DifficultySelectionData& difficulty) = 0;

 protected:
  ~ICampaignSelectionScreen() = default;
};

/// A difficulty of a campaign: a button that plays it, and one that shows what it brings.
/// menus/campaign/difficulty.yaml shows its fields.
///
/// Its animator has the int "State", which is a `DifficultyState` and leads to the states "Locked", "Playable" and
/// "Unplayable", and the bool "New", which leads to "Active" and "Disabled" on "New Layer".
class CampaignDifficultySelector final : public BaseObjectDisplay<CampaignDifficultyData> {
 public:
  static constexpr char ANIM_STATE[] = "State";
  static constexpr char ANIM_NEW[] = "New";
  static constexpr char NEW_LAYER[] = "New Layer";

  void Describe(Fields& fields) override;
  /// Plays the change, and ends when it is over.
  Routine UpdateData(CampaignDifficultyData data) override;

 private:
  void OnDataChanged() override;
  void ShowProgress();
  void Choose();
  void ViewRewards();
  void StartOver();
  ICampaignSelectionScreen& Screen() const;

  Ref<CampaignDifficultyStyleLibrary> difficultyStyles_;
  Ref<Animator> playButtonAnimator_;
  Ref<DynamicLocalize> difficultyName_, levelText_, progressText_;
  Ref<SceneObject> progress_;
  Ref<SceneObject> startOverButton_;
  Ref<Image> progressFill_, difficultyImage_, rewardsImage_;
};

}  // namespace game
