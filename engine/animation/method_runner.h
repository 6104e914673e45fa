#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <vector>

#include "engine/scene/scene_component.h"

namespace game {

/// Calls functions once in each frame, for code that is no component. It exists only while it has some, and ends with
/// the scene.
class MethodRunner final : public SceneComponent {
 public:
  /// A pointer, because functions can't be compared, and `Stop` must find it again.
  using Callback = std::shared_ptr<const std::function<void()>>;

  /// Makes the runner if there is none.
  static MethodRunner& Instance();
  static bool IsActive();

  /// One that is added by another callback runs in the same frame.
  static void Run(Callback callback);
  static void Stop(const Callback& callback);

 private:
  void OnFrame() override;

  std::vector<Callback> callbacks_;
  size_t next_ = 0;  // during a frame
};

}  // namespace game
