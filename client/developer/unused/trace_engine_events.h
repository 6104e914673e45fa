#pragma once

#include <string_view>

#include "engine/scene/scene_component.h"

namespace game {

/// Logs when the engine calls it, to find out in which order things happen. Its object outlives the scene.
///
///     TraceEngineEvents: {}
class TraceEngineEvents final : public SceneComponent {
 private:
  void OnCreated() override;
  void OnEnabled() override { Trace("enabled"); }
  void OnStart() override { Trace("started"); }
  void OnFrame() override { Trace("frame"); }
  void OnLateFrame() override { Trace("late_frame"); }

  static void Trace(std::string_view event);
  Routine TraceRoutine();
};

}  // namespace game
