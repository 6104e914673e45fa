// Two ways to reveal a label's characters one by one. The text keeps its layout meanwhile.
//
//     RichTextTypeWriter:                # playable_behaviour.h has the other fields
//       characterInterval: 0.05          # seconds
//       useUnscaledTime: true
//       target: Speech                   # otherwise the label of its own object
//
//     AnimatedRichTextTypeWriter: {target: Speech}    # a clip animates `progress`; otherwise the first label below it
#pragma once

#include "client/toolkit/displays/playable_behaviour.h"

namespace game {

class Label;

/// When all is shown it raises `Finished`, and still counts as playing until it is stopped.
class RichTextTypeWriter final : public PlayableBehaviour {
 public:
  void Describe(Fields& fields) override;

  Label& Target();
  void SetTarget(Label* target);
  bool IsAllShown();

  void Rewind() override;
  void SkipToEnd() override;

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override { writingRoutine_.Stop(); }
  void OnPlay() override;
  void OnStop() override;
  Routine Write();
  void RevealDueCharacters();

  float characterInterval_ = 0.05f;
  bool useUnscaledTime_ = false;
  Ref<Label> target_;
  RoutineHandle writingRoutine_;
  float timeSinceLastCharacter_ = 0;
  bool hasFinished_ = false;
  bool wasSkipped_ = false;
};

class AnimatedRichTextTypeWriter final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;
  void OnFieldsAnimated() override { SetProgress(progress_); }
  /// The share of the characters that is shown.
  void SetProgress(float progress);

 private:
  /// A clip that begins with the same value doesn't tell of it.
  void OnCreated() override { SetProgress(progress_); }

  float progress_ = 0;
  Ref<Label> target_;
};

}  // namespace game
