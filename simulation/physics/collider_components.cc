#include "simulation/physics/collider_components.h"

#include "simulation/math/stored_fixed.h"

namespace game {

Fixed3 BoxColliderComponent::Center() const { return ToFixed(Stored().scenter()); }
Fixed3 BoxColliderComponent::Rotation() const { return ToFixed(Stored().srotation()) * Fixed::Deg2Rad; }
Fixed3 BoxColliderComponent::Size() const {
  return Fixed3::Max(ToFixed(Stored().ssize()), Fixed3::One * Fixed::SmallNumber);
}

void BoxColliderComponent::SetCenter(const Fixed3& center) {
  *MutableStored()->mutable_scenter() = ToStored(center);
  MarkDirty();
}
void BoxColliderComponent::SetRotation(const Fixed3& radians) {
  *MutableStored()->mutable_srotation() = ToStored(radians * Fixed::Rad2Deg);
  MarkDirty();
}
void BoxColliderComponent::SetSize(const Fixed3& size) {
  *MutableStored()->mutable_ssize() = ToStored(size);
  MarkDirty();
}

Box BoxColliderComponent::BuildShape(const TransformComponent* transform) const {
  const FixedMatrix4x3 local = FixedMatrix4x3::CreateTRS(Center(), Rotation(), Size());
  return Box(transform ? local * transform->Matrix() : local);
}

Fixed3 CapsuleColliderComponent::Center() const { return ToFixed(Stored().scenter()); }
Fixed CapsuleColliderComponent::Radius() const { return ToFixed(Stored().sradius()); }
Fixed CapsuleColliderComponent::Height() const { return ToFixed(Stored().sheight()); }

void CapsuleColliderComponent::SetCenter(const Fixed3& center) {
  *MutableStored()->mutable_scenter() = ToStored(center);
  MarkDirty();
}
void CapsuleColliderComponent::SetRadius(Fixed radius) {
  *MutableStored()->mutable_sradius() = ToStored(radius);
  MarkDirty();
}
void CapsuleColliderComponent::SetHeight(Fixed height) {
  *MutableStored()->mutable_sheight() = ToStored(height);
  MarkDirty();
}

Capsule CapsuleColliderComponent::BuildShape(const TransformComponent* transform) const {
  if (!transform) return Capsule(Center(), Fixed3::Zero, Fixed3::One, Radius(), Height());
  return Capsule(transform->Position() + Center(), transform->Rotation(), transform->Scale(), Radius(), Height());
}

Fixed3 SphereColliderComponent::Center() const { return ToFixed(Stored().scenter()); }
Fixed SphereColliderComponent::Radius() const { return ToFixed(Stored().sradius()); }

void SphereColliderComponent::SetCenter(const Fixed3& center) {
  *MutableStored()->mutable_scenter() = ToStored(center);
  MarkDirty();
}
void SphereColliderComponent::SetRadius(Fixed radius) {
  *MutableStored()->mutable_sradius() = ToStored(radius);
  MarkDirty();
}

Sphere SphereColliderComponent::BuildShape(const TransformComponent* transform) const {
  if (!transform) return Sphere(Center(), Fixed3::One, Radius());
  return Sphere(transform->Position() + Center(), transform->Scale(), Radius());
}

}  // namespace game
