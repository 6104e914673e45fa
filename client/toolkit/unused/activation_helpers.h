//     DisableOnAwake: {}
//     ParticlePlayOnEnable: {}      # beside a ParticleSystem
#pragma once

#include "engine/scene/scene_component.h"
#include "engine/scene/scene_object.h"

namespace game {

/// Deactivates its object when that is active for the first time.
class DisableOnAwake final : public SceneComponent {
 private:
  void OnCreated() override { Owner().SetActive(false); }
};

/// Plays the particle system beside it for as long as it is enabled.
class ParticlePlayOnEnable final : public SceneComponent {
 private:
  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace game
