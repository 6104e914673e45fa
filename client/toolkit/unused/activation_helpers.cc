/*
 * Plays the particle system on enabling, where it must exist, and stops it on disabling if it is
 * there.
 */
#include "client/toolkit/unused/activation_helpers.h"

#include "engine/effects/particle_system.h"

namespace game {

void ParticlePlayOnEnable::OnEnabled() { GetComponent<ParticleSystem>()->Play(); }

void ParticlePlayOnEnable::OnDisabled() {
  if (const Ref<ParticleSystem> system = GetComponent<ParticleSystem>()) system->Stop();
}

}  // namespace game
