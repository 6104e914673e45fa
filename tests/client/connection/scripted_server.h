#pragma once

#include <fmt/format.h>

#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "client/connection/link_opener.h"
#include "engine/device/http_client.h"
#include "protocol/frames.h"
#include "protocol/message_kinds.h"
#include "protocol/network_message.h"
#include "schemas/protocol/connection.pb.h"
#include "tests/server/memory_network.h"

namespace game {

/// A routing host and a server that do only what the test tells them.
class ScriptedServer final : public IHttpClient, public ILinkOpener, private ILinkListener {
 public:
  std::shared_ptr<LinkAttempt> Open(const std::string& host, uint16_t port) override {
    Attempts.push_back(fmt::format("{}:{}", host, port));
    const auto attempt = std::make_shared<LinkAttempt>();
    attempt->Outcome = Outcome;
    if (Outcome != LinkAttempt::Result::Opened) return attempt;
    server::MemoryNetwork::Ends ends = network_.Connect("client");
    attempt->Link = std::move(ends.Client);
    link_ = std::move(ends.Server);
    link_->Listen(this);
    reader_.Clear();
    Wire = ends.Between;
    return attempt;
  }

  void Update() override {
    network_.Deliver();
    for (const std::weak_ptr<HttpRequest>& weak : std::exchange(requests_, {})) {
      const std::shared_ptr<HttpRequest> request = weak.lock();
      if (!request) continue;
      request->ReceiveHeader(Routing ? 200 : 404, -1);
      request->ReceiveData(Routing.value_or(""));
      request->Complete();
    }
  }

  void SendBytes(std::string_view bytes) { link_->Write(bytes); }
  void Send(msgtypes::MsgType kind, const google::protobuf::Message& body) {
    SendBytes(MakeFrame(MakePayload(kind, body.SerializeAsString())));
  }
  void Acknowledge(int32_t id) {
    dtos::listener::Ack ack;
    ack.set_id(id);
    Send(msgtypes::Ack, ack);
  }

  /// What has arrived since the last call, such as "ChangeName 3". Pings go into `Pings` instead.
  std::vector<std::string> Take() {
    network_.Deliver();
    return std::exchange(received_, {});
  }

  std::optional<std::string> Routing = R"({"rules": [{"id": "live", "url": "game"}]})";
  LinkAttempt::Result Outcome = LinkAttempt::Result::Opened;
  std::vector<std::string> Urls;
  std::vector<std::string> Attempts;
  std::vector<int32_t> Pings;
  std::shared_ptr<server::Wire> Wire;

 private:
  void Send(std::weak_ptr<HttpRequest> request) override {
    Urls.push_back(request.lock()->Url());
    requests_.push_back(std::move(request));
  }

  void OnBytes(std::string_view bytes) override {
    reader_.Append(bytes);
    while (std::optional<std::string> payload = reader_.Next()) {
      const ClientMessage message = *ClientMessage::Deserialize(*payload);
      if (dtos::listener::Ping ping; message.Type == msgtypes::Ping && ping.ParseFromString(message.Body)) {
        Pings.push_back(ping.id());
      } else {
        received_.push_back(fmt::format("{} {}", ToText(message.Type), message.Id));
      }
    }
  }
  void OnClosed() override {}

  UtcTime now_;
  server::MemoryNetwork network_{now_, 1};
  std::unique_ptr<ILink> link_;
  FrameReader reader_;
  std::vector<std::string> received_;
  std::vector<std::weak_ptr<HttpRequest>> requests_;
};

}  // namespace game
