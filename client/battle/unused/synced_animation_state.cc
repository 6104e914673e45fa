/*
 * Shifts a state's first entry to a phase taken from game time, and leaves later entries alone.
 */
#include "client/battle/unused/synced_animation_state.h"

#include <cmath>
#include <utility>

#include "engine/core/clock.h"

namespace game {

void SyncedAnimationState::OnStateEnter(Animator& animator, size_t layer) {
  const double length = animator.CurrentStateLength(layer);
  if (std::exchange(inSync_, true) || length <= 0) return;
  // At a time of 7.5 and a length of 2, the remainder 1.5 gives a share of 0.75.
  const double share = std::fmod(Time().GameTime(), length) / length;
  animator.Play(animator.CurrentStateName(layer), layer, static_cast<float>(share));
}

}  // namespace game
