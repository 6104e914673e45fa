#include "client/player/events/events_service.h"

#include <fmt/chrono.h>

#include "tests/client/player/offline_player.h"

namespace game {
namespace {

using std::chrono::hours;
using std::chrono::minutes;
using testing::ElementsAre;

/// The service with a schedule of its own. Times are hours from the start of the test.
class EventsServiceTest : public OfflinePlayerTest {
 protected:
  void Schedule(const std::vector<std::pair<int32_t, double>>& events, const std::string& broken = "") {
    GameData data = server::SmallGame();
    data.scheduledEvents.Clear();
    for (const auto& [eventId, start] : events) {
      const auto time = std::chrono::floor<std::chrono::seconds>(Time().UtcNow()) +
                        std::chrono::seconds(static_cast<int64_t>(start * 3600));
      core::ScheduledEvent* event = data.scheduledEvents.add_events();
      event->set_id(fmt::format("run_{}", data.scheduledEvents.events_size()));
      event->set_event_id(eventId);
      event->set_duration_hours(48);
      event->set_start_datetime(fmt::format("{:%Y-%m-%d %H:%M:%S}.5Z", time));
    }
    if (!broken.empty()) data.scheduledEvents.add_events()->set_start_datetime(broken);
    for (const Document& document : data.AllDocuments()) {
      if (document.Content->ByteSizeLong() > 0)
        app_.Host.Files[document.FileName()] = document.Content->SerializeAsString();
    }
    ASSERT_TRUE(app_.LoadContent());
    ASSERT_TRUE(Events().IsInitialized());
  }
  static EventsService& Events() { return Services::Get<EventsService>(); }

  std::vector<int32_t> GetPositions() {
    std::vector<int32_t> positions;
    for (const EventCampaignData& event : Events().GetUpcomingEvents()) {
      positions.push_back(event.Difficulties.at(0).SelectionData.ProgressIndex);
    }
    return positions;
  }
};

TEST_F(EventsServiceTest, ListsTheNextSixEvents) {
  Schedule({{1, 9}, {1, 8}, {1, -1}, {2, 5}, {99, 1}, {1, 6}, {1, 7}, {1, 4}, {2, 3}}, "2030/05/01 12:00:00");
  EXPECT_THAT(GetPositions(), ElementsAre(8, 7, 3, 5, 6, 1));
  const EventCampaignData next = Events().GetUpcomingEvents()[0];
  EXPECT_EQ(next.Event.Id(), 2);
  EXPECT_EQ(next.EndsAt - next.StartsAt, hours(48));
  EXPECT_EQ(next.Difficulties[0].State, dtos::inventory::LOCKED);
  app_.Frames(1, 3 * 3600.0);
  EXPECT_EQ(GetPositions().front(), 7);
  EXPECT_THAT(app_.TakeErrors(),
              testing::Contains("[EventsService] Unable to part 'StartDateTime': 2030/05/01 12:00:00"));
}

TEST_F(EventsServiceTest, ShowsWhatRunsAndThenWhatComes) {
  Schedule({{2, 1}});
  const auto describe = [] {
    const auto shown = Events().GetDisplayedEvent();
    if (!shown) return std::string("nothing");
    const auto wait = std::chrono::round<minutes>(shown->ChangesAt - Time().UtcNow());
    return fmt::format("{} {} {}", shown->Event.Id(), static_cast<int>(shown->State), wait.count());
  };
  EXPECT_EQ(describe(), "2 0 60");
  Push<dtos::inventory::EventProgress>(msgtypes::EventProgress,
                                       "ongoingEvents: [{timeout: 60}, {timeout: 1800, unlockedCampaigns: {id: 1}}, "
                                       "{timeout: 60, unlockedCampaigns: {id: 2}}]");
  EXPECT_EQ(describe(), "1 1 30");
  app_.Frames(1, 1800);  // the server's next message is late
  EXPECT_EQ(describe(), "2 0 30");
  app_.Frames(1, 1800);
  EXPECT_EQ(describe(), "nothing");
}

}  // namespace
}  // namespace game
