#pragma once

#include <vector>

#include "engine/localization/term.h"
#include "engine/scene/scene_component.h"

namespace game {

class Slider;

/// Says in words where a slider stands: with one term for each of its steps, or without any in per cent.
///
///     DynamicLocalize: {term: settings_percent}    # with {NUM}
///     SliderValueText: {slider: Slider, steps: [settings_off, settings_on]}
class SliderValueText final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnStart() override;
  void Show();

  Ref<Slider> slider_;
  std::vector<Term> steps_;
};

/// Shows and changes one of the player's volumes with the `Slider` beside it. Each change is written to the disk, which
/// takes about as long as a frame, so the slider should have steps.
///
///     Slider: {max: 20, wholeNumbers: true}
///     VolumeSlider: {volume: Music}
class VolumeSlider final : public SceneComponent {
 public:
  enum class Volume { Master, Music, Effects };
  friend constexpr const char* EnumNames(Volume) { return "Master Music Effects"; }

  void Describe(Fields& fields) override;

 private:
  void OnStart() override;

  Volume volume_ = Volume::Master;
};

}  // namespace game
