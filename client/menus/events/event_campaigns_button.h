#pragma once

#include "base/utc_time.h"
#include "client/toolkit/buttons/button_validator.h"

namespace game {

class CountdownTimer;
class Image;

/// Why the player can't enter events now.
std::optional<Refusal> WhyNoEvents();

/// The main menu's way to the events. It shows the one that runs, with the time that is left, or else the next one,
/// with the time until its start.
///
///     EventCampaignsButton:
///       eventName: Events
///       reason: Locked/Hint
///       title: Title
///       buttonImage: Picture
///       eventTimer: Countdown
///       nextEventIndicator: Soon
///       noFutureEventIndicator: Nothing
class EventCampaignsButton final : public GatedButton<WhyNoEvents> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnStart() override;
  void OnFrame() override;
  void ShowEvent();

  Ref<DynamicLocalize> title_;
  Ref<Image> buttonImage_;
  Ref<CountdownTimer> eventTimer_;
  Ref<SceneObject> nextEventIndicator_, noFutureEventIndicator_;
  UtcTime changesAt_;
};

}  // namespace game
