#pragma once

#include "client/battle/view/visualizers.h"
#include "engine/math/vectors.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Lets a unit's graphic follow its entity a little late. In the thick of a fight, units push each other to and fro
/// several times a second, and would seem to shiver. Attackers turn to a new target at once, and would seem to jump.
/// The delays are in seconds.
///
///     SoftFollow: {delay: 0.1, turnDelay: 0.06}
class SoftFollow final : public SceneComponent, public IDestroyInteractor {
 public:
  /// In metres. Whoever leaps keeps up.
  static constexpr float LARGEST_DISTANCE = 0.5f;

  void Describe(Fields& fields) override;
  void DestroyStarted() override { SetEnabled(false); }

 private:
  void OnStart() override;
  void OnLateFrame() override;

  void FollowTurn(const Transform& entity);

  float delay_ = 0.1f;
  float turnDelay_ = 0.06f;
  Vector3 shown_{0};
  float shownYaw_ = 0;  // in degrees
};

}  // namespace game
