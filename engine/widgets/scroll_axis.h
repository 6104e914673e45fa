#pragma once

namespace game {

/// Where a scroll view's content is along one axis, and how it moves there. Lengths are in the viewport's units.
struct ScrollAxis {
  bool operator==(const ScrollAxis&) const = default;

  /// How far it is beyond an end. Negative before the left or bottom end.
  float Overshoot() const;
  /// 0 at the left or bottom end and 1 at the other, not clamped.
  float NormalizedOffset() const;

  /// Sets the offset for a finger that has pulled it to `pulled`. Beyond an end, the content lags more and more.
  void PullTo(float pulled, bool isElastic);
  /// The opposite: where a finger would have had to pull it.
  float PulledOffset() const;
  /// Lets time pass without a finger: it glides and slows down, and springs back from beyond an end.
  void Advance(float seconds, float* velocity, bool isElastic);

  /// From the content's left or bottom edge to the viewport's. At rest it is between 0 and `Range`.
  float Offset = 0;
  /// How much longer the content is than the viewport. 0 if it fits.
  float Range = 0;
  float ViewLength = 0;
};

}  // namespace game
