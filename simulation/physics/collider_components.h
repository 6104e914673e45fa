// The solid shapes of entities.
#pragma once

#include <optional>

#include "schemas/physics.pb.h"
#include "simulation/entities/data_check.h"
#include "simulation/entities/entity.h"
#include "simulation/math/capsule.h"
#include "simulation/physics/collider.h"
#include "simulation/physics/transform_component.h"

namespace game {

/// What all colliders have in common: the shape in the world is built at the first question after a change, however
/// many changes there were, and questions go to the box around it first. `Class` builds the shape in `BuildShape`.
///
/// Until then the known bounds are wide enough for the shape however the entity is turned: most questions are about
/// other places, and units move in every frame.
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
      return true;  // the bounds of a capsule stand for it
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
    // A blueprint's transform never changes, and other threads read it.
    if (!transform->Owner()->IsFrozen()) transform->Changed.template Add<&ColliderOf::OnTransformChanged>(this);
  }

  void Rebuild() {
    const Shape shape = static_cast<const Class*>(this)->BuildShape(transform_);
    bounds_ = shape.GetBoundingAABox();
    shape_ = shape;
    isDirty_ = false;
    if (!transform_) return;  // the next question looks for it again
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
      // A box without any room has no shape. That is an error only of those who ask for it, and they get it again.
    }
  }

  TransformComponent* transform_ = nullptr;
  bool isDirty_ = true;
  AABox bounds_;
  Fixed3 scale_;  // when the shape was built
  Fixed reach_;   // how far from the entity's position the shape went then
  std::optional<Shape> shape_;
};

/// A box in the entity's own space: it turns and grows with the entity.
class BoxColliderComponent final : public ColliderOf<BoxColliderComponent, core::BoxColliderComponent, Box> {
 public:
  Fixed3 Center() const;
  Fixed3 Rotation() const;  // in radians
  /// Whole edges, at least SmallNumber.
  Fixed3 Size() const;
  void SetCenter(const Fixed3& center);
  void SetRotation(const Fixed3& radians);
  void SetSize(const Fixed3& size);

  /// Where it is in the world.
  const Box& GetBox() { return WorldShape(); }

 private:
  friend ColliderOf;
  Box BuildShape(const TransformComponent* transform) const;
};

/// A capsule along the entity's up axis. Its centre is moved along the axes of the world, whatever the entity's
/// rotation and scale.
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

/// A sphere. Its centre is moved as that of a capsule.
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
