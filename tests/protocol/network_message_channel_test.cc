#include "protocol/network_message_channel.h"

#include <gmock/gmock.h>

#include "schemas/protocol/connection.pb.h"

namespace game {
namespace {

using testing::ElementsAre;

/// Records the ids of the pings that it receives.
class Listener {
 public:
  explicit Listener(NetworkMessageChannel* channel) : channel_(channel) {}

  void OnMessage(const NetworkMessage& message) { numbers.push_back(message.As<dtos::listener::Ping>().id()); }
  void OnFirstMessage(const NetworkMessage& message) {
    OnMessage(message);
    channel_->Unsubscribe<&Listener::OnFirstMessage>(message.msgType, this);
  }
  void OnBadMessage(const NetworkMessage&) { throw std::runtime_error("bad"); }

  std::vector<int32_t> numbers;

 private:
  NetworkMessageChannel* channel_;
};

void Publish(NetworkMessageChannel* channel, std::initializer_list<int32_t> numbers,
             msgtypes::MsgType type = msgtypes::Units) {
  for (const int32_t number : numbers) {
    dtos::listener::Ping ping;
    ping.set_id(number);
    channel->Publish(NetworkMessage(type, ping));
  }
}

TEST(NetworkMessageChannel, KeepsMessagesForTheNextWhoWaitsForThem) {
  NetworkMessageChannel channel(true);
  Listener first(&channel);
  Listener second(&channel);
  Publish(&channel, {1, 2});
  channel.Subscribe<&Listener::OnMessage>(msgtypes::Armies, &second);
  EXPECT_THAT(second.numbers, ElementsAre());
  channel.Subscribe<&Listener::OnMessage>(msgtypes::Units, &first);
  channel.Subscribe<&Listener::OnMessage>(msgtypes::Units, &second);
  Publish(&channel, {3});
  EXPECT_THAT(first.numbers, ElementsAre(1, 2, 3));
  EXPECT_THAT(second.numbers, ElementsAre(3));

  channel.Unsubscribe<&Listener::OnMessage>(msgtypes::Units, &first);
  channel.Unsubscribe<&Listener::OnMessage>(msgtypes::Units, &second);
  Publish(&channel, {4});
  channel.Subscribe<&Listener::OnMessage>(msgtypes::Units, &first, true);
  channel.Subscribe<&Listener::OnMessage>(msgtypes::Units, &second);
  EXPECT_THAT(first.numbers, ElementsAre(1, 2, 3));
  EXPECT_THAT(second.numbers, ElementsAre(3));
}

TEST(NetworkMessageChannel, KeepsNothingInVain) {
  NetworkMessageChannel channel(true);
  Listener listener(&channel);
  Publish(&channel, {1});
  channel.ClearQueue();
  Publish(&channel, {2}, msgtypes::AllianceKeys);
  NetworkMessageChannel withoutQueue(false);
  Publish(&withoutQueue, {3});
  channel.Subscribe<&Listener::OnMessage>(msgtypes::Units, &listener);
  channel.Subscribe<&Listener::OnMessage>(msgtypes::AllianceKeys, &listener);
  withoutQueue.Subscribe<&Listener::OnMessage>(msgtypes::Units, &listener);
  EXPECT_THAT(listener.numbers, ElementsAre());
}

TEST(NetworkMessageChannel, CallsThoseWhoWaitedWhenTheMessageCame) {
  NetworkMessageChannel channel(true);
  Listener once(&channel);
  Listener twice(&channel);
  channel.Subscribe<&Listener::OnFirstMessage>(msgtypes::Units, &once);
  channel.Subscribe<&Listener::OnMessage>(msgtypes::Units, &twice);
  channel.Subscribe<&Listener::OnMessage>(msgtypes::Units, &twice);
  Publish(&channel, {1, 2});
  EXPECT_THAT(once.numbers, ElementsAre(1));
  EXPECT_THAT(twice.numbers, ElementsAre(1, 1, 2, 2));
  channel.Unsubscribe<&Listener::OnMessage>(msgtypes::Units, &twice);
  Publish(&channel, {3});
  EXPECT_THAT(twice.numbers, ElementsAre(1, 1, 2, 2, 3));
}

TEST(NetworkMessageChannel, KeepsWhatAnErrorLeftBehind) {
  NetworkMessageChannel channel(true);
  Listener listener(&channel);
  Publish(&channel, {1, 2});
  EXPECT_THROW(channel.Subscribe<&Listener::OnBadMessage>(msgtypes::Units, &listener), std::runtime_error);
  channel.Subscribe<&Listener::OnMessage>(msgtypes::Units, &listener);
  EXPECT_THAT(listener.numbers, ElementsAre(2));
}

}  // namespace
}  // namespace game
