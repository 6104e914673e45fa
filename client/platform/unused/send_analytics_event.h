//     SendAnalyticsEvent: {eventName: tutorial_drag_completed}     # a button or an animation calls Execute
#pragma once

#include <string>

#include "client/platform/analytics_events.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Sends an event without properties.
class SendAnalyticsEvent final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  void Execute();

 private:
  std::string eventName_{AnalyticsEvents::TUTORIAL_DRAG_COMPLETED};
};

}  // namespace game
