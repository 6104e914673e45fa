/*
 * Fills the card of one campaign difficulty and passes the player's choices on to the screen
 * around it. New data takes one of two ways: `OnDataChanged` sets everything at once, while
 * `UpdateData` lets the animator move to the new state and ends when it has arrived. Both refresh
 * the progress through `ShowProgress`. The actions hold no logic of the menu; they hand the card's
 * `SelectionData` to the `ICampaignSelectionScreen` found among the parents.
 */
#include "client/menus/campaign/difficulty_selector.h"

#include <array>

#include "client/toolkit/text/dynamic_localize.h"
#include "engine/animation/animator.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"

namespace game {

namespace {

/// Of the animator, for each `DifficultyState`.
constexpr std::array DIFFICULTY_STATES = {"Locked", "Playable", "Unplayable"};

}  // namespace

void CampaignDifficultySelector::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("difficultyStyles", difficultyStyles_);
  fields.Add("playButtonAnimator", playButtonAnimator_);
  fields.Add("difficultyName", difficultyName_);
  fields.Add("levelText", levelText_);
  fields.Add("progress", progress_);
  fields.Add("progressText", progressText_);
  fields.Add("progressFill", progressFill_);
  fields.Add("difficultyImage", difficultyImage_);
  fields.Add("rewardsImage", rewardsImage_);
  fields.Add("startOverButton", startOverButton_);
  fields.Add("Choose", &CampaignDifficultySelector::Choose);
  fields.Add("ViewRewards", &CampaignDifficultySelector::ViewRewards);
  fields.Add("StartOver", &CampaignDifficultySelector::StartOver);
}

void CampaignDifficultySelector::OnDataChanged() {
  // Without a style for this index the name and both pictures stay as they were.
  if (const CampaignDifficultyStyle* style = difficultyStyles_->GetEntry(data_.SelectionData.DifficultyIndex)) {
    difficultyName_->SetTerm(style->Name().Key);
    difficultyImage_->SetSprite(style->Icon);
    rewardsImage_->SetSprite(style->RewardsIcon);
  }
  // Levels 10 to 10 take the term for a single level, 10 to 15 the one for a range. Both variables
  // are set either way.
  const bool isSingleLevel = data_.MinLevel == data_.MaxLevel;
  levelText_->SetVariable("MIN", data_.MinLevel);
  levelText_->SetVariable("MAX", data_.MaxLevel);
  levelText_->SetTerm(isSingleLevel ? "campaign_difficulty_level_single" : "campaign_difficulty_level");
  ShowProgress();
  playButtonAnimator_->SetInteger(ANIM_STATE, data_.State);
  // Goes to the state by name, where `UpdateData` only sets the integer and waits. The names are
  // indexed by the enum's value, so their order has to follow `DifficultyState`.
  playButtonAnimator_->Play(DIFFICULTY_STATES[static_cast<size_t>(data_.State)]);
  playButtonAnimator_->SetBool(ANIM_NEW, data_.State == dtos::inventory::PLAYABLE && data_.IsNew);
}

void CampaignDifficultySelector::ShowProgress() {
  // Progress, and with it the button to start over, shows only once the first siege is behind the
  // player and the difficulty can be played.
  const bool isUnderWay = data_.CurrentZoziz >= 1 && data_.State == dtos::inventory::PLAYABLE;
  progress_->SetActive(isUnderWay);
  startOverButton_->SetActive(isUnderWay);
  if (!isUnderWay) return;
  progressText_->SetVariable("CURRENT", data_.CurrentZoziz);
  progressText_->SetVariable("MAX", data_.MaxSieges);
  // With 3 of 12 the bar is a quarter full. The casts keep the fraction, which a division of
  // integers would drop.
  progressFill_->SetFillAmount(static_cast<float>(data_.CurrentZoziz) / static_cast<float>(data_.MaxSieges));
}

Routine CampaignDifficultySelector::UpdateData(CampaignDifficultyData data) {
  // The levels are kept from the former data, whatever the new data says, because the level text
  // is not set again here.
  data.MinLevel = data_.MinLevel;
  data.MaxLevel = data_.MaxLevel;
  data_ = data;
  ShowProgress();
  // If the animator already has this state there is nothing to wait for.
  if (playButtonAnimator_->GetInteger(ANIM_STATE) != data.State) {
    playButtonAnimator_->SetInteger(ANIM_STATE, data.State);
    while (!playButtonAnimator_->IsInState(DIFFICULTY_STATES[static_cast<size_t>(data.State)])) co_await NextFrame();
  }
  if (playButtonAnimator_->GetBool(ANIM_NEW) != data.IsNew) {
    co_await Seconds(0.5);
    playButtonAnimator_->SetBool(ANIM_NEW, data.IsNew);
    while (!playButtonAnimator_->IsInState(data.IsNew ? "Active" : "Disabled", NEW_LAYER)) co_await NextFrame();
  }
}

void CampaignDifficultySelector::Choose() {
  // An unplayable difficulty matches neither case, so a click on it does nothing.
  if (data_.State == dtos::inventory::PLAYABLE) return Screen().PlayCampaignDifficulty(data_.SelectionData);
  if (data_.State == dtos::inventory::LOCKED) Screen().ExplainLock(data_.SelectionData);
}

void CampaignDifficultySelector::ViewRewards() { Screen().ViewRewards(data_.SelectionData); }

void CampaignDifficultySelector::StartOver() { Screen().StartOver(data_.SelectionData); }

// The card has to lie below such a screen, since the result is used unchecked.
ICampaignSelectionScreen& CampaignDifficultySelector::Screen() const {
  return *GetComponentInParents<ICampaignSelectionScreen>();
}

}  // namespace game
