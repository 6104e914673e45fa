#pragma once

#include <optional>
#include <span>
#include <string>

#include "engine/math/vectors.h"
#include "simulation/math/fixed_vectors.h"

namespace game {

// What a real group of siege engines and the preview of an engine have in common.

/// An interpolator whose item the player can aim.
class IAimableInterpolator {
 public:
  virtual Vector3 Center() const = 0;
  // The range of the aim point's distance from the centre.
  virtual float MinDistance() const = 0;
  virtual float MaxDistance() const = 0;
  /// The largest float if it can't be aimed.
  virtual float GetDistance(Vector3 worldPosition) const = 0;
  /// Whether the local player has started an aim and not yet ended it.
  virtual bool Aiming() const = 0;

 protected:
  ~IAimableInterpolator() = default;
};

// Components on a graphic that are fed in every displayed frame.

class IAimGroupVisualizer {
 public:
  struct Visuals {
    bool Selected = false;
    bool Local = false;
    std::optional<Fixed3> AimTarget;
    /// Valid only during the call.
    std::span<const std::string> GroupMembers;
    Fixed MinDistance;
    Fixed MaxDistance;
  };
  virtual void UpdateVisuals(const Visuals& visuals) = 0;

 protected:
  ~IAimGroupVisualizer() = default;
};

class IZozizEngineVisualizer {
 public:
  struct Visuals {
    /// In degrees, from the direction towards the centre of the battlefield.
    float Angle = 0;
    /// From 0 at the shortest range to 1 at the longest.
    float Power = 1;
    /// True in the one frame in which a volley went off.
    bool Fired = false;
    float ReloadProgress = 1;
  };
  virtual void UpdateVisuals(const Visuals& visuals) = 0;

 protected:
  ~IZozizEngineVisualizer() = default;
};

/// The flight of one engine's next shot.
struct Trajectory {
  std::optional<Fixed3> AimTarget;
  Fixed3 Position;
  Fixed3 Velocity;
  Fixed Gravity;
  /// Until it hits something. Negative while that isn't known.
  Fixed FlightTime = -1;
  /// The number of engines in the group.
  int BatterySize = 0;
  /// Whether it hits a unit or a gate.
  bool IsDamaging = false;
};

class ITrajectoryVisualizer {
 public:
  virtual void UpdateVisuals(const Trajectory& trajectory, bool isSelected) = 0;

  /// Whether it draws at all.
  bool Active = false;

 protected:
  ~ITrajectoryVisualizer() = default;
};

}  // namespace game
