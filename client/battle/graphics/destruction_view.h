// A building that crumbles in stages. Only the children of the current stage are shown.
//
//     DestructionView: {destructionViewStates: [Intact, Damaged], debris: Ruin}
//     /Intact:
//       DestructionObjectState:
//         healthPercent: 0.6                    # it breaks below this share of the health
//         destructionEffect: effects/dust.yaml  # a copy appears at each of the points
//         effectSpawnpoints: [Top]
//         destructionEffectLifetime: 3
//         animClip: fall.yaml                   # with one, the stage stays and plays this in place of vanishing
//       /Model: ...
#pragma once

#include <optional>
#include <vector>

#include "client/battle/view/visualizers.h"
#include "engine/core/timer.h"
#include "engine/scene/scene_component.h"

namespace game {

class AnimationClip;
class ClipPlayer;

class DestructionObjectState final : public SceneComponent {
 public:
  /// In real seconds, between two effects of one stage.
  static constexpr double EFFECT_COOLDOWN = 1;

  void Describe(Fields& fields) override;

  float HealthPercent() const { return healthPercent_; }
  bool IsDestroyed() const { return isDestroyed_; }
  bool ShouldBeDestroyed(float healthPercent) const { return healthPercent < healthPercent_; }
  bool ShouldBeHealed(float healthPercent) const { return healthPercent >= healthPercent_; }

  /// Shows or hides its children.
  void SetActive(bool isActive);
  void PlayDestroyEffect();
  void PlayHealthEffect();

 private:
  /// False if the last effect was too recent.
  bool TryStartEffect();
  void SpawnEffect(const Ref<Transform>& point);
  Routine SpawnEffectsOneByOne();

  float healthPercent_ = 1;
  std::vector<Ref<Transform>> effectSpawnpoints_;
  Ref<SceneObject> destructionEffect_;
  float destructionEffectLifetime_ = 3;
  Ref<AnimationClip> animClip_;

  Ref<ClipPlayer> animComponent_;
  std::optional<Timer> effectTimer_;
  bool isDestroyed_ = false;
};

class DestructionView final : public SceneComponent, public IHealthVisualizer {
 public:
  void Describe(Fields& fields) override;

  void SetHealth(Fixed health, bool hide) override;
  /// The number of stages that are broken.
  size_t CurrentIndex() const { return currentIndex_; }
  /// The last stage stays the current one when it is broken. Null without stages.
  DestructionObjectState* CurrentState() const;

 private:
  void OnCreated() override;
  void Heal();
  void Break();

  std::vector<Ref<DestructionObjectState>> destructionViewStates_;
  Ref<SceneObject> debris_;  // shown from the moment when the last stage breaks
  size_t currentIndex_ = 0;
};

}  // namespace game
