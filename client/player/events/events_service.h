#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "client/content/resource_manager_service.h"
#include "client/player/campaigns/campaign_difficulty_data.h"
#include "client/player/data/player_data_service.h"
#include "master_data/campaigns.h"

namespace game {

enum class EventState : int32_t { NotStarted = 0, OnGoing = 1, Finished = 2 };

/// An event, as its card shows it.
struct EventCampaignData {
  Campaign Event;
  EventState State = EventState::NotStarted;
  std::vector<CampaignDifficultyData> Difficulties;
  UtcTime EndsAt;
  UtcTime StartsAt;  // only before the start
};

/// The event that the main menu shows.
struct DisplayedEventData {
  Campaign Event;
  UtcTime ChangesAt;  // the start of an event that hasn't started, or else the end
  EventState State = EventState::NotStarted;
};

/// Which timed events run now, and which come next. The server says what runs; the timetable says only what will start.
/// Both answers are made anew in each call, and change with time and with `EventProgressUpdated` of the player's data.
class EventsService final : public Object, public IInitializationService {
 public:
  static constexpr size_t MAX_FUTURE_EVENTS_COUNT = 6;

  EventsService(ResourceManagerService& resources, PlayerDataService& player);

  bool IsInitialized() const override { return campaigns_->IsFinished() && schedule_->IsFinished(); }

  /// The first event that runs, or else the next one. Empty if the timetable has come to its end.
  std::optional<DisplayedEventData> GetDisplayedEvent() const;
  /// The next ones, the earliest first.
  std::vector<EventCampaignData> GetUpcomingEvents() const;

 private:
  ResourceManagerService::Request<std::shared_ptr<const core::CampaignLibrary>> campaigns_;
  ResourceManagerService::Request<std::shared_ptr<const core::ScheduledEvents>> schedule_;
  Ref<PlayerDataService> player_;
};

}  // namespace game
