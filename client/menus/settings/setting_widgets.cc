/*
 * Connects sliders in the settings menu to a text and to the audio volumes. Both components listen
 * to the slider's `ValueChanged`: one turns the position into a term or a percentage, the other
 * passes it to the audio manager as a normalized value.
 */
#include "client/menus/settings/setting_widgets.h"

#include <algorithm>

#include "client/toolkit/text/dynamic_localize.h"
#include "engine/assets/codecs.h"
#include "engine/audio/audio_manager.h"
#include "engine/audio/ui_audio.h"
#include "engine/math/scalars.h"
#include "engine/widgets/slider.h"

namespace game {

void SliderValueText::Describe(Fields& fields) {
  fields.Add("slider", slider_);
  fields.Add("steps", steps_);
}

void SliderValueText::OnStart() { Follow<&SliderValueText::Show>(slider_->ValueChanged); }

void SliderValueText::Show() {
  DynamicLocalize& text = *GetComponent<DynamicLocalize>();
  // This must come before the lookup, as `size() - 1` would wrap around for an empty list. A
  // slider at 7 of 0 to 20 shows 35.
  if (steps_.empty()) return text.SetVariable("NUM", RoundToInt(slider_->NormalizedValue() * 100));
  // The rounded value is the index, limited to the last term: with two steps, 1 picks the second
  // and so does 5. A negative value becomes a huge `size_t` and picks the last as well.
  text.SetTerm(steps_[std::min(static_cast<size_t>(RoundToInt(slider_->Value())), steps_.size() - 1)].Key);
}

void VolumeSlider::Describe(Fields& fields) { fields.Add("volume", volume_); }

void VolumeSlider::OnStart() {
  struct Control {
    float (*Get)();
    void (*Set)(float);
  };
  // The order must match `Volume`, whose value is the index.
  constexpr Control CONTROLS[] = {{AudioManager::MasterVolume, AudioManager::SetMasterVolume},
                                  {AudioManager::MusicVolume, AudioManager::SetMusicVolume},
                                  {AudioManager::EffectsVolume, AudioManager::SetEffectsVolume}};
  const Control& control = CONTROLS[static_cast<size_t>(volume_)];
  const Ref<Slider> slider = GetComponent<Slider>();
  // Set before subscribing, so that showing the stored volume neither writes it back nor plays the
  // sample.
  slider->SetNormalizedValue(control.Get());
  // The setter is copied into the handler because the table is local to this method. The event's
  // own value is ignored in favour of the normalized one: 5 of 0 to 20 sets 0.25.
  slider->ValueChanged.Subscribe(this, [slider, set = control.Set](float) {
    set(slider->NormalizedValue());
    // Nothing else lets the player hear how loud the effects are now.
    if (const Ref<UIAudio> sample = slider->GetComponent<UIAudio>()) sample->Play();
  });
}

}  // namespace game
