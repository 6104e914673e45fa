// Many small things that are born, fly and die, in one draw call. An effect is usually a few systems below one object.
//
//     ParticleSystem: {material: effects/materials/spark.yaml, bursts: [{count: 12}], speed: [2, 5]}
//
// All fields, with their defaults. Those with a * take a number or a random `[min, max]`.
//
//     playOnEnable: true
//     destroyWhenDone: false   destroys its object once it and the systems below it have played and died out
//     space: World             where particles stay when the object moves: World, Local, or Custom with `customSpace`
//     startDelay: 0
//     duration: 1              seconds for which it emits
//     looping: false
//     prewarm: false           a looping system starts as if it had been playing for long, without its delay
//     rate: 0                  particles a second
//     bursts: []               such as [{count: 10}, {time: 0.3, count: 4}], within each duration
//     emits: true              a switch for rate and bursts; time goes on while it is off
//     sources: []              objects at which particles are born in turn, instead of at its own
//     maxParticles: 200
//
//     shape: {form: Point}     see emitter_shape.h
//     lifetime: 1 *
//     speed: 0 *
//     size: 1 *                the width of a sprite, or the diameter of a solid
//     color: "#FFFFFF"         of a gradient, each particle takes a random point
//     angle: 0 *               in degrees: sprites turn in their plane, and solids about a random axis
//     spin: 0 *                degrees a second
//     orientation: [0, 0, 0]   a turn on top of that, from the camera's axes for billboards, else from the space's
//
//     gravity: 0               metres a second squared, downwards in the world; negative for what rises
//     drag: 0                  how quickly it slows down: at 1, a second leaves 37% of its speed
//     sizeOverLife: 1          these curves and the gradient run from 0 at birth to 1 at death, and multiply
//     spinOverLife: 1
//     colorOverLife: "#FFFFFF"
//
//     drawnAs: Billboard       or Stretched along its velocity, Flat on the ground, or the solids Ball and Debris
//     stretch: 0.1             a stretched particle is longer by the way that it flies in this many seconds
//     onBirth: []              wired calls, once for each particle
//     onDeath: []
//
// Sprites need a material with shaders/effect.shader, and solids one with shaders/solid_effect.shader. Scaling the
// object scales the whole effect.
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/assets/wired_event.h"
#include "engine/effects/effect_renderer.h"
#include "engine/effects/particle_settings.h"

namespace game {

/// Particles move and are born in the late part of a frame, each at its exact time and place within that frame. So an
/// effect looks the same at every frame rate, and one that was just made or played can still be moved and coloured.
/// Disabling it stops it and removes its particles.
class ParticleSystem final : public EffectRenderer {
 public:
  enum class Space { World, Local, Custom };
  friend constexpr const char* EnumNames(Space) { return "World Local Custom"; }

  /// What `Emit` is told instead of taking it from the settings.
  struct EmitParams {
    /// In the world. The shape is centred on it.
    std::optional<Vector3> Position = {};
    std::optional<Vector3> AxisOfRotation = {};
  };

  void Describe(Fields& fields) override;

  ParticleSettings& Settings() { return settings_; }
  const ParticleSettings& Settings() const { return settings_; }
  /// The first colour of the gradient from which particles take theirs.
  Color StartColor() const { return settings_.StartColor.Evaluate(0); }
  void SetStartColor(Color color) { settings_.StartColor.Keys.assign(1, {0, color}); }
  std::vector<Ref<Transform>>& Sources() { return sources_; }

  Space GetSpace() const { return space_; }
  /// Live particles stay where they are in the world.
  void SetSpace(Space space, Ref<Transform> custom = nullptr);
  /// From the particles' space into the world. A custom space stays where it was when its transform is destroyed.
  Matrix4 SpaceToWorld() const;

  // These three apply to all systems on its object and below it.

  /// Starts from the beginning, unless it is looping already. Live particles stay. Does nothing to a system that is
  /// disabled or inactive.
  void Play();
  /// Ends the emission, and lets the live particles finish.
  void Stop();
  /// Whether any is playing or has particles.
  bool IsAnyAlive() const;

  /// From `Play` until `Stop`, or until its duration is over and its last particle has died.
  bool IsPlaying() const { return isPlaying_; }
  bool IsEmitting() const { return emits_; }
  void SetEmitting(bool emits) { emits_ = emits; }

  /// Adds particles now, as far as there is room, even if it is stopped or its emission is switched off.
  void Emit(int count) { EmitWith(count, {}); }
  void EmitAt(int count, Vector3 worldPosition) { EmitWith(count, {.Position = worldPosition}); }
  void EmitWith(int count, const EmitParams& params);

  /// The live particles, oldest first, to be read and changed. Valid until the next particle is born or dies. One
  /// without remaining lifetime dies in the next step. `Settings` gives their current size and colour.
  std::span<Particle> Particles() { return particles_; }
  std::span<const Particle> Particles() const { return particles_; }

  void AddDrawCalls(DrawList& list) override;

  // Raised after its step, once for each particle. Those removed by disabling it don't count.
  WiredEvent<> Born;
  WiredEvent<> Died;

 private:
  /// The stretch of time that a step emits for, in seconds since the emission began.
  struct Interval {
    double From;  // excluded
    double To;
    double Now;  // later than `To` if the emission has ended meanwhile
  };

  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;

  void PlayAlone();
  void StopAlone();
  bool IsAliveAlone() const { return isPlaying_ || !particles_.empty(); }
  /// Whether it is running, or about to be because its object is being activated.
  bool CanRun() const { return IsEnabled() && Owner().IsActive(); }
  bool HasRoom() const { return std::ssize(particles_) < settings_.MaxParticles; }

  /// Finds where the emitter and the direction of gravity are in the particles' space.
  void Locate();
  void Advance(std::span<Particle> particles, float seconds) const;
  void EmitOnSchedule();
  void EmitByRate(const Interval& interval);
  void EmitBursts(const Interval& interval, double duration);
  /// Adds a particle that was born that many seconds ago, unless it has died since.
  void AddParticle(float age, const EmitParams& params);
  /// From the shape's space into the particles', at the time and place of a birth.
  Matrix4 PlaceShape(float age, std::optional<Vector3> worldPosition);
  void RaiseEvents();

  ParticleSettings settings_;
  bool playOnEnable_ = true;
  bool destroyWhenDone_ = false;
  bool emits_ = true;
  Space space_ = Space::World;
  Ref<Transform> customSpace_;
  std::vector<Ref<Transform>> sources_;

  std::vector<Particle> particles_;
  bool isPlaying_ = false;
  bool hasPlayed_ = false;
  bool wasStoppedEarly_ = false;  // while its object was being activated, which overrules `playOnEnable`
  double playTime_ = 0;           // the game time of `Play`
  double emittedUntil_ = 0;
  double owedByRate_ = 0;  // the fraction of a particle that is left over from the last step
  size_t nextSource_ = 0;
  int unreportedBirths_ = 0;
  int unreportedDeaths_ = 0;

  Matrix4 lastSpaceToWorld_{1};
  Matrix4 worldToSpace_{1};
  Matrix4 emitterToSpace_{1};
  std::optional<Matrix4> previousEmitterToSpace_;  // at the end of the last step
  Vector3 down_{0};                                // scaled like the effect
};

}  // namespace game
