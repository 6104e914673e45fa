#include "engine/unused/particle_player.h"

#include "engine/assets/codecs.h"

namespace game {

void ParticlePlayer::Data::Describe(Fields& fields) {
  fields.Add("id", Id);
  fields.Add("particleSystem", Switched);
  fields.Add("engineParticleSystem", Played);
}

void ParticlePlayer::Data::SetEmit(bool value) const {
  if (Switched) Switched->SetEmitting(value);
  if (Played) value ? Played->Play() : Played->Stop();
}

void ParticlePlayer::Describe(Fields& fields) {
  fields.Add("particles", particles_);
  fields.Add("EnableParticle", &ParticlePlayer::EnableParticle);
  fields.Add("DisableParticle", &ParticlePlayer::DisableParticle);
}

void ParticlePlayer::SetEmit(const std::string& id, bool value) {
  for (const Data& entry : particles_) {
    if (entry.MatchID(id)) entry.SetEmit(value);
  }
}

}  // namespace game
