// Small components of a unit's graphic that follow one piece of its state.
#pragma once

#include <string>

#include "client/battle/view/graphic_parts.h"
#include "engine/assets/wired_event.h"
#include "engine/scene/scene_component.h"

namespace game {

class AudioAsset;

/// Shows an effect while the unit attacks, and keeps a marker on its target.
///
///     UnitTargetGraphics: {effectRoot: Beam, targetMarker: BeamEnd}
class UnitTargetGraphics final : public SceneComponent, public IViewItemInteractor {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnFrame() override;

  Ref<SceneObject> effectRoot_;
  Ref<Transform> targetMarker_;
};

/// Starts a clip so that it ends when the unit comes back to life.
///
///     ResurrectingGraphics: {resurrectAnimation: resurrect}
class ResurrectingGraphics final : public SceneComponent, public IViewItemInteractor {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnFrame() override;

  std::string resurrectAnimation_ = "resurrect";
  bool startedResurrectAnim_ = false;
};

///     InvisibilityGraphics: {triggerOnInvisible: [Shimmer.Play], triggerOnVisible: [Shimmer.Stop], opacity: 0.35}
///
/// `opacity` is that of the models on and below its object while the unit is invisible.
class InvisibilityGraphics final : public SceneComponent, public IViewItemInteractor {
 public:
  void Describe(Fields& fields) override;

  WiredEvent<> TriggerOnInvisible;
  WiredEvent<> TriggerOnVisible;

 private:
  void OnFrame() override;

  float opacity_ = 1;
  bool wasInvisible_ = false;
};

/// For the events "PlayJumpSound" and "PlayLandSound" of clips.
///
///     JumpAudio: {jumpSound: jump.yaml, landSound: land.yaml}
class JumpAudio final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  void PlayJumpSound();
  void PlayLandSound();

 private:
  Ref<AudioAsset> jumpSound_;
  Ref<AudioAsset> landSound_;
};

}  // namespace game
