/*
 * Tests the main connection and the relay connection, with the request and maintenance helpers
 * built on the former, against a scripted server in the same process. The client's clock moves
 * only when a test runs frames, so delays and round trips come out exact. What a connection
 * reports is gathered in Events, and what reached the server is taken from it as texts of kind and
 * id, such as "Login 4". A test usually opens the connection, sends a login, sets AuthDone as the
 * game's login would, and then acknowledges requests to let the next ones out.
 */
#include <gmock/gmock.h>

#include <string>
#include <vector>

#include "client/connection/main_connection.h"
#include "client/connection/maintenance_status.h"
#include "client/connection/pvp_connection.h"
#include "client/connection/server_request.h"
#include "client/connection/tls_connection.h"
#include "client/platform/current_device.h"
#include "schemas/protocol/account.pb.h"
#include "schemas/protocol/match_relay.pb.h"
#include "tests/client/connection/scripted_server.h"
#include "tests/engine/test_app.h"

namespace game {
namespace {

using namespace std::chrono_literals;
using dtos::account::NameChanged;
using testing::ElementsAre;
using testing::IsEmpty;

NameChanged MakeNameChanged(const std::string& name) {
  NameChanged changed;
  changed.set_name(name);
  return changed;
}

// Is an Object as well, so that it can own the subscriptions it makes.
class ConnectionTest : public testing::Test, public Object {
 protected:
  void Watch(NetworkConnection& connection) {
    connection.ConnectionOpened.Subscribe(this, [this] { Events.push_back("opened"); });
    connection.ConnectionDisconnected.Subscribe(this, [this] { Events.push_back("closed"); });
    connection.ReadFailed.Subscribe(this, [this] { Events.push_back("unreadable"); });
    // A failed opening is recorded by the tag of its error, so tags such as "cat_maint" stand
    // among the plain event names.
    connection.ConnectionOpenFailed.Subscribe(this, [this](NetworkError error) { Events.emplace_back(error.Tag); });
  }
  std::vector<std::string> TakeEvents() { return std::exchange(Events, {}); }
  // Runs whole frames of 0.02 seconds, so 0.1 is five of them. Rounding keeps a quotient that
  // comes out just below a whole number from losing a frame.
  void Run(double seconds) { Client.Frames(static_cast<int>(std::lround(seconds / 0.02)), 0.02); }

  // Must stay ahead of Client, whose setup reads it during construction, and members are built in
  // the order of their declaration.
  std::shared_ptr<ScriptedServer> Server = std::make_shared<ScriptedServer>();
  TestApp Client{{}, [this](AppOptions& options) { options.Device.Replacements.Http = Server; }};
  std::vector<std::string> Events;
};

// ---- The main connection

class MainConnectionTest : public ConnectionTest {
 protected:
  MainConnectionTest() { Watch(Main); }

  // Five frames are enough to fetch the routing and open the link. It also checks that nothing
  // else was reported, so events left over from before make it fail.
  void Open() {
    Main.Connect();
    Run(0.1);
    ASSERT_THAT(TakeEvents(), ElementsAre("opened"));
  }
  /// Only the kind matters to the connection.
  void Send(msgtypes::MsgType kind) { Main.SendMsg(kind, dtos::account::Name()); }
  // The one frame lets the connection read the acknowledgement and send what was waiting for it.
  // The result also holds whatever the server received earlier and nobody took.
  std::vector<std::string> Acknowledge(int32_t id) {
    Server->Acknowledge(id);
    Client.Frames(1);
    return Server->Take();
  }

