// Ways to show a progress: a reload, a door that opens, the time until a wave, or the course of a status effect.
#pragma once

#include <string>

#include "client/battle/view/visualizers.h"
#include "engine/scene/scene_component.h"

namespace game {

class AnimationClip;
class ClipPlayer;
class Renderer;

/// Only stores the values, for other components to read.
///
///     ProgressVisualizer: {}
class ProgressVisualizer final : public SceneComponent, public IProgressVisualizer {};

/// Fades a renderer out: it is opaque at 0, and gone at 1.
///
///     FadeProgressVisualizer: {renderer: Glow}
class FadeProgressVisualizer final : public SceneComponent, public IProgressVisualizer {
 public:
  void Describe(Fields& fields) override;
  void SetProgress(float progress) override;

 private:
  Ref<Renderer> renderer_;
};

/// Poses the first `ClipPlayer` on or below its object at that point of a clip, without playing it.
///
///     AnimatedProgressVisualizer: {animation: chargeup}
class AnimatedProgressVisualizer final : public SceneComponent, public IProgressVisualizer {
 public:
  void Describe(Fields& fields) override;
  void SetProgress(float progress) override;

 private:
  void OnCreated() override;

  std::string animation_ = "chargeup";
  Ref<ClipPlayer> animator_;
};

/// Plays a clip of the `ClipPlayer` beside it, held at that point. So it blends with the player's other clips.
///
///     AnimationProgressSync: {clip: open.yaml}
class AnimationProgressSync final : public SceneComponent, public IProgressVisualizer {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnCreated() override;
  void OnFrame() override;

  Ref<AnimationClip> clip_;
  Ref<ClipPlayer> animation_;
};

}  // namespace game
