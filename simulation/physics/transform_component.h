#pragma once

#include <optional>

#include "schemas/physics.pb.h"
#include "simulation/entities/component.h"
#include "simulation/math/fixed_matrices.h"

namespace game {

/// An entity's position, rotation and scale.
///
/// Angles are in radians in this interface, but stored in degrees. The two conversion constants aren't exact inverses,
/// so a rotation reads back slightly different from what was set. Recorded matches depend on this.
class TransformComponent final : public ComponentOf<TransformComponent, core::TransformComponent>,
                                 public IObservable,
                                 public IViewComponent {
 public:
  Fixed3 Position() const { return position_.value_or(Fixed3::Zero); }
  Fixed3 Rotation() const { return degrees_ ? *degrees_ * Fixed::Deg2Rad : Fixed3::Zero; }
  /// At least SmallNumber on each axis.
  Fixed3 Scale() const;

  void SetPosition(const Fixed3& position);
  void SetRotation(const Fixed3& radians);
  void SetScale(const Fixed3& scale);
  void Set(const Fixed3& position, const Fixed3& radians) { Set(position, radians, Scale()); }
  void Set(const Fixed3& position, const Fixed3& radians, const Fixed3& scale);

  /// The local-to-world matrix. Computed on every call.
  FixedMatrix4x3 Matrix() const { return FixedMatrix4x3::CreateTRS(Position(), Rotation(), Scale()); }
  Fixed3 Right() const { return Matrix().Right(); }
  Fixed3 Up() const { return Matrix().Up(); }
  Fixed3 Forward() const { return Matrix().Forward(); }
  Fixed3 TransformPoint(const Fixed3& point) const { return Matrix().MultiplyPoint(point); }
  Fixed3 TransformVector(const Fixed3& vector) const { return Matrix().MultiplyVector(vector); }

  /// Rotates the entity to face `direction`, which must be normalised.
  void SetForward(const Fixed3& direction, const Fixed3& up = Fixed3::Up);

 private:
  void Load() override;
  void Save(core::TransformComponent* stored) const override;
  void CopyRuntime(const TransformComponent& from) override;

  // Optional, so that missing fields stay missing when saved, and a stored scale of zero differs from a missing one.
  std::optional<Fixed3> position_, degrees_, scale_;
};

}  // namespace game
