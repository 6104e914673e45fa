#pragma once

#include "engine/scene/scene_component.h"

namespace game {

/// Whenever the player leaves the game, it plans what the device will remind them of: keys, events and the end of the
/// season. The `NotificationService` cancels all of it when they are back.
///
///     NotificationScheduler: {}
class NotificationScheduler final : public SceneComponent {
 private:
  void OnCreated() override;
  void OnApplicationPause(bool isPaused);

  void RemindOfWaitingKeys();
  void ScheduleReadyKeys();
  void ScheduleFreeKey();
  void ScheduleEvents();
  void ScheduleLeagueEnd();
};

}  // namespace game
