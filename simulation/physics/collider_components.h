// The box, capsule and sphere colliders.
#pragma once

#include <optional>

#include "schemas/physics.pb.h"
#include "simulation/entities/data_check.h"
#include "simulation/entities/entity.h"
#include "simulation/math/capsule.h"
#include "simulation/physics/collider.h"
#include "simulation/physics/transform_component.h"

namespace game {

/// The base of all colliders. The world-space shape is rebuilt lazily, at the first query after a change, by
/// `Class::BuildShape`. Queries test the bounding box before the shape.
///
/// Until that rebuild, KnownBounds is a conservative box that encloses the shape at any rotation. This saves most
/// rebuilds: units move in every frame, and most queries are far away from them.
template <class Class, class Message, class Shape>
class ColliderOf : public ComponentOf<Class, Message>, public ICollider3D {
 public:
  Entity* Owner() const final { return Component::Owner(); }

  Fixed3 FindClosestPoint(const Fixed3& point) final { return WorldShape().FindClosestPoint(point); }
  bool Contains(const Fixed3& point) final {
    Refresh();
    return bounds_.Contains(point) && shape_->Contains(point);
  }
  RayHit3D Raycast(const Ray3D& ray) final {
    Refresh();
    const RayHit3D hit = bounds_.Raycast(ray);
    return hit ? shape_->Raycast(ray) : hit;
  }
  AABox GetBoundingBox() final {
    Refresh();
    return bounds_;
  }
  bool IsOverlapping(const AABox& box) final {
    Refresh();
    if (!bounds_.IsOverlapping(box)) return false;
    if constexpr (requires { shape_->IsOverlapping(box); }) {
      return shape_->IsOverlapping(box);
    } else {
      return true;  // a capsule is approximated by its bounding box
    }
  }

  void Check(DataCheck* check) const override {
    try {
      static_cast<const Class*>(this)->BuildShape(check->Unit().template TryGetComponent<TransformComponent>());
    } catch (const std::runtime_error& error) {
      check->Require(false, "", error.what());
    }
  }

  void Dispose() override {
    if (transform_) transform_->Changed.template Remove<&ColliderOf::OnTransformChanged>(this);
  }

 protected:
  const Shape& WorldShape() {
    Refresh();
    return *shape_;
  }
  void MarkDirty() {
    isDirty_ = true;
    knownBounds_ = nullptr;
  }

 private:
  void Refresh() {
    if (!transform_) FindTransform();
    if (isDirty_) Rebuild();
  }

  void FindTransform() {
    const Entity* owner = Owner();
    auto* transform = owner ? owner->TryGetComponent<TransformComponent>() : nullptr;
    if (!transform) return;
    transform_ = transform;
    isDirty_ = true;
    // Don't subscribe to a blueprint's transform: it never changes, and other threads read it.
    if (!transform->Owner()->IsFrozen()) transform->Changed.template Add<&ColliderOf::OnTransformChanged>(this);
  }

  void Rebuild() {
    const Shape shape = static_cast<const Class*>(this)->BuildShape(transform_);
    bounds_ = shape.GetBoundingAABox();
    shape_ = shape;
    isDirty_ = false;
    if (!transform_) return;  // the next query looks for a transform again
    knownBounds_ = &bounds_;
    scale_ = transform_->Scale();
    reach_ = (bounds_.Center - transform_->Position()).Magnitude() + bounds_.Extents.Magnitude() + Fixed::SmallNumber;
  }

  void OnTransformChanged(Component*) {
    isDirty_ = true;
    if (transform_->Scale() != scale_) knownBounds_ = nullptr;
    if (knownBounds_) bounds_ = AABox(transform_->Position(), Fixed3::One * reach_ * 2);
  }

  void Warm() override {
    try {
      Refresh();
    } catch (const std::exception&) {
      // A box without volume has no valid shape. Ignore that here: a query of this collider will throw again.
    }
  }

  TransformComponent* transform_ = nullptr;
  bool isDirty_ = true;
  AABox bounds_;
  Fixed3 scale_;  // the entity's scale when the shape was built
  Fixed reach_;   // the radius around the entity's position that encloses the shape at that scale
  std::optional<Shape> shape_;
};

/// A box in the entity's local space: it rotates and scales with the entity.
class BoxColliderComponent final : public ColliderOf<BoxColliderComponent, core::BoxColliderComponent, Box> {
 public:
  Fixed3 Center() const;
  Fixed3 Rotation() const;  // in radians
  /// Full edge lengths, each at least SmallNumber.
  Fixed3 Size() const;
  void SetCenter(const Fixed3& center);
  void SetRotation(const Fixed3& radians);
  void SetSize(const Fixed3& size);

  /// The box in world space.
  const Box& GetBox() { return WorldShape(); }

 private:
  friend ColliderOf;
  Box BuildShape(const TransformComponent* transform) const;
};

/// A capsule along the entity's up axis. Center is an offset in world axes, unaffected by the entity's rotation and
/// scale.
class CapsuleColliderComponent final
    : public ColliderOf<CapsuleColliderComponent, core::CapsuleColliderComponent, Capsule> {
 public:
  Fixed3 Center() const;
  Fixed Radius() const;
  Fixed Height() const;  // from the centre of one cap to that of the other
  void SetCenter(const Fixed3& center);
  void SetRadius(Fixed radius);
  void SetHeight(Fixed height);

  const Capsule& GetCapsule() { return WorldShape(); }

 private:
  friend ColliderOf;
  Capsule BuildShape(const TransformComponent* transform) const;
};

/// A sphere. Center is an offset in world axes, as for the capsule.
class SphereColliderComponent final
    : public ColliderOf<SphereColliderComponent, core::SphereColliderComponent, Sphere> {
 public:
  Fixed3 Center() const;
  Fixed Radius() const;
  void SetCenter(const Fixed3& center);
  void SetRadius(Fixed radius);

  const Sphere& GetSphere() { return WorldShape(); }

 private:
  friend ColliderOf;
  Sphere BuildShape(const TransformComponent* transform) const;
};

}  // namespace game
