// Parts of the HUD that report through the battle's `GameplayAnalyticsFlowBehaviour`.
#pragma once

#include <string>

#include "client/flow/screen_parts.h"
#include "client/platform/analytics_events.h"
#include "client/toolkit/sequence_action.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Reports each click of the first button on or below the holder.
///
///     HUDTipAnalytics: {buttonHolder: Tip}
class HUDTipAnalytics final : public SceneComponent, public IDataInteractor {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnStart() override { Start(FindButton()); }
  Routine FindButton();
  void OnTipButtonClicked() { Start(SendWhenReady()); }
  Routine SendWhenReady();

  Ref<SceneObject> buttonHolder_;
};

/// Reports an event, as an action of a `SequenceSystem` or whenever its operation `Execute` is called.
///
///     SendAnalyticsEventAction: {eventName: tutorial_drag_completed}
class SendAnalyticsEventAction final : public SceneComponent, public ISequenceAction, public IDataInteractor {
 public:
  void Describe(Fields& fields) override;
  void Execute() override;

 private:
  std::string eventName_{AnalyticsEvents::TUTORIAL_DRAG_COMPLETED};
};

}  // namespace game
