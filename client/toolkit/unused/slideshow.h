#pragma once

#include <vector>

#include "engine/assets/wired_event.h"
#include "engine/scene/scene_component.h"

//     Slideshow: {slides: [First, Second], currentSlideIndex: 0, slideChanged: []}      # buttons call Next and Prev
//     /First:
//       CanvasGroup: {}
//       Animator: {controller: kit/transitions/slide.yaml}
//       Slide: {}
//     /Chooser:
//       Slider: {handle: Knob}
//       SlideshowSlider: {slideshow: ..}

namespace game {

/// Comes and goes through the bools "Active" and "Forward" of the animator beside it.
class Slide final : public SceneComponent {
 public:
  bool IsActive() const;
  void Activate(bool forward) { Change(true, forward); }
  void Deactivate(bool forward) { Change(false, forward); }

 private:
  void Change(bool isActive, bool forward);
};

/// Shows one of its slides at a time.
class Slideshow final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  const std::vector<Ref<Slide>>& Slides() const { return slides_; }
  int CurrentSlideIndex() const { return currentSlideIndex_; }

  /// The index is clamped. Does nothing if that slide is the current one.
  void SetCurrent(int index);
  void Next() { SetCurrent(currentSlideIndex_ + 1); }
  void Prev() { SetCurrent(currentSlideIndex_ - 1); }
  /// An index without a slide hides them all.
  void SetCurrentUnsafe(int index);

  WiredEvent<> SlideChanged;

 private:
  void OnStart() override { SetCurrentUnsafe(currentSlideIndex_); }

  std::vector<Ref<Slide>> slides_;
  int currentSlideIndex_ = 0;
};

/// Keeps the slider beside it and a slideshow in step. At the start, the slider's value counts.
class SlideshowSlider final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnStart() override;

  void OnSliderMoved();

  Ref<Slideshow> slideshow_;
};

}  // namespace game
