/*
 * Raises signals whose handlers append to one shared string, which then shows who was called and
 * in what order. The tests change subscriptions, destroy subscribers or the signal itself, and
 * throw, partly in the middle of a raise. The last one does the same for a relay between an event
 * and its subscribers.
 */
#include "engine/core/signal.h"

#include <gmock/gmock.h>

#include <stdexcept>

#include "engine/core/relay.h"
#include "tests/engine/test_app.h"

namespace game {
namespace {

struct Ear final : Object {
  Ear(std::string* heard, char name) : Heard(heard), Name(name) {}
  void Hear(int) { *Heard += Name; }
  void HearLoudly(int) { *Heard += '!'; }

  std::string* Heard;
  char Name;
};

struct Signals : testing::Test {
  std::string Raise() {
    heard.clear();
    signal->Raise(0);
    return heard;
  }

  std::string heard;
  // Held by pointer so that a handler can destroy the signal during its own raise.
  std::unique_ptr<Signal<int>> signal = std::make_unique<Signal<int>>();
  Owned<Ear> a = MakeOwned<Ear>(&heard, 'a');
  Owned<Ear> b = MakeOwned<Ear>(&heard, 'b');
};

TEST_F(Signals, RemoveTheLastEqualHandler) {
  signal->Subscribe<&Ear::Hear>(a.get());
  signal->Subscribe<&Ear::Hear>(b.get());
  signal->Subscribe<&Ear::Hear>(a.get());
  signal->Subscribe<&Ear::HearLoudly>(a.get());
  EXPECT_EQ(Raise(), "aba!");
  // Of the two equal handlers the later one goes, so "aba!" becomes "ab!" and not "ba!".
  // Unsubscribing b from HearLoudly, which it never subscribed to, changes nothing.
  signal->Unsubscribe<&Ear::Hear>(a.get());
  signal->Unsubscribe<&Ear::HearLoudly>(b.get());
  EXPECT_EQ(Raise(), "ab!");
  signal->UnsubscribeAll(a.get());
  EXPECT_EQ(Raise(), "b");
  b.reset();
  EXPECT_FALSE(signal->HasSubscribers());
}

TEST_F(Signals, RaiseOverASnapshotButSkipTheDead) {
  Owned<Ear> c = MakeOwned<Ear>(&heard, 'c');
  // The changes made here count from the next raise: b is still heard and the new handler of a is
  // not. The death of c counts at once, as calling it would touch a freed object.
  signal->Subscribe(a.get(), [&](int) {
    signal->UnsubscribeAll(a.get());
    signal->Unsubscribe<&Ear::Hear>(b.get());
    signal->Subscribe<&Ear::Hear>(a.get());
    c.reset();
  });
  signal->Subscribe<&Ear::Hear>(b.get());
  signal->Subscribe<&Ear::Hear>(c.get());
  EXPECT_EQ(Raise(), "b");
  EXPECT_EQ(Raise(), "a");
}

TEST_F(Signals, MayBeDestroyedByTheirOwnHandler) {
  signal->Subscribe(a.get(), [this](int) { signal.reset(); });
  signal->Subscribe<&Ear::Hear>(b.get());
  EXPECT_EQ(Raise(), "b");
}

TEST_F(Signals, HandErrorsToTheSenderUnlessGuarded) {
  TestApp app;
  signal->Subscribe(a.get(), [](int) { throw std::runtime_error("Broken"); });
  signal->Subscribe<&Ear::Hear>(b.get());
  // Without a guard the error leaves Raise before b gets its turn, so nothing is heard.
  EXPECT_THROW(Raise(), std::runtime_error);
  EXPECT_EQ(heard, "");
  signal->RaiseGuarded("Changed", 0);
  EXPECT_EQ(heard, "b");
  EXPECT_THAT(app.TakeErrors(), testing::ElementsAre("Broken (in Changed of Ear)"));
}

TEST_F(Signals, DontCollectDeadSubscribers) {
  for (int i = 0; i < 1000; ++i) {
    Ear passing(&heard, 'p');
    // Each handler holds a reference to a and outlives its subscriber. Unless dead entries are
    // dropped along the way, the count would climb to about 1000.
    signal->Subscribe(&passing, [held = Ref<Ear>(a.get())](int) {});
  }
  EXPECT_LE(a->RefCount(), 2);
}

TEST_F(Signals, RelayAnEventToObjectsThatMayDie) {
  Event<int> event;
  {
    Relay<int> relay(event);
    relay.Subscribe<&Ear::Hear>(a.get());
    relay.Subscribe<&Ear::Hear>(b.get());
    a.reset();
    event.Raise(0);
  }
  // The relay is gone by now, so this raise must reach nobody, or b would be heard twice.
  event.Raise(0);
  EXPECT_EQ(heard, "b");
}

}  // namespace
}  // namespace game
