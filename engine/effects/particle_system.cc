#include "engine/effects/particle_system.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/assets/codecs.h"
#include "engine/core/clock.h"
#include "engine/effects/particle_geometry.h"
#include "engine/math/vector_math.h"
#include "engine/models/lighting.h"

namespace game {
namespace {

/// Keeps a duration of 0 from looping without end.
constexpr double SHORTEST_DURATION = 0.01;
/// Bounds the work of a step, whatever the rate and the length of the frame.
constexpr double MOST_BIRTHS_IN_A_STEP = 10000;
/// Frame times carry rounding errors. A particle that is this close to being due counts as due.
constexpr double TIME_TOLERANCE = 1e-6;

/// Calls the visitor for the systems on an object and below it. Unlike a search, it allocates nothing.
template <class Visitor>
void VisitParticleSystems(const SceneObject& object, const Visitor& visit) {
  for (SceneComponent* component : object.Components()) {
    if (void* system = Caster::To<ParticleSystem>().Cast(component)) visit(*static_cast<ParticleSystem*>(system));
  }
  for (const SceneObject* child : object.Children()) VisitParticleSystems(*child, visit);
}

/// A space that is scaled to nothing has no inverse. Whatever is in it can't be seen anyway.
Matrix4 InvertSpace(const Matrix4& toWorld) {
  return std::abs(glm::determinant(toWorld)) < 1e-20f ? Matrix4(1) : glm::inverse(toWorld);
}

Vector3 DrawRotationAxis(ParticleSettings::Figure figure, Chance& chance) {
  using enum ParticleSettings::Figure;
  if (figure == Ball || figure == Debris) return DrawDirection(chance);
  return figure == Flat ? WORLD_UP : WORLD_FORWARD;
}

}  // namespace

void ParticleSystem::Describe(Fields& fields) {
  EffectRenderer::Describe(fields);
  settings_.Describe(fields);
  fields.Add("playOnEnable", playOnEnable_);
  fields.Add("destroyWhenDone", destroyWhenDone_);
  fields.Add("emits", emits_);
  fields.Add("space", space_);
  fields.Add("customSpace", customSpace_);
  fields.Add("sources", sources_);
  fields.Add("onBirth", Born);
  fields.Add("onDeath", Died);
  fields.Add("Play", &ParticleSystem::Play);
  fields.Add("Stop", &ParticleSystem::Stop);
  fields.Add("Emit", &ParticleSystem::Emit);
  fields.Add("SetEmitting", &ParticleSystem::SetEmitting);
}

// Playing.

void ParticleSystem::OnEnabled() {
  EffectRenderer::OnEnabled();
  Lighting::Current();  // its first use sets the default light, which solid particles need
  if (playOnEnable_ && !wasStoppedEarly_) PlayAlone();
  wasStoppedEarly_ = false;
}

void ParticleSystem::OnDisabled() {
  EffectRenderer::OnDisabled();
  particles_.clear();
  isPlaying_ = hasPlayed_ = false;
  unreportedBirths_ = unreportedDeaths_ = 0;
}

void ParticleSystem::Play() {
  VisitParticleSystems(Owner(), [](ParticleSystem& system) { system.PlayAlone(); });
}

void ParticleSystem::Stop() {
  VisitParticleSystems(Owner(), [](ParticleSystem& system) { system.StopAlone(); });
}

bool ParticleSystem::IsAnyAlive() const {
  bool isAlive = false;
  VisitParticleSystems(Owner(), [&](ParticleSystem& system) { isAlive |= system.IsAliveAlone(); });
  return isAlive;
}

void ParticleSystem::PlayAlone() {
  if (!CanRun() || (isPlaying_ && settings_.IsLooping)) return;
  isPlaying_ = hasPlayed_ = true;
  playTime_ = Time().GameTime();
  emittedUntil_ = -TIME_TOLERANCE;  // so that a burst at 0 is still to come
  owedByRate_ = 0;
  previousEmitterToSpace_.reset();
}

void ParticleSystem::StopAlone() {
  isPlaying_ = false;
  wasStoppedEarly_ = CanRun() && !IsActiveAndEnabled();
  if (wasStoppedEarly_) hasPlayed_ = false;
}

// Spaces.

Matrix4 ParticleSystem::SpaceToWorld() const {
  if (space_ == Space::World) return Matrix4(1);
  if (space_ == Space::Local) return GetTransform().LocalToWorld();
  return customSpace_ ? customSpace_->LocalToWorld() : lastSpaceToWorld_;
}

void ParticleSystem::SetSpace(Space space, Ref<Transform> custom) {
  lastSpaceToWorld_ = SpaceToWorld();
  space_ = space;
  customSpace_ = std::move(custom);
  const Matrix4 change = InvertSpace(SpaceToWorld()) * lastSpaceToWorld_;
  for (Particle& particle : particles_) {
    particle.Position = change * Vector4(particle.Position, 1);
    particle.Velocity = change * Vector4(particle.Velocity, 0);
    particle.StartSize *= GetParticleScale(change);
  }
  previousEmitterToSpace_.reset();
}

void ParticleSystem::Locate() {
  lastSpaceToWorld_ = SpaceToWorld();
  worldToSpace_ = space_ == Space::World ? Matrix4(1) : InvertSpace(lastSpaceToWorld_);
  emitterToSpace_ = space_ == Space::Local ? Matrix4(1) : worldToSpace_ * GetTransform().LocalToWorld();
  down_ = Normalized(Vector3(-worldToSpace_[1])) * GetParticleScale(emitterToSpace_);
}

// The step.

void ParticleSystem::OnLateFrame() {
  if (IsAliveAlone()) {
    Locate();
    Advance(particles_, Time().DeltaTime());
    unreportedDeaths_ += static_cast<int>(
        std::erase_if(particles_, [](const Particle& particle) { return !(particle.RemainingLifetime > 0); }));
    if (isPlaying_) EmitOnSchedule();
    previousEmitterToSpace_ = emitterToSpace_;
  }
  RaiseEvents();
  if (destroyWhenDone_ && hasPlayed_ && !IsAliveAlone() && !IsAnyAlive()) Owner().Destroy();
}

void ParticleSystem::Advance(std::span<Particle> particles, float seconds) const {
  // The exact solution for constant gravity and drag, so that the length of the steps makes no difference.
  const double time = seconds;
  const double drag = settings_.Drag;
  const bool hasDrag = drag * time > 1e-6;
  const double glide = hasDrag ? -std::expm1(-drag * time) / drag : time;
  const double fall = hasDrag ? (time - glide) / drag : time * time / 2;
  const auto keptSpeed = static_cast<float>(hasDrag ? 1 - drag * glide : 1);
  const Vector3 gainedVelocity = down_ * static_cast<float>(settings_.Gravity * glide);
  const Vector3 drop = down_ * static_cast<float>(settings_.Gravity * fall);

  const Curve& spinOverLife = settings_.SpinOverLife;
  for (Particle& particle : particles) {
    particle.Position += particle.Velocity * static_cast<float>(glide) + drop;
    particle.Velocity = particle.Velocity * keptSpeed + gainedVelocity;
    const float before = particle.Progress();
    particle.RemainingLifetime -= seconds;
    const float factor = spinOverLife.Keys.empty() ? 1 : spinOverLife.Evaluate((before + particle.Progress()) / 2);
    particle.Angle += particle.Spin * factor * seconds;
  }
}

void ParticleSystem::EmitOnSchedule() {
  const double duration = std::max<double>(settings_.Duration, SHORTEST_DURATION);
  const double longestLife = settings_.Lifetime.Max;
  const double headStart =
      settings_.IsLooping && settings_.Prewarms ? std::ceil(longestLife / duration) * duration : -settings_.StartDelay;
  const double now = Time().GameTime() - playTime_ + headStart + TIME_TOLERANCE;
  // A long frame skips the births that leave nothing to see. The last second always counts, for the sake of the events.
  const Interval interval{std::max(emittedUntil_, now - std::max(longestLife, 1.0)),
                          settings_.IsLooping ? now : std::min(now, duration + TIME_TOLERANCE), now};
  if (emits_ && interval.From < interval.To) {
    const auto survivors = std::ssize(particles_);
    EmitBursts(interval, duration);
    EmitByRate(interval);
    // An insertion sort by age merges the two kinds of births. They are in order already if there is only one kind.
    const auto age = [](const Particle& particle) { return particle.StartLifetime - particle.RemainingLifetime; };
    for (auto next = particles_.begin() + survivors; next != particles_.end(); ++next) {
      std::rotate(std::ranges::upper_bound(particles_.begin() + survivors, next, age(*next), std::greater(), age), next,
                  next + 1);
    }
  }
  emittedUntil_ = std::max(emittedUntil_, now);
  if (!settings_.IsLooping && now >= duration && particles_.empty()) isPlaying_ = false;
}

void ParticleSystem::EmitByRate(const Interval& interval) {
  const double rate = settings_.Rate;
  if (!(rate > 0)) return;
  // Skipped time counts too, so that the rhythm stays the same.
  const double owed = owedByRate_ + (interval.To - emittedUntil_) * rate;
  owedByRate_ = owed - std::floor(owed);
  const double due =
      std::min({std::floor(owed), std::ceil((interval.To - interval.From) * rate), MOST_BIRTHS_IN_A_STEP});
  for (auto later = static_cast<int>(due) - 1; later >= 0 && HasRoom(); --later) {
    AddParticle(static_cast<float>(interval.Now - interval.To + (owedByRate_ + later) / rate), {});
  }
}

void ParticleSystem::EmitBursts(const Interval& interval, double duration) {
  for (const ParticleSettings::Burst& burst : settings_.Bursts) {
    const double firstLoop = std::max(std::floor((interval.From - burst.Time) / duration) + 1, 0.0);
    const double lastLoop = settings_.IsLooping ? std::floor((interval.To - burst.Time) / duration) : 0;
    for (double loop = std::max(firstLoop, lastLoop - MOST_BIRTHS_IN_A_STEP); loop <= lastLoop; ++loop) {
      const double time = loop * duration + burst.Time;
      if (time > interval.To) break;
      for (int i = 0; i < burst.Count && HasRoom(); ++i) AddParticle(static_cast<float>(interval.Now - time), {});
    }
  }
}

void ParticleSystem::EmitWith(int count, const EmitParams& params) {
  if (!CanRun()) return;
  Locate();
  hasPlayed_ |= count > 0;
  for (int i = 0; i < count && HasRoom(); ++i) AddParticle(0, params);
}

void ParticleSystem::AddParticle(float age, const EmitParams& params) {
  Chance& chance = Random();
  Particle particle;
  particle.RemainingLifetime = particle.StartLifetime = settings_.Lifetime.Draw(chance);
  ++unreportedBirths_;
  if (age >= particle.StartLifetime) {
    ++unreportedDeaths_;
    return;
  }

  const EmitterShape::Start start = settings_.Shape.Draw(chance);
  const Matrix4 toSpace = start.IsInWorld ? worldToSpace_ : PlaceShape(age, params.Position);
  const float scale = GetParticleScale(emitterToSpace_);
  particle.Position = toSpace * Vector4(start.Position, 1);
  particle.Velocity = Normalized(glm::mat3(toSpace) * start.Direction) * settings_.Speed.Draw(chance) * scale;
  particle.StartSize = settings_.Size.Draw(chance) * scale;
  particle.StartColor = settings_.StartColor.Evaluate(chance.Value());
  particle.Orientation = settings_.Orientation;
  particle.Axis = Normalized(params.AxisOfRotation.value_or(Vector3(0)));
  if (particle.Axis == Vector3(0)) particle.Axis = DrawRotationAxis(settings_.DrawnAs, chance);
  particle.Angle = settings_.Angle.Draw(chance);
  particle.Spin = settings_.Spin.Draw(chance);
  Advance({&particle, 1}, age);
  particles_.push_back(particle);
}

Matrix4 ParticleSystem::PlaceShape(float age, std::optional<Vector3> worldPosition) {
  for (size_t tried = 0; !worldPosition && tried < sources_.size(); ++tried) {
    const Ref<Transform>& source = sources_[nextSource_++ % sources_.size()];
    if (source) worldPosition = source->Position();
  }
  Matrix4 toSpace = emitterToSpace_;
  if (worldPosition) {
    toSpace[3] = worldToSpace_ * Vector4(*worldPosition, 1);
  } else if (previousEmitterToSpace_) {
    toSpace += (*previousEmitterToSpace_ - toSpace) * Clamp01(age / Time().DeltaTime());
  }
  return toSpace;
}

void ParticleSystem::RaiseEvents() {
  // What the handlers emit is reported in the next frame, so they can't keep this going.
  int births = std::exchange(unreportedBirths_, 0);
  int deaths = std::exchange(unreportedDeaths_, 0);
  while (births-- > 0 && IsActiveAndEnabled()) Born.Raise();
  while (deaths-- > 0 && IsActiveAndEnabled()) Died.Raise();
}

void ParticleSystem::AddDrawCalls(DrawList& list) {
  // Effects have no shadows. A camera that paints some while another one draws mustn't rebuild that one's mesh.
  if (!list.GetCamera().OnlyPass().empty()) return;
  if (particles_.empty() || !SharedMaterial()) return;
  const ParticleGeometry geometry(particles_, settings_, SpaceToWorld());
  const Bounds bounds = geometry.Measure();
  if (!list.IsVisible(bounds)) return;
  geometry.Build(list.GetCamera(), &RebuildMesh());
  AddBuiltMesh(list, bounds.Center());
}

}  // namespace game
