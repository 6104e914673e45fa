//     FusionBeamAudio:
//       time: 10   # the beam is normal for the first half of these seconds, and high from then on
//       sounds: {start: a.yaml, normalBeam: b.yaml, normalBeamHit: c.yaml, highBeam: d.yaml, highBeamHit: e.yaml}
#pragma once

#include <optional>

#include "client/battle/audio/held_loop.h"
#include "client/battle/view/graphic_parts.h"
#include "engine/audio/audio_asset.h"
#include "engine/core/timer.h"
#include "engine/scene/scene_component.h"

namespace game {

/// The loops of a siege engine whose beam grows stronger while it fires. The "hit" loops play while it does damage.
class FusionBeamAudio final : public SceneComponent, public IViewItemInteractor {
 public:
  /// In real seconds, from when its group begins to fire.
  static constexpr double BEAM_DELAY = 1.2;

  struct SoundEffects {
    void Describe(Fields& fields);

    Ref<AudioAsset> NormalBeam;
    Ref<AudioAsset> HighBeam;
    Ref<AudioAsset> NormalBeamHit;
    Ref<AudioAsset> HighBeamHit;
    Ref<AudioAsset> Start;
  };

  void Describe(Fields& fields) override;

 private:
  void OnFrame() override;
  void OnDestroyed() override { StopAll(0); }
  void PlayBeam(bool isDamaging);
  void StopAll(float fadeOut);

  SoundEffects sounds_;
  float time_ = 10;
  std::optional<Timer> beamDelay_;
  std::optional<double> startTime_;  // in game time; none while the beam is off
  HeldLoop normalBeamSession_;
  HeldLoop highBeamSession_;
  HeldLoop normalBeamHitSession_;
  HeldLoop highBeamHitSession_;
};

}  // namespace game
