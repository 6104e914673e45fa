#pragma once

#include "engine/math/color.h"

namespace game {

/// A visual effect whose colour can be read and set as a whole.
class IColorizable {
 public:
  virtual Color CurrentColor() const = 0;
  virtual void SetCurrentColor(Color color) = 0;

 protected:
  ~IColorizable() = default;
};

}  // namespace game
