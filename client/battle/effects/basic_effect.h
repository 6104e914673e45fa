#pragma once

namespace game {

/// Something that an `FXController` above it starts and stops with its particles.
class IBasicEffect {
 public:
  virtual void Play() = 0;
  virtual void Stop() = 0;
  virtual bool IsPlaying() const = 0;

 protected:
  ~IBasicEffect() = default;
};

/// Something that needs time to finish before its object is destroyed.
class IDelayedDeath {
 public:
  /// In seconds.
  virtual float GetDelay() const = 0;

 protected:
  ~IDelayedDeath() = default;
};

}  // namespace game
