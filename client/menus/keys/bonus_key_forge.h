// The way to a bonus key: wins fill a meter, a full one gives a key, and then it rests for a while.
//
//     BonusKeyForgeDisplay: {progress: Track, progressLabel: Track/Amount, progressSlider: Track/Fill}
//     /Locked: {BonusForgeLockedState: {...}}       # also while it rests, so it has to come first
//     /Progress: {BonusForgeProgressState: {...}}
//     /Full: {BonusForgeFullState: {}}
#pragma once

#include "client/toolkit/displays/multi_state_display.h"
#include "engine/localization/term.h"
#include "protocol/received.h"
#include "schemas/protocol/rewards.pb.h"

namespace game {

class DynamicLocalize;
class Image;
class Label;
class TimeLocalizations;
class Tooltip;

using ProgressKey = Received<dtos::inventory::ProgressKey>;
using BonusKeyForgeState = StateDisplay<Shared<ProgressKey>>;

class BonusKeyForgeDisplay final : public MultiStateObjectDisplay<Shared<ProgressKey>> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;
  void UseKey();
  void ShowKeyInfo();

  // Wins count in every state. Without a key there is nothing to see.
  Ref<SceneObject> progress_;
  Ref<Label> progressLabel_;
  Ref<Image> progressSlider_;
};

/// The tooltip tells how to get the key, or how to get to where it is won.
///
///     BonusForgeLockedState:
///       timeRemainingLabel: Rest              # shown while the meter rests, with the variable {TIME} ...
///       lockIcon: Lock                        # ... or else this
///       timeLocalizations: styles/time.yaml
///       lockedTooltip: Help
///       pveBonusKeyLockedTerm: bonus_key_story_help            # both have the variable {NUM}, the number of wins
///       pvpBonusKeyLockedTerm: bonus_key_versus_help
///       pveBonusKeyTooltipNotAllowed: bonus_key_story_locked
///       pvpBonusKeyTooltipNotAllowed: bonus_key_versus_locked
class BonusForgeLockedState final : public BonusKeyForgeState {
 public:
  void Describe(Fields& fields) override;
  bool IsValid() const override;

 private:
  void OnEnabled() override;
  void OnFrame() override;

  Ref<DynamicLocalize> timeRemainingLabel_;
  Ref<SceneObject> lockIcon_;
  Ref<TimeLocalizations> timeLocalizations_;
  Ref<Tooltip> lockedTooltip_;
  Term pveBonusKeyLockedTerm_, pvpBonusKeyLockedTerm_;
  Term pveBonusKeyTooltipNotAllowed_, pvpBonusKeyTooltipNotAllowed_;
  int32_t shownSeconds_ = -1;
};

/// Says what to do for the key. Both terms have the variable {NUM}, the number of wins.
///
///     BonusForgeProgressState:
///       instructionsLocalize: Text
///       storyInstructionsTerm: bonus_key_story
///       versusInstructionsTerm: bonus_key_versus
class BonusForgeProgressState final : public BonusKeyForgeState {
 public:
  void Describe(Fields& fields) override;
  bool IsValid() const override;

 private:
  void OnEnabled() override;

  Ref<DynamicLocalize> instructionsLocalize_;
  Term storyInstructionsTerm_, versusInstructionsTerm_;
};

class BonusForgeFullState final : public BonusKeyForgeState {
 public:
  bool IsValid() const override;
};

}  // namespace game
