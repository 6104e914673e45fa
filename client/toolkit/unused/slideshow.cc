#include "client/toolkit/unused/slideshow.h"

#include <algorithm>
#include <utility>

#include "engine/animation/animator.h"
#include "engine/assets/codecs.h"
#include "engine/math/scalars.h"
#include "engine/widgets/slider.h"

namespace game {

namespace {

constexpr std::string_view ACTIVE_PARAMETER = "Active";
constexpr std::string_view NAV_DIRECTION_PARAMETER = "Forward";

int LastSlideIndex(const Slideshow& slideshow) { return std::max(static_cast<int>(slideshow.Slides().size()) - 1, 0); }

}  // namespace

bool Slide::IsActive() const { return GetComponent<Animator>()->GetBool(ACTIVE_PARAMETER); }

void Slide::Change(bool isActive, bool forward) {
  const Ref<Animator> animator = GetComponent<Animator>();
  animator->SetBool(NAV_DIRECTION_PARAMETER, forward);
  animator->SetBool(ACTIVE_PARAMETER, isActive);
}

void Slideshow::Describe(Fields& fields) {
  fields.Add("slides", slides_);
  fields.Add("currentSlideIndex", currentSlideIndex_);
  fields.Add("slideChanged", SlideChanged);
  fields.Add("SetCurrent", &Slideshow::SetCurrent);
  fields.Add("Next", &Slideshow::Next);
  fields.Add("Prev", &Slideshow::Prev);
}

void Slideshow::SetCurrent(int index) {
  index = std::clamp(index, 0, LastSlideIndex(*this));
  if (index != currentSlideIndex_) SetCurrentUnsafe(index);
}

void Slideshow::SetCurrentUnsafe(int index) {
  const bool forward = index >= std::exchange(currentSlideIndex_, index);
  for (int i = 0; const Ref<Slide>& slide : slides_) {
    const bool isCurrent = i++ == index;
    if (isCurrent && !slide->IsActive()) slide->Activate(forward);
    if (!isCurrent && slide->IsActive()) slide->Deactivate(forward);
  }
  SlideChanged.Raise();
}

void SlideshowSlider::Describe(Fields& fields) { fields.Add("slideshow", slideshow_); }

void SlideshowSlider::OnStart() {
  const Ref<Slider> slider = GetComponent<Slider>();
  slider->SetWholeNumbers(true);
  slider->SetMin(0);
  slider->SetMax(static_cast<float>(LastSlideIndex(*slideshow_)));
  Follow<&SlideshowSlider::OnSliderMoved>(slider->ValueChanged);
  slideshow_->SlideChanged.Subscribe(
      this, [this, slider] { slider->SetValue(static_cast<float>(slideshow_->CurrentSlideIndex())); });
}

void SlideshowSlider::OnSliderMoved() { slideshow_->SetCurrent(RoundToInt(GetComponent<Slider>()->Value())); }

}  // namespace game
