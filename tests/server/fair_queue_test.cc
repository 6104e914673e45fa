#include "server/fair_queue.h"

#include <gmock/gmock.h>

namespace game::server {
namespace {

TEST(FairQueueTest, AFloodKeepsOnlyItsOwnSenderWaiting) {
  FairQueue queue(2);
  for (const char client : std::string("aaaaabbc")) queue.Add({{client}, nullptr});
  const auto takeAll = [&] {
    std::string clients;
    while (const std::optional<FairQueue::Job> job = queue.Take()) clients += job->Client;
    return clients;
  };
  EXPECT_EQ(takeAll(), "abcab");  // the rest waits until some of these are finished
  queue.Finish("b");
  EXPECT_EQ(takeAll(), "");
  queue.Add({"b", nullptr});
  queue.Finish("a");
  EXPECT_EQ(takeAll(), "ab");
}

}  // namespace
}  // namespace game::server
