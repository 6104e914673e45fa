//     SendSettingsAnalytics: {}
//     SendAnalyticsEvent: {eventName: tutorial_drag_completed}     # a button or an animation calls Execute
#pragma once

#include <string>

#include "client/platform/analytics_events.h"
#include "engine/scene/scene_component.h"

namespace game {

/// On the settings screen. It reports all settings when the screen goes away, whether or not one has changed.
class SendSettingsAnalytics final : public SceneComponent {
 private:
  void OnDestroyed() override;
};

/// Sends an event without properties.
class SendAnalyticsEvent final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  void Execute();

 private:
  std::string eventName_{AnalyticsEvents::TUTORIAL_DRAG_COMPLETED};
};

}  // namespace game
