#pragma once

namespace game {

/// A component that a step of a guided sequence runs.
class ISequenceAction {
 public:
  virtual void Execute() = 0;

 protected:
  ~ISequenceAction() = default;
};

}  // namespace game
