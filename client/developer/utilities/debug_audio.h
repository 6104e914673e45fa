#pragma once

#include "engine/scene/scene_component.h"
#include "engine/widgets/slider.h"

namespace game {

/// Sliders for the device's volumes, from 0 to 1.
///
///     DebugAudio: {masterVolumeSlider: Master, musicVolumeSlider: Music, effectsVolumeSlider: Effects}
class DebugAudio final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnCreated() override;

  Ref<Slider> masterVolumeSlider_;
  Ref<Slider> musicVolumeSlider_;
  Ref<Slider> effectsVolumeSlider_;
};

}  // namespace game
