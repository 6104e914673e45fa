#include "client/menus/tutorial/tutorial_progress.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <map>

#include "client/player/tutorial/tutorial_service.h"
#include "engine/animation/tiny_tween.h"
#include "engine/app/app.h"
#include "engine/canvas/image.h"
#include "engine/math/scalars.h"
#include "engine/text/label.h"

namespace game {
namespace {

/// How many of each list of chapters the player has seen done in this run of the client.
struct SeenChapters {
  std::map<std::vector<std::string>, int> Counts;
};

}  // namespace

void TutorialProgress::Describe(Fields& fields) {
  fields.Add("progressChapters", progressChapters_);
  fields.Add("progressGO", progressGO_);
  fields.Add("progressText", progressText_);
  fields.Add("progressFill", progressFill_);
  fields.Add("progressEvent", progressEvent_);
  fields.Add("completedGO", completedGO_);
  fields.Add("completedEvent", completedEvent_);
}

void TutorialProgress::OnStart() {
  hasStarted_ = true;
  Services::Get<TutorialService>().StepDone.Subscribe(this, [this](const auto&) { CatchUp(); });
  if (completedGO_) completedGO_->SetActive(false);
  const int done = CountDoneChapters();
  const int seen =
      std::min(done, App::Current().Global<SeenChapters>().Counts.try_emplace(progressChapters_, done).first->second);
  SetFill(GetShare(seen));
  ShowCount(seen);
  CatchUp();
}

int TutorialProgress::CountDoneChapters() const {
  const TutorialService& tutorial = Services::Get<TutorialService>();
  return static_cast<int>(std::ranges::count_if(
      progressChapters_, [&](const std::string& chapter) { return tutorial.IsChapterDone(chapter); }));
}

float TutorialProgress::GetShare(int chapters) const {
  return ChapterCount() > 0 ? static_cast<float>(chapters) / static_cast<float>(ChapterCount()) : 1;
}

void TutorialProgress::CatchUp() {
  if (!hasStarted_ || !IsActiveAndEnabled()) return;
  const int done = CountDoneChapters();
  App::Current().Global<SeenChapters>().Counts[progressChapters_] = done;
  if (animation_.IsRunning() && targetFillAmount_ == GetShare(done)) return;
  if (done > shownCount_) StartAnimation(GetShare(shownCount_), GetShare(done), CATCH_UP_DURATION);
}

void TutorialProgress::AnimateChapterDone(const std::string& chapterID, float duration) {
  const auto chapter = std::ranges::find(progressChapters_, chapterID);
  if (chapter == progressChapters_.end()) return;
  const int before = static_cast<int>(chapter - progressChapters_.begin());
  StartAnimation(GetShare(before), GetShare(before + 1), duration);
}

void TutorialProgress::StartAnimation(float startAmount, float targetAmount, float duration) {
  StopAllRoutines();
  isFinished_ = false;
  targetFillAmount_ = targetAmount;
  const auto update = [this, startAmount, targetAmount](float t) {
    const float amount = Lerp(startAmount, targetAmount, t);
    SetFill(amount);
    // A fill that is a hair below a whole chapter counts it.
    const int count = static_cast<int>(std::floor(amount * static_cast<float>(ChapterCount()) + 0.03f));
    if (count != shownCount_) ShowCount(count);
  };
  animation_ = Start(TinyTween::Tween(duration, update, {}, [this] { isFinished_ = true; }));
  progressEvent_.Raise();
}

void TutorialProgress::CancelAnimation() {
  StopAllRoutines();
  SetFill(targetFillAmount_);
}

void TutorialProgress::SetFill(float amount) {
  if (progressFill_) progressFill_->SetFillAmount(amount);
}

void TutorialProgress::ShowCount(int doneChapters) {
  shownCount_ = doneChapters;
  if (doneChapters < ChapterCount()) {
    if (progressText_) progressText_->SetText(fmt::format("{}/{}", doneChapters, ChapterCount()));
    return;
  }
  if (progressGO_) progressGO_->SetActive(false);
  if (completedGO_) completedGO_->SetActive(true);
  completedEvent_.Raise();
}

}  // namespace game
