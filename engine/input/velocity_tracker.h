#pragma once

#include <vector>

#include "engine/math/vectors.h"

namespace game {

/// Measures how fast a finger moved in its last moments, whatever the frame rate.
class VelocityTracker {
 public:
  void Clear() { samples_.clear(); }
  /// Once in each frame, also if the finger rests.
  void Add(double time, Vector2 position);
  /// Per second.
  Vector2 Velocity() const;

 private:
  struct Sample {
    double Time;
    Vector2 Position;
  };

  std::vector<Sample> samples_;
};

}  // namespace game
