// Further ways to show a progress: a reload, a door that opens, the time until a wave, or the course of a status
// effect.
#pragma once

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

/// Leaves a copy of a template where it is when the progress reaches a value, and then disables itself.
///
///     TimelineProgressSpawner: {triggerValue: 0.9, engineObject: effects/dust.yaml}
class TimelineProgressSpawner final : public SceneComponent, public IProgressVisualizer {
 public:
  void Describe(Fields& fields) override;

  void SetProgress(float progress) override;

 private:
  float triggerValue_ = 0;
  Ref<SceneObject> engineObject_;
};

}  // namespace game
