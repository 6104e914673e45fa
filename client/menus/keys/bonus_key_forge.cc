#include "client/menus/keys/bonus_key_forge.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/menus/keys/key_maker_screen.h"
#include "client/menus/keys/key_styles.h"
#include "client/player/data/player_data_service.h"
#include "client/player/tutorial/tutorial_service.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/text/time_localizations.h"
#include "client/toolkit/tooltips/tooltip.h"
#include "engine/canvas/image.h"
#include "engine/core/clock.h"
#include "engine/text/label.h"
#include "protocol/countdowns.h"

namespace game {
namespace {

bool IsTrackOpen(dtos::inventory::ProgressType type) {
  const PlayerDataService& player = Services::Get<PlayerDataService>();
  const bool isUnlocked = type == dtos::inventory::Progress_PvE ? player.IsPveUnlocked() : player.IsPvpUnlocked();
  return isUnlocked && Services::Get<TutorialService>().IsCombatTrainingDone();
}

bool IsResting(const ProgressKey& key) { return TimeRemaining(key, Time().UtcNow()) > 0; }
bool IsFull(const ProgressKey& key) { return key.Message.score() >= key.Message.maxscore(); }

}  // namespace

void BonusKeyForgeDisplay::Describe(Fields& fields) {
  MultiStateObjectDisplay::Describe(fields);
  fields.Add("progress", progress_);
  fields.Add("progressLabel", progressLabel_);
  fields.Add("progressSlider", progressSlider_);
  fields.Add("UseKey", &BonusKeyForgeDisplay::UseKey);
  fields.Add("ShowKeyInfo", &BonusKeyForgeDisplay::ShowKeyInfo);
}

void BonusKeyForgeDisplay::OnDataChanged() {
  const dtos::inventory::ProgressKey key = data_ ? data_->Message : dtos::inventory::ProgressKey();
  const int32_t score = std::min(key.score(), key.maxscore());
  progress_->SetActive(data_ != nullptr);
  progressLabel_->SetText(fmt::format("{}/{}", score, key.maxscore()));
  progressSlider_->SetFillAmount(static_cast<float>(score) / static_cast<float>(std::max(key.maxscore(), 1)));
  MultiStateObjectDisplay::OnDataChanged();
}

void BonusKeyForgeDisplay::UseKey() { GetComponentInParents<KeyMakerScreen>()->UseBonusKey(data_->Message.type()); }

void BonusKeyForgeDisplay::ShowKeyInfo() {
  GetComponentInParents<KeyMakerScreen>()->ShowBonusKeyInfo(data_->Message.keyid());
}

void BonusForgeLockedState::Describe(Fields& fields) {
  fields.Add("timeRemainingLabel", timeRemainingLabel_);
  fields.Add("lockIcon", lockIcon_);
  fields.Add("timeLocalizations", timeLocalizations_);
  fields.Add("lockedTooltip", lockedTooltip_);
  fields.Add("pveBonusKeyLockedTerm", pveBonusKeyLockedTerm_);
  fields.Add("pvpBonusKeyLockedTerm", pvpBonusKeyLockedTerm_);
  fields.Add("pveBonusKeyTooltipNotAllowed", pveBonusKeyTooltipNotAllowed_);
  fields.Add("pvpBonusKeyTooltipNotAllowed", pvpBonusKeyTooltipNotAllowed_);
}

bool BonusForgeLockedState::IsValid() const {
  return data_ && (!IsTrackOpen(data_->Message.type()) || IsResting(*data_));
}

void BonusForgeLockedState::OnEnabled() {
  if (!data_) return;
  const PlayerDataService& player = Services::Get<PlayerDataService>();
  const bool isStory = data_->Message.type() == dtos::inventory::Progress_PvE;
  TooltipData& help = *lockedTooltip_->ContentData();
  if (isStory ? player.CanAccessPve() : player.CanAccessPvp()) {
    help.TooltipTextTerm = isStory ? pveBonusKeyLockedTerm_ : pvpBonusKeyLockedTerm_;
    help.TextVariables = {{"NUM", data_->Message.maxscore()}};
  } else {
    help.TooltipTextTerm = isStory ? pveBonusKeyTooltipNotAllowed_ : pvpBonusKeyTooltipNotAllowed_;
  }
  OnFrame();
}

void BonusForgeLockedState::OnFrame() {
  const auto seconds = static_cast<int32_t>(std::ceil(TimeRemaining(*data_, Time().UtcNow())));
  if (std::exchange(shownSeconds_, seconds) == seconds) return;
  timeRemainingLabel_->Owner().SetActive(seconds > 0);
  lockIcon_->SetActive(seconds == 0);
  timeRemainingLabel_->SetLocalizedString(TellTime(timeRemainingLabel_->GetTerm(), *timeLocalizations_, seconds));
}

void BonusForgeProgressState::Describe(Fields& fields) {
  fields.Add("instructionsLocalize", instructionsLocalize_);
  fields.Add("storyInstructionsTerm", storyInstructionsTerm_);
  fields.Add("versusInstructionsTerm", versusInstructionsTerm_);
}

bool BonusForgeProgressState::IsValid() const { return data_ && !IsResting(*data_) && !IsFull(*data_); }

void BonusForgeProgressState::OnEnabled() {
  if (!data_) return;
  const bool isStory = data_->Message.type() == dtos::inventory::Progress_PvE;
  instructionsLocalize_->SetLocalizedString(
      {(isStory ? storyInstructionsTerm_ : versusInstructionsTerm_).Key, {{"NUM", data_->Message.maxscore()}}});
}

bool BonusForgeFullState::IsValid() const { return data_ && !IsResting(*data_) && IsFull(*data_); }

}  // namespace game
