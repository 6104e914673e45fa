#include "server/connection_pool.h"

#include <gmock/gmock.h>

#include "tests/server/memory_network.h"
#include "tests/server/test_client.h"

namespace game::server {
namespace {

using namespace std::chrono_literals;

/// Needs a hundredth of a second for each message.
class SlowHandler final : public IConnectionHandler {
 public:
  explicit SlowHandler(UtcTime* now) : now_(now) {}

  void OnMessage(Connection& connection, ClientMessage) override {
    *now_ += 10ms;
    ++Served[connection.PeerAddress()];
  }
  void OnRemoved(Connection&) override {}

  std::map<std::string, int> Served;

 private:
  UtcTime* now_;
};

TEST(ConnectionPoolTest, AnAddressThatKeepsTheThreadBusyLeavesHalfOfTheTimeToOthers) {
  UtcTime now = FromEpochSeconds(1'700'000'000);
  MemoryNetwork network(now, 1);
  SlowHandler handler(&now);
  ConnectionPool pool(
      {}, [&] { return now; }, &handler);
  std::vector<std::unique_ptr<ILink>> links;
  const auto send = [&](const std::string& address, int messages) {
    MemoryNetwork::Ends ends = network.Connect(address);
    pool.Accept(std::move(ends.Server));
    for (int i = 0; i < messages; ++i) ends.Client->Write(MakeClientFrame(0, msgtypes::ForgeOpen, ""));
    links.push_back(std::move(ends.Client));
  };
  for (int i = 0; i < 50; ++i) send("attacker", 10);
  network.Deliver();
  EXPECT_LE(handler.Served["attacker"], 11);
  send("home", 5);
  network.Deliver();
  EXPECT_EQ(handler.Served["home"], 5);

  const int before = handler.Served["attacker"];
  for (const UtcTime end = now + 5s; now < end; now += 10ms) pool.Tick();
  EXPECT_NEAR(handler.Served["attacker"] - before, 250, 15);
}

}  // namespace
}  // namespace game::server
