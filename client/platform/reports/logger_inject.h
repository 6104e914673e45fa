//     LoggerInject: {}
#pragma once

#include "engine/scene/scene_component.h"

namespace game {

/// Stops the printing of the log for the rest of the run, unless the device's persistent folder has a file "show_logs".
/// Those who subscribe to the log, such as the crash report, still get every line.
class LoggerInject final : public SceneComponent {
 private:
  void OnEnabled() override;
};

}  // namespace game
