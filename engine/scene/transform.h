#pragma once

#include <cstdint>

#include "engine/math/vectors.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Where something is in the space of what it belongs to.
struct Placement {
  Matrix4 ToMatrix() const;

  Vector3 Position{0};
  Quaternion Rotation = NO_ROTATION;
  Vector3 Scale{1};
};

/// Where an object is. Local values are relative to its parent; the others are in the world. World values are worked
/// out when they are asked for, and kept until the object or one above it moves.
class Transform : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  void OnFieldsAnimated() override { MarkMoved(); }

  virtual Vector3 LocalPosition() const { return local_.Position; }
  virtual void SetLocalPosition(Vector3 position);
  Quaternion LocalRotation() const { return local_.Rotation; }
  void SetLocalRotation(Quaternion rotation);
  /// In degrees.
  Vector3 LocalEulerAngles() const;
  void SetLocalEulerAngles(Vector3 degrees);
  Vector3 LocalScale() const { return local_.Scale; }
  void SetLocalScale(Vector3 scale);

  Vector3 Position() const { return WorldPlacement().Position; }
  void SetPosition(Vector3 position);
  Quaternion Rotation() const { return WorldPlacement().Rotation; }
  void SetRotation(Quaternion rotation);
  Vector3 EulerAngles() const;
  void SetEulerAngles(Vector3 degrees);
  /// Its own scale times those above it. Inexact below a turned parent that is scaled unevenly.
  Vector3 WorldScale() const { return WorldPlacement().Scale; }

  Vector3 Right() const { return Rotation() * WORLD_RIGHT; }
  Vector3 Up() const { return Rotation() * WORLD_UP; }
  Vector3 Forward() const { return Rotation() * WORLD_FORWARD; }
  /// Turns its forward axis towards a point in the world.
  void LookAt(Vector3 target, Vector3 up = WORLD_UP);

  Matrix4 LocalToParent() const { return Placement{LocalPosition(), local_.Rotation, local_.Scale}.ToMatrix(); }
  const Matrix4& LocalToWorld() const;
  Vector3 TransformPoint(Vector3 local) const { return LocalToWorld() * Vector4(local, 1); }
  /// Along an axis that is scaled to 0, the result is 0.
  Vector3 InverseTransformPoint(Vector3 world) const;
  /// Directions are only turned, not scaled.
  Vector3 TransformDirection(Vector3 local) const { return Rotation() * local; }
  Vector3 InverseTransformDirection(Vector3 world) const { return glm::conjugate(Rotation()) * world; }

  /// Has grown if it, or an object above it, has moved since the last call. It serves any number of readers.
  uint32_t MoveCount() const {
    Notice();
    return moveCount_;
  }

 private:
  friend class RectTransform;
  friend class SceneObject;

  const Transform* ParentTransform() const;
  const Placement& WorldPlacement() const;
  void SetWorldPlacement(const Placement& world);
  void MarkMoved();
  /// Lets the next move be marked again.
  void Notice() const;

  // If one of these is set, then so it is for all below.
  mutable bool isStale_ = true;
  mutable bool isMarked_ = true;  // nobody has looked since the last move
  uint32_t moveCount_ = 0;
  Placement local_;
  mutable Placement world_;
  mutable Matrix4 localToWorld_{1};
};

}  // namespace game
