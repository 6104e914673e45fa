#pragma once

namespace game {

enum class OpenState { Idle, Opening, Opened, Closing, Closed };

/// A component on or below a `MenuTransitionController` that follows its transition. It has to be active when the panel
/// first opens.
class IUITransitionListener {
 public:
  /// In each frame of a transition, and once at its end. The progress is 0 when closed and 1 when open.
  virtual void OnPlayingUITransition([[maybe_unused]] float progress, [[maybe_unused]] OpenState state) {}
  /// Only for `Opening` and `Closing`.
  virtual void OnTransitionStateChanged([[maybe_unused]] OpenState state) {}

 protected:
  ~IUITransitionListener() = default;
};

/// A part of a screen that first has to load or draw something. Its `MenuTransitionController` shows nothing before
/// that.
class IPreparedPart {
 public:
  virtual bool IsPrepared() const = 0;

 protected:
  ~IPreparedPart() = default;
};

}  // namespace game
