#include "engine/effects/particle_settings.h"

#include <algorithm>

#include "engine/assets/codecs.h"

namespace game {

void ParticleSettings::Burst::Describe(Fields& fields) {
  fields.Add("time", Time);
  fields.Add("count", Count);
}

void ParticleSettings::Describe(Fields& fields) {
  fields.Add("startDelay", StartDelay);
  fields.Add("duration", Duration);
  fields.Add("looping", IsLooping);
  fields.Add("prewarm", Prewarms);
  fields.Add("rate", Rate);
  fields.Add("bursts", Bursts);
  fields.Add("maxParticles", MaxParticles);
  fields.Add("shape", Shape);
  fields.Add("lifetime", Lifetime);
  fields.Add("speed", Speed);
  fields.Add("size", Size);
  fields.Add("color", StartColor);
  fields.Add("angle", Angle);
  fields.Add("spin", Spin);
  fields.Add("orientation", Orientation);
  fields.Add("gravity", Gravity);
  fields.Add("drag", Drag);
  fields.Add("sizeOverLife", SizeOverLife);
  fields.Add("colorOverLife", ColorOverLife);
  fields.Add("spinOverLife", SpinOverLife);
  fields.Add("drawnAs", DrawnAs);
  fields.Add("stretch", Stretch);
}

float ParticleSettings::CurrentSize(const Particle& particle) const {
  const float factor = SizeOverLife.Keys.empty() ? 1 : SizeOverLife.Evaluate(particle.Progress());
  return std::max(particle.StartSize * factor, 0.0f);
}

Color ParticleSettings::CurrentColor(const Particle& particle) const {
  return particle.StartColor * ColorOverLife.Evaluate(particle.Progress());
}

}  // namespace game
