/*
 * Keeps an entity's position, rotation and scale as optional values and converts them from and to
 * the stored message. Each setter writes its values first and then raises Changed, which tells
 * colliders that their shape is outdated. Load and CopyRuntime write the same fields without
 * raising it.
 */
#include "simulation/physics/transform_component.h"

#include "simulation/math/stored_fixed.h"

namespace game {

Fixed3 TransformComponent::Scale() const {
  // Clamps on reading only: scale_ keeps the value that was set, so Save writes a zero back as
  // zero.
  return scale_ ? Fixed3::Max(*scale_, Fixed3::One * Fixed::SmallNumber) : Fixed3::One;
}

void TransformComponent::SetPosition(const Fixed3& position) {
  position_ = position;
  Changed.Raise(this);
}

void TransformComponent::SetRotation(const Fixed3& radians) {
  degrees_ = radians * Fixed::Rad2Deg;
  Changed.Raise(this);
}

void TransformComponent::SetScale(const Fixed3& scale) {
  scale_ = scale;
  Changed.Raise(this);
}

// Raises Changed once, after all three fields are written, so that listeners don't see a new
// position with an old rotation.
void TransformComponent::Set(const Fixed3& position, const Fixed3& radians, const Fixed3& scale) {
  position_ = position;
  degrees_ = radians * Fixed::Rad2Deg;
  scale_ = scale;
  Changed.Raise(this);
}

void TransformComponent::SetForward(const Fixed3& direction, const Fixed3& up) {
  if (direction.Y == 0 && up == Fixed3::Up) {
    // Fast path for upright entities, bit-identical to the general case.
    const Fixed3 right = Fixed3::Cross(up, direction).Normalized();
    // For the direction (1, 0, 0), right is (0, 0, -1) and the angle is Atan2(1, 0), a quarter
    // turn.
    return SetRotation({0, Fixed::Atan2(-right.Z, right.X), 0});
  }
  SetRotation(FixedMatrix4x3::CreateRotation(direction, up).EulerAngles());
}

void TransformComponent::Load() {
  const core::TransformComponent& stored = Stored();
  position_ = stored.has_sposition() ? std::optional(ToFixed(stored.sposition())) : std::nullopt;
  degrees_ = stored.has_srotation() ? std::optional(ToFixed(stored.srotation())) : std::nullopt;
  scale_ = stored.has_sscale() ? std::optional(ToFixed(stored.sscale())) : std::nullopt;
}

void TransformComponent::Save(core::TransformComponent* stored) const {
  if (position_) *stored->mutable_sposition() = ToStored(*position_);
  if (degrees_) *stored->mutable_srotation() = ToStored(*degrees_);
  if (scale_) *stored->mutable_sscale() = ToStored(*scale_);
}

void TransformComponent::CopyRuntime(const TransformComponent& from) {
  position_ = from.position_;
  degrees_ = from.degrees_;
  scale_ = from.scale_;
}

}  // namespace game
