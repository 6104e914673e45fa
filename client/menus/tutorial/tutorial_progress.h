// How far the player has come in the tutorial. What was done since the player last saw it is added before their eyes.
//
//     TutorialProgress:
//       progressChapters: [first_siege, upgrade]
//       progressGO: Progress            # the look while some are left
//       progressText: Progress/Count    # a Label
//       progressFill: Progress/Fill     # a filled Image
//       progressEvent: [Play]           # when an animation starts
//       completedGO: Done               # the look when all are done
//       completedEvent: [Celebrate]
#pragma once

#include <string>
#include <vector>

#include "engine/assets/wired_event.h"
#include "engine/scene/scene_component.h"

namespace game {

class Image;
class Label;

class TutorialProgress final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  /// Shows how the chapter adds to the others. Does nothing if it isn't among them.
  void AnimateChapterDone(const std::string& chapterID, float duration);
  /// Between shares of the whole.
  void StartAnimation(float startAmount, float targetAmount, float duration);
  /// Jumps to its end.
  void CancelAnimation();
  /// Whether the last animation has run to its end.
  bool IsFinished() const { return isFinished_; }

 private:
  static constexpr float CATCH_UP_DURATION = 1.5f;

  void OnStart() override;
  void OnEnabled() override { CatchUp(); }
  void OnDisabled() override { StopAllRoutines(); }

  int ChapterCount() const { return static_cast<int>(progressChapters_.size()); }
  int CountDoneChapters() const;
  /// As a share of the whole.
  float GetShare(int chapters) const;
  void CatchUp();
  void SetFill(float amount);
  void ShowCount(int doneChapters);

  std::vector<std::string> progressChapters_;
  Ref<SceneObject> progressGO_;
  Ref<Label> progressText_;
  Ref<Image> progressFill_;
  WiredEvent<> progressEvent_;
  Ref<SceneObject> completedGO_;
  WiredEvent<> completedEvent_;

  RoutineHandle animation_;
  float targetFillAmount_ = 1;
  int shownCount_ = 0;
  bool hasStarted_ = false;
  bool isFinished_ = false;
};

}  // namespace game