  // The first two texts of the routing settings reappear in the address that
  // ReportsEachFailureAndTriesAgain expects.
  MainConnection Main{"main", true, {"http://routing", "SECRET", "", ""}, Server};
};

// Ids are given when a message is queued: the requests take 0 to 2, the ping of the opening 3, and
// the login 4. The login goes out at once, while the others wait for AuthDone. After that one
// request is under way at a time, and only its own id releases the next, so acknowledging 1 too
// early has no effect.
TEST_F(MainConnectionTest, SendsRequestsOneByOneAndRepeatsTheUnacknowledgedOneOnce) {
  for (int i = 0; i < 3; ++i) Send(msgtypes::ChangeName);
  Open();  // its ping takes id 3
  Send(msgtypes::Login);
  Run(1);
  EXPECT_THAT(Server->Take(), ElementsAre("Login 4"));
  EXPECT_THAT(Server->Pings, IsEmpty());
  Main.AuthDone = true;
  EXPECT_THAT(Acknowledge(4), ElementsAre("ChangeName 0"));
  EXPECT_THAT(Server->Pings, ElementsAre(1));
  EXPECT_THAT(Acknowledge(1), IsEmpty());
  EXPECT_THAT(Acknowledge(0), ElementsAre("ChangeName 1"));

  // The next attempt comes about three seconds after the break: not yet at 2.9, but done at 3.2.
  // It fetches the routing again, and AuthDone has to be earned anew.
  Server->Wire->Cut();
  Run(2.9);
  EXPECT_THAT(TakeEvents(), ElementsAre("closed"));
  EXPECT_FALSE(Main.AuthDone);
  Run(0.3);
  EXPECT_THAT(TakeEvents(), ElementsAre("opened"));
  EXPECT_THAT(Server->Urls, testing::SizeIs(2));
  Send(msgtypes::Login);
  Main.AuthDone = true;
  Run(1);
  // Ids go on across connections: the second opening's ping took 5. Request 1 was sent but not
  // acknowledged, so it is repeated after this login, and the second that follows shows that it is
  // not repeated again.
  EXPECT_THAT(Server->Take(), ElementsAre("Login 6"));
  EXPECT_THAT(Acknowledge(6), ElementsAre("ChangeName 1"));
  Run(1);
  EXPECT_THAT(Acknowledge(1), ElementsAre("ChangeName 2"));
  EXPECT_THAT(Acknowledge(2), IsEmpty());
}

TEST_F(MainConnectionTest, ARequestKeepsOnlyItsOwnAnswersAndThoseThatTheServerRepeatsOnce) {
  const auto answer = [this](const std::string& name) {
    Server->Send(msgtypes::NameChanged, MakeNameChanged(name));
    Client.Frames(1);
  };
  ServerRequest request(Main);
  Open();
  Main.AuthDone = true;
  Client.Frames(1);
  // This request is under way first, so the answer that arrives before its acknowledgement belongs
  // to it, although it has the kind that the ServerRequest waits for.
  const int32_t earlier = Main.SendMsg(msgtypes::ChangeName, dtos::account::Name());
  request.Ask(msgtypes::ChangeName, dtos::account::Name(), {msgtypes::NameChanged});
  // Asking again while the first is waiting leaves no second request behind: once the one under
  // way is acknowledged at the end, none follows it.
  request.Ask(msgtypes::ChangeName, dtos::account::Name(), {msgtypes::NameChanged});
  answer("of the earlier one");
  Acknowledge(earlier);
  answer("own");

  // The answer came but its acknowledgement did not, so the request will be repeated and the
  // server will answer again. The answer from before the break must not be counted as well, or
  // there would be two.
  Server->Wire->Cut();
  Client.Frames(1);
  EXPECT_FALSE(request.IsWaiting());
  Run(3.2);
  answer("pushed by the login");
  Main.AuthDone = true;
  Client.Frames(1);
  answer("own");
  EXPECT_TRUE(request.IsWaiting());
  Acknowledge(*Main.RequestUnderWay());
  EXPECT_FALSE(request.IsUnanswered());
  ASSERT_EQ(request.Answers<NameChanged>().size(), 1u);
  EXPECT_EQ(request.Answer<NameChanged>()->name(), "own");
  EXPECT_EQ(request.Answer<dtos::account::ChangeNameFailed>(), nullptr);
  EXPECT_FALSE(Main.RequestUnderWay());
}

// AuthDone lets ChangeName out before the login is acknowledged, so both are on their way at once.
// The order of acknowledgements tells their answers apart: what comes before that of 2 is the
// login's, and what comes between 2 and 0 belongs to the request.
TEST_F(MainConnectionTest, WhatALoginPushesAnswersNoRequestThatWaitedForIt) {
  ServerRequest request(Main);
  request.Ask(msgtypes::ChangeName, dtos::account::Name(), {msgtypes::NameChanged});
  Open();  // its ping takes id 1
  Send(msgtypes::Login);
  Main.AuthDone = true;
  Client.Frames(1);
  EXPECT_THAT(Server->Take(), ElementsAre("Login 2", "ChangeName 0"));
  Server->Send(msgtypes::NameChanged, MakeNameChanged("pushed by the login"));
  Acknowledge(2);
  Server->Send(msgtypes::NameChanged, MakeNameChanged("own"));
  Acknowledge(0);
  ASSERT_EQ(request.Answers<NameChanged>().size(), 1u);
  EXPECT_EQ(request.Answer<NameChanged>()->name(), "own");
}

TEST_F(MainConnectionTest, AnAcknowledgementBeforeTheRepeatDoesNotDoubleTheNextRequest) {
  Send(msgtypes::ChangeName);
  Send(msgtypes::ChangeName);
  Open();
  Main.AuthDone = true;
  Client.Frames(1);
  Server->Wire->Cut();
  Run(3.2);
  // Forgets the ChangeName 0 of the first connection, so that the next check sees only what
  // follows the break.
  Server->Take();
  Main.AuthDone = true;
  // The acknowledgement arrives in the same frame in which the repeat would be due. Request 0 then
  // needs no repeat, and request 1 must go out once, not a second time as the repeated one.
  EXPECT_THAT(Acknowledge(0), ElementsAre("ChangeName 1"));
  Run(1);
  EXPECT_THAT(Server->Take(), IsEmpty());
}

// The logins use up ids 0 to 69999, so the next request has 70000. The server sees only the low
// sixteen bits, 70000 - 65536 = 4464, and its acknowledgement with that short id must still be
// matched to the request.
TEST_F(MainConnectionTest, GoesOnWhenIdsOutgrowSixteenBits) {
  for (int i = 0; i < 70'000; ++i) Send(msgtypes::Login);
  Main.Disconnect("Drops the logins", false);
  Send(msgtypes::ChangeName);
  Send(msgtypes::ChangeName);
  Open();
  Main.AuthDone = true;
  Client.Frames(1);
  EXPECT_THAT(Server->Take(), ElementsAre("ChangeName 4464"));
  EXPECT_THAT(Acknowledge(4464), ElementsAre("ChangeName 4465"));
}

TEST_F(MainConnectionTest, CountsAsDisconnectedOnlyWhileThePlayerWaitsOrTheDeviceIsOffline) {
  EXPECT_EQ(Main.Status(), ConnectionStatus::eInitializing);
  Open();
  Server->Wire->Cut();
  // An analytics event is nothing the player waits for, so the break stays hidden from Status. The
  // ChangeName below reveals it within a frame, and the new link hides it again even though no
  // login has released that request yet.
  Send(msgtypes::SendAnalyticsEvent);
  Run(1);
  EXPECT_EQ(Main.Status(), ConnectionStatus::eConnected);
  Send(msgtypes::ChangeName);
  Client.Frames(1);
  EXPECT_EQ(Main.Status(), ConnectionStatus::eDisconnected);
  Run(2.2);
  EXPECT_EQ(Main.Status(), ConnectionStatus::eConnected);
  // Losing the network counts at once, with an open link and no regard to what is queued. The
  // connection also gives up the link itself.
  CurrentDevice().StandIns().System.Network = Reachability::NotReachable;
  Client.Frames(1);
  EXPECT_EQ(Main.Status(), ConnectionStatus::eDisconnected);
  EXPECT_FALSE(Server->Wire->IsIntact());
}

TEST_F(MainConnectionTest, CountsAsDisconnectedDuringALongAttemptToConnectAgain) {
  Open();
  // The attempt that follows the break never finishes, so after four seconds State is still
  // connecting. Status goes by whether the player is waiting, not by State.
  Server->Outcome = LinkAttempt::Result::Pending;
  Server->Wire->Cut();
  Run(4);
  ASSERT_EQ(Main.State(), ConnectionState::eConnecting);
  EXPECT_EQ(Main.Status(), ConnectionStatus::eConnected);
  Send(msgtypes::ChangeName);
  Client.Frames(1);
  EXPECT_EQ(Main.Status(), ConnectionStatus::eDisconnected);
}

TEST_F(MainConnectionTest, SkipsAMessageOfAnUnknownKindAndBreaksOnMalformedOnes) {
  Main.Subscribe(msgtypes::NameChanged, this, [this](const NameChanged& changed) { Events.push_back(changed.name()); });
  // Puts the bytes between two good messages, so the result shows whether reading went on after
  // them. Open takes its own event first and leaves only those of the messages.
  const auto receive = [&](const std::string& bytes) {
    Open();
    Server->Send(msgtypes::NameChanged, MakeNameChanged("before"));
    Server->SendBytes(bytes);
    Server->Send(msgtypes::NameChanged, MakeNameChanged("after"));
    Client.Frames(1);
    return TakeEvents();
  };
  // A message of a kind that cannot be read costs only itself, but it also clears this stored
  // setting.
  DeviceSettings().SetString("EnvironmentOverride", "live");
  EXPECT_THAT(receive(MakeFrame(MakePayload(msgtypes::ServiceTimer, ""))),
              ElementsAre("before", "unreadable", "after"));
  EXPECT_THAT(Client.TakeErrors(), ElementsAre(testing::HasSubstr("'ServiceTimer' (7)")));
  EXPECT_FALSE(DeviceSettings().Has("EnvironmentOverride"));
  // The second case is a well-framed message whose field 1 claims 127 bytes and has none. The last
  // two are four bare bytes with no frame built around them. Each of them ends the connection, so
  // "after" is never heard.
  for (const std::string& bytes : {MakeFrame("x"), MakeFrame(MakePayload(msgtypes::NameChanged, "\x0A\x7F")),
                                   std::string(4, '\0'), std::string(4, '\x7F')}) {
    EXPECT_THAT(receive(bytes), ElementsAre("before", "closed"));
  }
}

TEST_F(MainConnectionTest, ReportsEachFailureAndTriesAgain) {
  using enum LinkAttempt::Result;
  const std::string good = *Server->Routing;
  // Without usable routing no link is attempted, so the Outcome of the first four cases plays no
  // part. A refused or unreachable address leads on to the second port, but a failed handshake
  // ends the attempt at the first, and there "closed" comes before the error.
  const struct {
    std::optional<std::string> Routing;
    LinkAttempt::Result Outcome;
    std::vector<std::string> Events;
    std::vector<std::string> Attempts = {};
  } cases[] = {
      {std::nullopt, Opened, {"cat_connection"}},
      {"", Opened, {"cat_connection"}},
      {"<html>", Opened, {"cat_connection"}},
      {R"({"rules": []})", Opened, {"cat_connection"}},
      {good, Refused, {"cat_maint", "closed"}, {"game:6555", "game:443"}},
      {good, NetworkUnreachable, {"cat_connection", "closed"}, {"game:6555", "game:443"}},
      {good, HandshakeFailed, {"closed", "cat_connection"}, {"game:6555"}},
  };
  for (const auto& each : cases) {
    Server->Routing = each.Routing;
    Server->Outcome = each.Outcome;
    Server->Attempts.clear();
    Main.Connect();
    // Stops just short of the next attempt, so the events are those of one try. The half second
    // after it takes in the second try, which has to report the same again.
    Run(2.9);
    EXPECT_EQ(TakeEvents(), each.Events);
    EXPECT_EQ(Server->Attempts, each.Attempts);
    Run(0.5);
    EXPECT_EQ(TakeEvents(), each.Events);
  }

  Server->Outcome = Pending;
  Main.Connect();
  // Both ports may use up their full timeout. The extra second is shorter than the pause before
  // the next attempt, so just one failure is seen.
  Run(2 * TLSConnection::OPEN_TIMEOUT + 1);
  EXPECT_THAT(TakeEvents(), ElementsAre("cat_connection", "closed"));
  EXPECT_THAT(Server->Urls[0], testing::StrEq("http://routing/SECRET.json?r=621355968000000000"));
}

TEST_F(MainConnectionTest, StaysClosedOnceItIsToldTo) {
  for (const double delay : {0.0, 0.02, 0.1}) {  // while it fetches the routing, connects, and is open
    Main.Connect();
    Run(delay);
    Main.Disconnect("Test", false);
    // Five seconds is longer than the pause before a new attempt, so an attempt that was still
    // planned would show.
    Run(5);
    EXPECT_EQ(Main.State(), ConnectionState::eDisconnected) << delay;
  }
  Server->Routing.reset();
  // Disconnects from inside the report of the failure, which has to cancel the attempt that would
  // follow. The four addresses fetched are the three from the loop and this one.
  Main.ConnectionOpenFailed.Subscribe(this, [this](NetworkError) { Main.Disconnect("Test", false); });
  Main.Connect();
  Run(5);
  EXPECT_THAT(Server->Urls, testing::SizeIs(4));

  // After Dispose a further Connect does nothing, and the attempt that was under way reports
  // nothing either.
  Main.Connect();
  Main.Dispose();
  Main.Connect();
  TakeEvents();
  Run(5);
  EXPECT_THAT(Events, IsEmpty());
}

TEST_F(MainConnectionTest, KeepsMessagesWhileNoLivingSubscriberWantsThem) {
  struct Listener : Object {
    void OnChanged(const Received<NameChanged>& changed) { Heard.emplace_back(changed.Message.name(), changed.At); }
    std::vector<std::pair<std::string, UtcTime>> Heard;
  };
  const auto receive = [&](const char* name) {
    Server->Send(msgtypes::NameChanged, MakeNameChanged(name));
    Client.Frames(1);
    // The clock stands still between frames, so this is the time at which the message was read.
    // Heard must show that time even for a message delivered a second later.
    return testing::Pair(name, Time().UtcNow());
  };
  Open();
  const auto early = receive("early");
  Run(1);
  {
    // Ends its life without unsubscribing. Its subscription ends with it, and the message
    // "between" is kept for whoever subscribes next.
    Listener first;
    Main.Subscribe<&Listener::OnChanged>(msgtypes::NameChanged, &first);
    const auto live = receive("live");
    EXPECT_THAT(first.Heard, ElementsAre(early, live));
  }
  const auto between = receive("between");
  Listener second;
  Main.Subscribe<&Listener::OnChanged>(msgtypes::NameChanged, &second);
  // Unsubscribing by hand differs from dying: the message that follows is not kept for this
  // listener, although it subscribes again later.
  Main.Unsubscribe<&Listener::OnChanged>(msgtypes::NameChanged, &second);
  receive("dropped");
  // The exception ends up among the client's errors and does not keep the other listener from
  // hearing "last".
  Main.Subscribe(
      msgtypes::NameChanged, this, [](const NameChanged&) { throw std::runtime_error("A handler's fault"); }, true);
  Main.Subscribe<&Listener::OnChanged>(msgtypes::NameChanged, &second);
  const auto last = receive("last");
  EXPECT_THAT(second.Heard, ElementsAre(between, last));
  EXPECT_THAT(Client.TakeErrors(), ElementsAre(testing::HasSubstr("A handler's fault")));
}

TEST_F(MainConnectionTest, MeasuresTheRoundTripEveryTwentySeconds) {
  const auto pong = [&](int32_t id) {
    dtos::listener::Pong answer;
    answer.set_id(id);
    Server->Send(msgtypes::Pong, answer);
    Client.Frames(1);
  };
  // Sets AuthDone in the moment of opening, so that the first ping leaves at a known frame.
  Main.ConnectionOpened.Subscribe(this, [this] { Main.AuthDone = true; });
  Main.Connect();
  while (Main.State() != ConnectionState::eConnected) Client.Frames(1);
  Pinger& pinger = Main.ConnectionPinger();
  Run(0.08);
  // No ping has the id 7, so this answer changes nothing but still takes a frame. Four frames of
  // waiting and one for each pong make 6 * 20 = 120 ms.
  pong(7);
  pong(1);
  EXPECT_NEAR(pinger.LatestRTTMs().count(), 120, 0.01);
  Run(19.8);
  EXPECT_THAT(Server->Pings, ElementsAre(1));
  // The second ping left 20 seconds after the first and has now waited about 4.9 seconds, so the
  // old value still stands. The next 0.2 seconds take it past five, it counts as lost, and the
  // late answer no longer changes that.
  Run(5);
  EXPECT_NEAR(pinger.LatestRTTMs().count(), 120, 0.01);
  Run(0.2);
  pong(2);
  EXPECT_EQ(pinger.LatestRTTMs(), Pinger::LOST);

  // Coming back from a pause sends a ping without waiting for the twenty seconds, here the third.
  // During the break it sends none, and the new connection counts its pings from 1 again.
  Client->SetPaused(true);
  Client->SetPaused(false);
  Client.Frames(1);
  Server->Wire->Cut();
  Run(1);
  Client->SetPaused(true);
  Client->SetPaused(false);
  Run(3);
  EXPECT_THAT(Server->Pings, ElementsAre(1, 2, 3, 1));
}

TEST_F(MainConnectionTest, FollowsTheLatestAnnouncementOfMaintenance) {
  using dtos::account::Notification;
  using enum MaintenanceStatus::Status;
  MaintenanceStatus maintenance(Main);
  int changes = 0;
  maintenance.MaintenanceStatusChanged.Subscribe(this, [&](const MaintenanceStatus&) { ++changes; });
  // The custom notice changes neither status nor time and raises no event, so four notices make
  // three changes. No frame runs in the loop, so the clock stands still and the five minutes of
  // the notice before still fit.
  for (const auto& [type, status, lead] : {std::tuple(Notification::NOTIFICATION_MAINTENANCE_30_MIN, Scheduled, 30min),
                                           {Notification::NOTIFICATION_MAINTENANCE_5_MIN, FeatureRestrictions, 5min},
                                           {Notification::NOTIFICATION_CUSTOM, FeatureRestrictions, 5min},
                                           {Notification::NOTIFICATION_MAINTENANCE_60_MIN, Scheduled, 60min}}) {
    Notification notice;
    notice.set_type(type);
    Main.Publish(msgtypes::Notification, notice);
    EXPECT_EQ(maintenance.CurrentStatus(), status);
    EXPECT_EQ(maintenance.MaintenanceStartTime(), Time().UtcNow() + lead);
  }
  EXPECT_EQ(changes, 3);
  // A login ends whatever had been announced.
  Main.Publish(msgtypes::LoggedIn, dtos::account::LoggedIn());
  EXPECT_EQ(maintenance.CurrentStatus(), None);
}

// ---- The relay

class PvpConnectionTest : public ConnectionTest {
 protected:
  // The size pads the message, so that a test can send more than a stalled link takes.
  void Send(msgtypes::MsgType kind, size_t size = 0) { Pvp.SendMsg(kind, MakeNameChanged(std::string(size, 'x'))); }
  void LogIn() {
    Send(msgtypes::MultiplayerLogin);
    Pvp.AuthDone = true;
    Client.Frames(2);
  }

  PvpConnection Pvp{"multiplayer", true, Server};
};

TEST_F(PvpConnectionTest, LogsInFirstAndKeepsWhatAStalledLinkDidNotTake) {
  Pvp.Connect("relay", 7000);
  Send(msgtypes::MultiplayerInput);
  Send(msgtypes::MultiplayerInput);
  Client.Frames(2);
  EXPECT_THAT(Server->Take(), IsEmpty());
  LogIn();
  // Nothing leaves before the login, even on an open link. The inputs took ids 0 and 1 and the
  // opening's ping 2, so the login has 3, yet it overtakes them.
  EXPECT_THAT(Server->Take(), ElementsAre("MultiplayerLogin 3", "MultiplayerInput 0", "MultiplayerInput 1"));

  Server->Wire->Stall(server::Wire::SERVER);
  // This input, with id 4, goes into the stalled link and is not repeated after the break, unlike
  // a request on the main connection. Input 5 was still waiting, so it follows the next login.
  Send(msgtypes::MultiplayerInput, 100'000);
  Send(msgtypes::MultiplayerInput);
  Server->Wire->Cut();
  Run(3.2);
  LogIn();
  Send(msgtypes::MultiplayerMatchEnd);
  // No frame runs after the message is sent, so it has to reach the server although the connection
  // is closed right away.
  Pvp.Disconnect("The match is over", false);
  EXPECT_THAT(Server->Take(), ElementsAre("MultiplayerLogin 7", "MultiplayerInput 5", "MultiplayerMatchEnd 8"));
  EXPECT_THAT(Server->Attempts, ElementsAre("relay:7000", "relay:7000"));
}

TEST_F(PvpConnectionTest, NothingOfOneMatchReachesTheNext) {
  using dtos::multiplayer::MultiplayerFrame;
  Pvp.Connect("first", 7000);
  Client.Frames(1);
  // One frame is left in the channel, and a handler moves on while another frame and a break wait for their turn.
  Pvp.Subscribe(msgtypes::MultiplayerMatchStartTimeout, this, [this](IncomingMessage) {
    // Sent while the first match is still connected but not logged in, so it waits. Connecting to
    // the second match has to drop it, and the server sees only the login.
    Send(msgtypes::MultiplayerMatchEnd);
    Pvp.Connect("second", 7000);
  });
  Server->Send(msgtypes::MultiplayerFrame, MultiplayerFrame());
  Server->Send(msgtypes::MultiplayerMatchStartTimeout, dtos::multiplayer::MatchStartTimeout());
  Server->Send(msgtypes::MultiplayerFrame, MultiplayerFrame());
  Server->SendBytes(std::string(4, '\0'));
  Watch(Pvp);
  Client.Frames(2);
  LogIn();
  // A frame kept from the first match would be delivered right here. Only "opened" is found, so
  // the frames and the break of the first match are gone.
  Pvp.Subscribe(msgtypes::MultiplayerFrame, this, [this](IncomingMessage) { Events.push_back("frame"); });
  EXPECT_THAT(TakeEvents(), ElementsAre("opened"));
  EXPECT_THAT(Server->Take(), ElementsAre(testing::StartsWith("MultiplayerLogin")));
  Server->Send(msgtypes::MultiplayerFrame, MultiplayerFrame());
  Client.Frames(1);
  EXPECT_THAT(TakeEvents(), ElementsAre("frame"));
}

}  // namespace
}  // namespace game
