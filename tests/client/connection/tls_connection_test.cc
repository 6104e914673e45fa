#include "client/connection/tls_connection.h"

#include <gmock/gmock.h>

#include <asio/io_context.hpp>
#include <chrono>
#include <string>
#include <vector>

#include "client/app/client_setup.h"
#include "client/connection/network_manager_service.h"
#include "client/connection/set_up.h"
#include "client/connection/tls_link_opener.h"
#include "server/network/network_server.h"
#include "tests/engine/test_app.h"
#include "tests/project_folders.h"
#include "transport/certificates.h"
#include "transport/tls_link.h"

namespace game {
namespace {

using testing::ElementsAre;

/// The limit only keeps a failing test from hanging.
bool RepeatUntil(const std::function<void()>& step, const std::function<bool()>& isDone) {
  const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
  while (!isDone() && std::chrono::steady_clock::now() < end) step();
  return isDone();
}

/// A stream and a TLS server on the loopback address, which take turns on the test's thread.
class TlsConnectionThreadsTest : public testing::Test, private ILinkListener {
 protected:
  TlsConnectionThreadsTest() {
    closed_.open(asio::ip::tcp::v4());
    closed_.bind({asio::ip::address_v4::loopback(), 0});
  }

  void Listen(const std::string& bundle) {
    SetUpTls(tls_.native_handle(), bundle, GetCertificate(Settings.ClientCertificate));
    acceptor_.async_accept([this](asio::error_code, asio::ip::tcp::socket socket) {
      socket.set_option(asio::ip::tcp::no_delay(true));
      Accepted = std::make_unique<TlsSocket>(std::move(socket), tls_);
      if (IsSilent) return;
      Accepted->async_handshake(TlsSocket::server, [this](asio::error_code error) {
        if (error) return;
        ServerLink = MakeTlsLink(std::move(Accepted));
        ServerLink->Listen(this);
      });
    });
  }
  uint16_t OpenPort() const { return acceptor_.local_endpoint().port(); }
  uint16_t ClosedPort() const { return closed_.local_endpoint().port(); }

  void Connect(uint16_t port, uint16_t backupPort, const std::string& host = "localhost") {
    Stream.reset();
    links_ = MakeTlsLinkOpener(Settings);
    Stream.emplace(*links_, host, port, backupPort);
    Stream->OnConnectionOpened = [this] { Events.push_back("opened"); };
    Stream->OnConnectionOpenFailed = [this](NetworkError error) { Events.emplace_back(error.Tag); };
    Stream->OnMsgReceived = [this](std::string_view payload, UtcTime) { Events.emplace_back(payload); };
    Stream->OnConnectionDisconnected = [this](std::string reason) {
      Events.push_back(reason.substr(reason.find("] ") + 2));
    };
    Stream->Connect();
  }

  void Step() {
    context_.restart();
    context_.run_for(std::chrono::milliseconds(1));
    links_->Update();
    Stream->Update();
  }
  bool RunUntil(const std::function<bool()>& isDone) {
    return RepeatUntil([this] { Step(); }, isDone);
  }
  std::vector<std::string> AwaitEvents(size_t count) {
    RunUntil([&] { return Events.size() >= count; });
    return std::exchange(Events, {});
  }

 private:
  void OnBytes(std::string_view bytes) override { ServerGot += bytes; }
  void OnClosed() override { ServerGot += "<end>"; }

  asio::ssl::context tls_{asio::ssl::context::tls_server};
  asio::io_context context_;
  asio::ip::tcp::acceptor acceptor_{context_, {asio::ip::address_v4::loopback(), 0}};
  asio::ip::tcp::socket closed_{context_};  // holds a port on which nothing listens
  std::shared_ptr<ILinkOpener> links_;

