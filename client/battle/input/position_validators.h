#pragma once

#include <string>

#include "engine/math/vectors.h"
#include "engine/scene/scene_component.h"
#include "simulation/math/fixed_vectors.h"

namespace game {

// A guided battle can insist that the player aims or deploys at one marked place. These validators accept a point near
// their target, and always move it exactly onto the target.

class ICardDecorator;
class WorldInputModule;

class IAimValidator {
 public:
  /// `origin` is where the aimed group stands. It may replace the point.
  virtual bool ValidateAim(Vector3 origin, Fixed3* aimPoint) = 0;

 protected:
  ~IAimValidator() = default;
};

class IDeployValidator {
 public:
  /// It may replace the point.
  virtual bool ValidateDeploy(Fixed3* worldDeployPoint) = 0;

 protected:
  ~IDeployValidator() = default;
};

/// Checks the release of every aim while it is enabled. The target is a `WorldMarker`, or any object in the world.
///
///     PositionAimValidator: {worldInputModule: WorldInput, targetPosition: Marker, distanceThreshold: 1}
///     PositionAimValidator: {worldInputModule: WorldInput, targetPosition: Marker, type: Angle, angleThreshold: 10}
class PositionAimValidator final : public SceneComponent, public IAimValidator {
 public:
  enum class Type { Distance, Angle };
  friend constexpr const char* EnumNames(Type) { return "Distance Angle"; }

  void Describe(Fields& fields) override;
  bool ValidateAim(Vector3 origin, Fixed3* aimPoint) override;

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void Register();

  Ref<WorldInputModule> worldInputModule_;
  Ref<SceneObject> targetPosition_;
  Type type_ = Type::Distance;
  float distanceThreshold_ = 1;
  float angleThreshold_ = 10;
};

/// Checks the release of one card while it is enabled. It stands on or below the `HudArmyDisplayer`.
///
///     PositionDeployValidator: {entity: warden, targetPosition: Marker, distanceThreshold: 1}
class PositionDeployValidator final : public SceneComponent, public IDeployValidator {
 public:
  void Describe(Fields& fields) override;
  bool ValidateDeploy(Fixed3* worldDeployPoint) override;

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  /// Empty if the army has no such card.
  Ref<ICardDecorator> GetStack() const;

  std::string entity_;
  Ref<SceneObject> targetPosition_;
  float distanceThreshold_ = 1;
};

}  // namespace game
