#pragma once

#include <deque>

#include "engine/canvas/graphic.h"
#include "engine/text/label.h"

namespace game {

/// Draws how long the last frames took, with lines at 16.7 and 33.3 milliseconds, and writes down the rate of the last
/// second, its slowest frame and the memory in use.
///
///     StatsOverlay: {text: Text}
class StatsOverlay final : public Graphic {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnFrame() override;
  void PopulateMesh(CanvasMesh& mesh) override;

  Ref<Label> text_;
  std::deque<float> durations_;  // in seconds
  double nextText_ = 0;
};

}  // namespace game
