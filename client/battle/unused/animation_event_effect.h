#pragma once

#include <vector>

#include "engine/scene/scene_component.h"

namespace game {

class SpecialEffectsTimeline;

/// For the events "PlayEffect" and "PlayEffectCustomTarget" of clips: plays the timelines of an effect at one of
/// several attachment points. The effect is made once, and then moved.
///
///     AnimationEventEffect: {effectTemplate: flash.yaml, targetParents: [LeftHand, RightHand]}
class AnimationEventEffect final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  const std::vector<Ref<Transform>>& TargetParents() const { return targetParents_; }

  /// At the point that was used last, or the first.
  void PlayEffect();
  void PlayEffectCustomTarget(int index);

 private:
  Ref<SceneObject> effectTemplate_;
  std::vector<Ref<Transform>> targetParents_;

  Ref<SceneObject> effect_;
  std::vector<Ref<SpecialEffectsTimeline>> allTimelines_;
  size_t index_ = 0;
  bool warningLogged_ = false;
};

}  // namespace game
