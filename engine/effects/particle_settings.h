#pragma once

#include <vector>

#include "engine/animation/color_gradient.h"
#include "engine/animation/curve.h"
#include "engine/effects/emitter_shape.h"
#include "engine/effects/particle.h"
#include "engine/effects/random_range.h"

namespace game {

/// What a `ParticleSystem` emits, and when. particle_system.h explains each setting. Code may change them at any time.
struct ParticleSettings {
  enum class Figure { Billboard, Stretched, Flat, Ball, Debris };
  friend constexpr const char* EnumNames(Figure) { return "Billboard Stretched Flat Ball Debris"; }

  struct Burst {
    void Describe(Fields& fields);

    float Time = 0;
    int Count = 1;
  };

  void Describe(Fields& fields);

  /// A particle's size and colour at its present age.
  float CurrentSize(const Particle& particle) const;
  Color CurrentColor(const Particle& particle) const;

  // When.
  float StartDelay = 0;
  float Duration = 1;
  bool IsLooping = false;
  bool Prewarms = false;
  float Rate = 0;
  std::vector<Burst> Bursts;
  int MaxParticles = 200;

  // At birth.
  EmitterShape Shape;
  RandomRange Lifetime = 1;
  RandomRange Speed;
  RandomRange Size = 1;
  ColorGradient StartColor;
  RandomRange Angle;
  RandomRange Spin;
  Quaternion Orientation = NO_ROTATION;

  // During life. A curve without keys changes nothing.
  float Gravity = 0;
  float Drag = 0;
  Curve SizeOverLife;
  ColorGradient ColorOverLife;
  Curve SpinOverLife;

  Figure DrawnAs = Figure::Billboard;
  float Stretch = 0.1f;
};

}  // namespace game