 protected:
  TestApp Client;
  const std::string ServerBundle = MakeBundle("server");
  ClientSettings Settings{"", "", GetCertificate(ServerBundle), MakeBundle("client")};
  bool IsSilent = false;
  std::unique_ptr<TlsSocket> Accepted;
  std::unique_ptr<ILink> ServerLink;
  std::string ServerGot;
  std::optional<TLSConnection> Stream;
  std::vector<std::string> Events;
};

TEST_F(TlsConnectionThreadsTest, CarriesFramesHoweverTheyAreSplitOverTheBackupPort) {
  Listen(ServerBundle);
  Connect(ClosedPort(), OpenPort());
  ASSERT_THAT(AwaitEvents(1), ElementsAre("opened"));
  ASSERT_TRUE(Stream->Write("hello!"));
  ASSERT_TRUE(RunUntil([&] { return ServerGot.size() >= 10; }));
  EXPECT_EQ(ServerGot, std::string("\0\0\0\6hello!", 10));

  const std::string payload(300, 'p');
  size_t start = 0;
  for (const size_t size : {1u, 3u, 100u, 200u}) {
    ServerLink->Write(MakeFrame(payload).substr(std::exchange(start, start + size), size));
    for (int i = 0; i < 3; ++i) Step();
  }
  const std::string large(1 << 20, 'l');
  ServerLink->Write(MakeFrame("one") + MakeFrame("two") + MakeFrame(large));
  ServerLink.reset();
  EXPECT_TRUE(AwaitEvents(5) == std::vector<std::string>({payload, "one", "two", large,
                                                          "ReadCallBack failed: Server disconnected while reading"}));
  EXPECT_FALSE(Stream->CanWrite());
}

TEST_F(TlsConnectionThreadsTest, DeliversWhatWasWrittenBeforeClosing) {
  Listen(ServerBundle);
  Connect(OpenPort(), ClosedPort());
  AwaitEvents(1);
  Stream->Write("first");
  Stream->Write("last");
  Stream->Disconnect();
  ASSERT_TRUE(RunUntil([&] { return ServerGot.ends_with("<end>"); }));
  EXPECT_EQ(ServerGot, MakeFrame("first") + MakeFrame("last") + "<end>");
  EXPECT_THAT(Events, testing::IsEmpty());
}

TEST_F(TlsConnectionThreadsTest, RefusesAServerWithAnotherKey) {
  Listen(MakeBundle("server"));
  Connect(OpenPort(), OpenPort());
  EXPECT_THAT(AwaitEvents(2), ElementsAre(testing::StartsWith("AuthenticateAsClientCallback error"), "cat_connection"));
  EXPECT_THAT(Client.TakeErrors(), ElementsAre(testing::EndsWith("Certificate validation fails")));
  EXPECT_FALSE(ServerLink);
}

TEST_F(TlsConnectionThreadsTest, TellsARefusalFromOtherFailures) {
  Connect(ClosedPort(), ClosedPort());
  EXPECT_THAT(AwaitEvents(1), ElementsAre("cat_maint"));
  Connect(OpenPort(), OpenPort(), "no..host");
  EXPECT_THAT(AwaitEvents(1), ElementsAre("cat_connection"));
  Settings.ClientCertificate = "broken";
  Connect(OpenPort(), OpenPort());
  EXPECT_THAT(AwaitEvents(1), ElementsAre("cat_connection"));
}

TEST_F(TlsConnectionThreadsTest, ClosesQuietlyWhileItIsOpening) {
  IsSilent = true;
  Listen(ServerBundle);
  Connect(ClosedPort(), OpenPort());
  Stream->Disconnect();
  for (int i = 0; i < 20; ++i) Step();
  EXPECT_FALSE(Accepted);

  Connect(OpenPort(), OpenPort());
  ASSERT_TRUE(RunUntil([&] { return Accepted && Accepted->next_layer().available() > 0; }));
  Stream->Disconnect();
  asio::error_code error;
  Accepted->next_layer().non_blocking(true);
  EXPECT_TRUE(RunUntil([&] {
    char bytes[4096];
    Accepted->next_layer().read_some(asio::buffer(bytes), error);
    return error && error != asio::error::would_block;
  }));
  EXPECT_THAT(Events, testing::IsEmpty());
}

TEST(RealServerThreadsTest, TheClientLogsInWithTheSettingsThatTheServerWrote) {
  const TemporaryFolder data;
  server::NetworkOptions options;
  options.ContentFolder = BuildFolder() / "content";
  options.DataFolder = data.Path();
  options.GamePort = options.RelayPort = options.HttpPort = 0;
  const server::NetworkServer server(options);
  TestApp client({}, [&](AppOptions& app) {
    SetUpClient(app);
    UseServer(app, ReadClientSettings(data.Path() / server::NetworkServer::CLIENT_SETTINGS_FILE));
  });
  EXPECT_TRUE(RepeatUntil([&] { client.Frames(1, 0); }, [] { return ServerConnection().AuthDone; }));
}

}  // namespace
}  // namespace game
