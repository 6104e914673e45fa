// Queries and setters for an entity's transform.
#include "simulation/entities/entity_extensions.h"
#include "simulation/physics/transform_component.h"

namespace game {

Fixed3 GetPosition(const Entity* entity) {
  const auto* transform = entity->TryGetComponent<TransformComponent>();
  return transform ? transform->Position() : Fixed3::Zero;
}

void SetPosition(Entity* entity, const Fixed3& position) {
  RequireComponent<TransformComponent>(entity)->SetPosition(position);
}

Fixed3 GetRotation(const Entity* entity) {
  const auto* transform = entity->TryGetComponent<TransformComponent>();
  return transform ? transform->Rotation() : Fixed3::Zero;
}

void SetRotation(Entity* entity, const Fixed3& radians) {
  RequireComponent<TransformComponent>(entity)->SetRotation(radians);
}

Fixed3 GetScale(const Entity* entity) {
  const auto* transform = entity->TryGetComponent<TransformComponent>();
  return transform ? transform->Scale() : Fixed3::One;
}

void SetScale(Entity* entity, const Fixed3& scale) { RequireComponent<TransformComponent>(entity)->SetScale(scale); }

Fixed GetUniformScale(const Entity* entity) {
  const Fixed3 scale = GetScale(entity);
  return Fixed::Max(scale.X, scale.Y, scale.Z);
}

Fixed3 GetForward(const Entity* entity) {
  const auto* transform = entity->TryGetComponent<TransformComponent>();
  return transform ? transform->Forward() : Fixed3::Forward;
}

Fixed3 GetRight(const Entity* entity) {
  const auto* transform = entity->TryGetComponent<TransformComponent>();
  return transform ? transform->Right() : Fixed3::Right;
}

void SetForward(Entity* entity, const Fixed3& forward, const Fixed3& up) {
  RequireComponent<TransformComponent>(entity)->SetForward(forward, up);
}

void LookAt(Entity* entity, const Fixed3& target) {
  auto* transform = RequireComponent<TransformComponent>(entity);
  transform->SetForward((target - transform->Position()).Normalized());
}

FixedMatrix4x3 GetMatrix(const Entity* entity) {
  const auto* transform = entity->TryGetComponent<TransformComponent>();
  return transform ? transform->Matrix() : FixedMatrix4x3::Identity;
}

Fixed3 TransformPoint(const Entity* entity, const Fixed3& point) {
  const auto* transform = entity->TryGetComponent<TransformComponent>();
  return transform ? transform->TransformPoint(point) : point;
}

Fixed3 TransformVector(const Entity* entity, const Fixed3& vector) {
  const auto* transform = entity->TryGetComponent<TransformComponent>();
  return transform ? transform->TransformVector(vector) : vector;
}

void SetTransform(Entity* entity, const Fixed3& position, const Fixed3& radians) {
  RequireComponent<TransformComponent>(entity)->Set(position, radians);
}

void SetTransform(Entity* entity, const Fixed3& position, const Fixed3& radians, const Fixed3& scale) {
  RequireComponent<TransformComponent>(entity)->Set(position, radians, scale);
}

bool IsGrounded(const Entity* entity) { return GetPosition(entity).Y <= Fixed::SmallNumber; }

}  // namespace game
