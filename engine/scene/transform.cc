#include "engine/scene/transform.h"

#include "engine/assets/codecs.h"
#include "engine/math/affine.h"
#include "engine/math/rotations.h"
#include "engine/scene/scene_object.h"

namespace game {
namespace {

/// Things are often scaled to 0 to hide them, and that mustn't leave infinities behind.
Vector3 Unscale(Vector3 value, Vector3 scale) {
  for (int i = 0; i < 3; ++i) value[i] = scale[i] == 0 ? 0 : value[i] / scale[i];
  return value;
}

}  // namespace

Matrix4 Placement::ToMatrix() const {
  const glm::mat3 axes = glm::mat3_cast(Rotation);
  return {Vector4(axes[0] * Scale.x, 0), Vector4(axes[1] * Scale.y, 0), Vector4(axes[2] * Scale.z, 0),
          Vector4(Position, 1)};
}

void Transform::Describe(Fields& fields) {
  fields.Add("position", local_.Position);
  fields.Add("rotation", local_.Rotation);
  fields.Add("scale", local_.Scale);
}

void Transform::SetLocalPosition(Vector3 position) {
  if (position == local_.Position) return;
  local_.Position = position;
  MarkMoved();
}

void Transform::SetLocalRotation(Quaternion rotation) {
  if (rotation == local_.Rotation) return;
  local_.Rotation = rotation;
  MarkMoved();
}

void Transform::SetLocalScale(Vector3 scale) {
  if (scale == local_.Scale) return;
  local_.Scale = scale;
  MarkMoved();
}

Vector3 Transform::LocalEulerAngles() const { return ToEulerAngles(local_.Rotation); }

void Transform::SetLocalEulerAngles(Vector3 degrees) { SetLocalRotation(FromEulerAngles(degrees)); }

void Transform::SetPosition(Vector3 position) {
  const Transform* parent = ParentTransform();
  SetLocalPosition(parent ? parent->InverseTransformPoint(position) : position);
}

void Transform::SetRotation(Quaternion rotation) {
  const Transform* parent = ParentTransform();
  SetLocalRotation(glm::normalize(parent ? glm::conjugate(parent->Rotation()) * rotation : rotation));
}

Vector3 Transform::EulerAngles() const { return ToEulerAngles(Rotation()); }

void Transform::SetEulerAngles(Vector3 degrees) { SetRotation(FromEulerAngles(degrees)); }

void Transform::LookAt(Vector3 target, Vector3 up) { SetRotation(LookRotation(target - Position(), up)); }

const Matrix4& Transform::LocalToWorld() const {
  WorldPlacement();
  return localToWorld_;
}

Vector3 Transform::InverseTransformPoint(Vector3 world) const {
  const Transform* parent = ParentTransform();
  const Vector3 inParent = parent ? parent->InverseTransformPoint(world) : world;
  return Unscale(glm::conjugate(local_.Rotation) * (inParent - LocalPosition()), local_.Scale);
}

const Transform* Transform::ParentTransform() const {
  const SceneObject* parent = Owner().Parent();
  return parent ? &parent->GetTransform() : nullptr;
}

const Placement& Transform::WorldPlacement() const {
  if (!isStale_) return world_;
  isStale_ = isMarked_ = false;
  localToWorld_ = LocalToParent();
  world_ = {localToWorld_[3], local_.Rotation, local_.Scale};
  if (const Transform* parent = ParentTransform()) {
    const Placement& above = parent->WorldPlacement();
    localToWorld_ = CombineAffine(parent->localToWorld_, localToWorld_);
    world_ = {localToWorld_[3], above.Rotation * local_.Rotation, above.Scale * local_.Scale};
  }
  return world_;
}

void Transform::SetWorldPlacement(const Placement& world) {
  const Transform* parent = ParentTransform();
  SetPosition(world.Position);
  SetRotation(world.Rotation);
  SetLocalScale(parent ? Unscale(world.Scale, parent->WorldScale()) : world.Scale);
}

void Transform::MarkMoved() {
  if (isMarked_) return;
  isStale_ = isMarked_ = true;
  ++moveCount_;
  for (const SceneObject* child : Owner().Children()) child->GetTransform().MarkMoved();
}

void Transform::Notice() const {
  for (const Transform* each = this; each && each->isMarked_; each = each->ParentTransform()) each->isMarked_ = false;
}

}  // namespace game
