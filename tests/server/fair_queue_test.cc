#include "server/fair_queue.h"

#include <gmock/gmock.h>

namespace game::server {
namespace {

TEST(FairQueueTest, AFloodKeepsOnlyItsOwnSenderWaiting) {
  FairQueue queue(1);
  std::string order;
  const auto add = [&](char client) { queue.Add({client}, [&order, client] { order += client; }); };
  for (const char client : std::string("aaaabbc")) add(client);
  while (queue.RunNext()) continue;
  EXPECT_EQ(order, "abcabaa");

  // While a client's work runs, the next thread leaves its other work alone.
  queue.Add("a", [&] {
    EXPECT_TRUE(queue.RunNext());
    EXPECT_FALSE(queue.RunNext());
  });
  add('a');
  add('b');
  EXPECT_TRUE(queue.RunNext());
  EXPECT_EQ(order, "abcabaab");
  EXPECT_TRUE(queue.RunNext());
  EXPECT_EQ(order, "abcabaaba");
}

}  // namespace
}  // namespace game::server
