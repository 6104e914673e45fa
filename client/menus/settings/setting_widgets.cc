#include "client/menus/settings/setting_widgets.h"

#include <algorithm>

#include "client/toolkit/text/dynamic_localize.h"
#include "engine/assets/codecs.h"
#include "engine/audio/audio_manager.h"
#include "engine/math/scalars.h"
#include "engine/widgets/slider.h"

namespace game {

void SliderValueText::Describe(Fields& fields) {
  fields.Add("slider", slider_);
  fields.Add("steps", steps_);
}

void SliderValueText::OnStart() {
  slider_->ValueChanged.Subscribe<&SliderValueText::Show>(this);
  Show(slider_->Value());
}

void SliderValueText::Show(float value) {
  DynamicLocalize& text = *GetComponent<DynamicLocalize>();
  if (steps_.empty()) return text.SetVariable("NUM", RoundToInt(value * 100));
  text.SetTerm(steps_[std::min(static_cast<size_t>(RoundToInt(value)), steps_.size() - 1)].Key);
}

void VolumeSlider::Describe(Fields& fields) { fields.Add("volume", volume_); }

void VolumeSlider::OnStart() {
  struct Control {
    float (*Get)();
    void (*Set)(float);
  };
  constexpr Control CONTROLS[] = {{AudioManager::MasterVolume, AudioManager::SetMasterVolume},
                                  {AudioManager::MusicVolume, AudioManager::SetMusicVolume},
                                  {AudioManager::EffectsVolume, AudioManager::SetEffectsVolume}};
  const Control& control = CONTROLS[static_cast<size_t>(volume_)];
  Slider& slider = *GetComponent<Slider>();
  slider.SetValue(control.Get());
  slider.ValueChanged.Subscribe(this, control.Set);
}

}  // namespace game
