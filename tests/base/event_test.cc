#include "base/event.h"

#include <gmock/gmock.h>

namespace game {
namespace {

using testing::ElementsAre;

struct Listener {
  void Hear(int value) { heard.push_back(value); }
  void HearTwice(int value) { heard.push_back(value * 2); }
  std::vector<int> heard;
};

/// Adds and removes handlers while the event is being raised.
struct Meddler {
  void Meddle(int value) {
    event->Remove<&Listener::Hear>(leaving);
    event->Add<&Listener::Hear>(joining);
    if (value == 1) event->Raise(10);
  }
  Event<int>* event;
  Listener* leaving;
  Listener* joining;
};

TEST(Event, CallsTheHandlersThatItHadAtTheStartOfTheRaise) {
  Event<int> event;
  Listener leaving, joining;
  Meddler meddler{&event, &leaving, &joining};
  event.Add<&Meddler::Meddle>(&meddler);
  event.Add<&Listener::Hear>(&leaving);
  event.Raise(1);
  EXPECT_THAT(leaving.heard, ElementsAre(1)) << "removed during the raise, and not there in the one inside it";
  EXPECT_THAT(joining.heard, ElementsAre(10));
  event.Raise(2);
  EXPECT_THAT(leaving.heard, ElementsAre(1));
  EXPECT_THAT(joining.heard, ElementsAre(10, 2, 2));
}

TEST(Event, RemovesTheLastOfEqualHandlers) {
  Event<int> event;
  Listener a;
  event.Add<&Listener::Hear>(&a);
  event.Add<&Listener::HearTwice>(&a);
  event.Add<&Listener::Hear>(&a);
  event.Remove<&Listener::Hear>(&a);
  event.Raise(1);
  EXPECT_THAT(a.heard, ElementsAre(1, 2));
}

struct Ender {
  void End(int) { event.reset(); }
  void Throw(int) { throw std::runtime_error("enough"); }
  std::unique_ptr<Event<int>> event = std::make_unique<Event<int>>();
};

TEST(Event, MayEndDuringItsRaise) {
  Ender ender;
  Listener last;
  ender.event->Add<&Ender::End>(&ender);
  ender.event->Add<&Listener::Hear>(&last);
  ender.event->Raise(1);
  EXPECT_THAT(last.heard, ElementsAre(1));
}

TEST(Event, GoesOnAfterAHandlerThrew) {
  Ender ender;
  Listener last;
  ender.event->Add<&Ender::Throw>(&ender);
  ender.event->Add<&Listener::Hear>(&last);
  EXPECT_THROW(ender.event->Raise(1), std::runtime_error);
  ender.event->Remove<&Ender::Throw>(&ender);
  ender.event->Raise(2);
  EXPECT_THAT(last.heard, ElementsAre(2));
}

}  // namespace
}  // namespace game
