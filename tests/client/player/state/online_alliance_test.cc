// The alliance service against the real server.
#include <list>
#include <map>
#include <random>
#include <set>

#include "client/player/alliances/alliance_service.h"
#include "server/alliances.h"
#include "tests/client/online_client.h"
#include "tests/seeds.h"
#include "tests/server/small_game.h"

namespace game {
namespace {

using dtos::alliancemessaging::CommsFeedMsg;

// Lets 4 real clients and 26 scripted players act at random on one server while links break, then
// compares what the clients hold with the database. Call Live, then Settle, and only then the
// checks, because open requests would make client and server differ.
class Crowd {
 public:
  static constexpr size_t CLIENTS = 4;
  static constexpr size_t PLAYERS = 30;

  explicit Crowd(uint64_t seed) : game_(seed), random_(seed) {
    // The trigger copies each feed entry into a table of its own, so the count of lines does not
    // depend on what later happens to the feed. It lives in the database and therefore outlasts a
    // restart of the server.
    Db().ExecuteScript(
        "CREATE TABLE said (entry BLOB); CREATE TRIGGER hear AFTER INSERT ON alliance_feed"
        " BEGIN INSERT INTO said VALUES (NEW.entry); END");
    for (size_t i = 0; i < CLIENTS; ++i) {
      OnlineClient& client = *clients_.emplace_back(&game_.AddClient({.Drawing = Draws::Never}));
      EXPECT_TRUE(client.LogIn());
      Prepare(client.Get<PlayerDataService>().PlayerID());
      // Prepare edits the account without telling the client. A new link makes it log in again and
      // learn of the change.
      client.CutLinks();
    }
    while (ids_.size() < PLAYERS) {
      Scripted& player = players_.emplace_back([this](const auto& isDone) { return game_.RunUntil(isDone); });
      player.Client.OnMessage = [this](const NetworkMessage& message) {
        if (message.msgType != msgtypes::AllianceSendChatSuccess) return;
        // The scripted players use the line itself as sendid, so these ids can be compared with
        // the texts in the feed.
        accepted_.insert(message.As<dtos::alliancemessaging::ChatSuccess>().sendid());
      };
      LogIn(player);
      Prepare(player.Client.PlayerId);
    }
  }

  void Live(int steps) {
    // Set on each call, since Settle turns the faults off.
    game_.Server.Network().Faults = {
        .MaxDelay = std::chrono::milliseconds(300), .SplitsWrites = true, .StallChance = 0.02, .CutChance = 0.03};
    for (int i = 0; i < steps; ++i) {
      for (Scripted& player : players_) {
        // Each player acts in one step of five. A step lasts at least 0.1 seconds, and longer if a
        // scripted player has to wait for an earlier answer.
        if (Happens(5)) Act(player);
      }
      for (OnlineClient* client : clients_) {
        if (Happens(5)) Act(client->Get<AllianceService>());
      }
      if (Happens(400)) game_.Server.Restart();
      game_.RunFor(0.1);
    }
  }

  /// Everybody gets the answers that are still open.
  void Settle() {
    // The faults end first, so that no new ones break the links while the last answers are
    // collected.
    game_.Server.Network().Faults = {};
    game_.RunFor(4);  // until all that was written to a link has arrived, or has broken it
    for (Scripted& player : players_) Finish(player);
    const auto isSettled = [](OnlineClient* client) {
      // ServerConnection() belongs to the client in use, so each client must be put in use before
      // it is asked.
      client->Use();
      return ServerConnection().AuthDone && ServerConnection().UnacknowledgedRequests().empty();
    };
    ASSERT_TRUE(game_.RunUntil([&] { return std::ranges::all_of(clients_, isSettled); }));
    // Acknowledgements cover only a client's own requests. News of what others did may still be on
    // its way.
    game_.RunFor(1);
  }

  void CheckServer() {
    int alliances = 0;
    for (const auto& row : Db().Query("SELECT id, size FROM alliances")) {
      const AllianceInfo info = Alliances().Get(row.Text(0));
      // The stored size is kept apart from the member list, and the two must not drift apart. Each
      // alliance also has exactly one leader, whatever promotions and departures crossed each
      // other.
      EXPECT_EQ(info.size(), row.Int32(1));
      EXPECT_EQ(CountMembers(info, dtos::alliance::LEADER), 1) << info.ShortDebugString();
      EXPECT_LE(CountMembers(info, dtos::alliance::CO_LEADER), game_.Server.Data().Data().alliance.maxcoleaders());
      ++alliances;
    }
    // Without this the loop could pass by checking nothing.
    EXPECT_GT(alliances, 0);
    // Players who still point to an alliance that no longer exists.
    const auto strays =
        Db().Query("SELECT id FROM players WHERE alliance IS NOT NULL AND alliance NOT IN (SELECT id FROM alliances)");
    EXPECT_TRUE(strays.empty());

    std::map<std::string, int> said;
    for (const auto& row : Db().Query("SELECT entry FROM said")) {
      CommsFeedMsg entry;
      ProtoUtils::Parse(row.Text(0), &entry);
      if (entry.has_chatdata()) ++said[entry.chatdata().msg()];
    }
    // Each line is unique, so a count of 2 means that a repeated request was carried out twice. A
    // line that was never acknowledged may be missing, but an acknowledged one must be there:
    // said[line] gives 0 for a lost line, and the check fails.
    for (const auto& [line, count] : said) EXPECT_EQ(count, 1) << line;
    for (const std::string& line : accepted_) EXPECT_EQ(said[line], 1) << line;
    EXPECT_GT(accepted_.size(), 10u);
  }

  void CheckClients() {
    for (OnlineClient* client : clients_) {
      // An invitation that comes too late is refused, and logged.
      EXPECT_THAT(client->Use().TakeErrors(), testing::Each(testing::StartsWith("OnAllianceInviteFailed")));
      // Services::Get reads from the client in use, which Use() has just set.
      const AllianceService& held = Services::Get<AllianceService>();
      const AllianceInfo info = Alliances().GetOf(held.LocalPlayerId());
      SCOPED_TRACE(held.LocalPlayerId() + " in '" + info.id() + "'");
      EXPECT_EQ(held.PlayerAllianceID(), info.id());
      const Shared<AllianceInfo> record = held.GetPlayerAllianceInfo();
      // A player without an alliance must hold no record, or one that describes itself as empty; a
      // member without a record fails here.
      EXPECT_EQ(record ? Describe(*record) : "", info.id().empty() ? "" : Describe(info));
      // The ids are sorted, so the order is not compared, but a missing or doubled message still
      // shows.
      EXPECT_EQ(
          ListIds(held.CommsFeedMessages(), [](const auto& each) { return std::to_string(each->id()); }),
          ListIds(Alliances().GetFeed(info.id()).msgs(), [](const auto& each) { return std::to_string(each.id()); }));
      EXPECT_EQ(ListIds(held.PlayerInvitations(), [](const auto& each) { return each->allianceid(); }),
                ListIds(Alliances().GetInvitationsTo(held.LocalPlayerId()).invites(),
                        [](const auto& each) { return each.allianceid(); }));
      // The server's list is asked for by alliance, so the client must also hold the invitations
      // that other members sent.
      EXPECT_EQ(ListIds(held.SentInvitations(), [](const auto& each) { return each->playerid(); }),
                ListIds(Alliances().GetInvitationsFrom(info.id()).invites(),
                        [](const auto& each) { return each.playerid(); }));
    }
  }

 private:
  /// A player without a client of their own.
  struct Scripted {
    explicit Scripted(server::TestClient::Wait wait) : Client(std::move(wait)) {}
    server::TestClient Client;
    // False until the first request, as there is nothing to repeat after a login before that.
    bool HasAsked = false;
  };

  server::Database& Db() { return game_.Server.Disk(); }
  server::Alliances Alliances() { return {Db(), game_.Server.Now()}; }
  // True once in oneIn calls on average; oneIn must not be 0. The generator starts from the same
  // seed as the game.
  bool Happens(uint64_t oneIn) { return random_() % oneIn == 0; }
  template <class List>
  const auto& Pick(const List& list) {
    // The list must not be empty, since its size is the divisor. The result refers into the list,
    // so callers copy it if the list may change.
    return *std::next(list.begin(), static_cast<std::ptrdiff_t>(random_() % static_cast<uint64_t>(std::ssize(list))));
  }
  // Both kinds of players share the counter, so no text occurs twice in one crowd.
  std::string NewLine() { return fmt::format("line {}", ++lineCount_); }

  static std::string Describe(const AllianceInfo& info) {
    // The set sorts the members, so two records differ only in content, not in the order of their
    // members.
    std::set<std::string> members;
    for (const AllianceMember& each : info.members()) members.insert(fmt::format("{}:{}", each.id(), int{each.role()}));
    return fmt::format("{} {} {} {}", info.description(), info.open(), info.size(), fmt::join(members, " "));
  }
  template <class List, class GetId>
  static std::vector<std::string> ListIds(const List& list, const GetId& getId) {
    std::vector<std::string> ids;
    for (const auto& each : list) ids.push_back(getId(each));
    std::ranges::sort(ids);
    return ids;
  }

  /// Opens alliances to the player, and makes them rich.
  void Prepare(const std::string& playerId) {
    game_.Server.Game().EditAccount(playerId, [](server::Account& account) {
      account.add_progress()->set_siegeswon(1000);
      account.mutable_wallet()->set_soft_currency(1'000'000);
    });
    // The constructor's loop counts these ids, and invitations are sent to them.
    ids_.push_back(playerId);
  }

  void LogIn(Scripted& player) {
    // The link may break during the login too, so this connects afresh until the login is
    // acknowledged and the player has an id.
    do {
      player.Client.Connect(game_.Server.Connect());
      player.Client.LogIn();
    } while (!player.Client.IsAcknowledged() || player.Client.PlayerId.empty());
  }
  /// Waits for the answer to the player's last request, as a client does.
  void Finish(Scripted& player) {
    // The wait can end without an acknowledgement. Then the player logs in again and repeats the
    // last request, which the server may already have carried out.
    player.Client.AwaitAck();
    while (!player.Client.IsAcknowledged()) {
      LogIn(player);
      if (player.HasAsked) player.Client.AskAgain();
    }
  }

  template <class Body>
  void Send(Scripted& player, msgtypes::MsgType type, const std::string& yaml) {
    player.Client.Send(type, server::FromYaml<Body>(yaml));
  }

  void Act(Scripted& player) {
    // Only the last request can be repeated, so it has to be answered before a new one is sent.
    Finish(player);
    player.HasAsked = true;
    const std::string& own = player.Client.PlayerId;
    // Read straight from the database. Others may change the alliance before the request arrives,
    // so it can be out of date by then.
    const AllianceInfo info = Alliances().GetOf(own);
    if (info.id().empty()) {
      const auto alliances = Db().Query("SELECT id FROM alliances");
      // Someone has to found the first alliance; later one try in six founds another.
      if (alliances.empty() || Happens(6)) {
        return Send<dtos::alliance::AllianceCreate>(
            player, msgtypes::AllianceCreate,
            fmt::format("{{name: Pack, location: EU, badge: tower, open: {}}}", !Happens(3)));
      }
      return Send<dtos::alliance::AllianceJoin>(player, msgtypes::AllianceJoin, "ID: " + Pick(alliances).Text(0));
    }
    // The target may be the player themself, and roles are not looked at, so the server also gets
    // requests that make no sense.
    const AllianceMember& target = Pick(info.members());
    const std::string change = fmt::format("{{ID: {}, player: '{}', currentRole: {}}}", info.id(), target.id(),
                                           dtos::alliance::AllianceMemberRole_Name(target.role()));
    // Of ten requests on average three promote, two chat, and one each leaves, demotes, kicks,
    // invites or cancels an invitation.
    switch (random_() % 10) {
      case 0:
        return Send<dtos::alliance::AllianceLeave>(
            player, msgtypes::AllianceLeave, fmt::format("{{ID: {}, newLeaderID: '{}'}}", info.id(), target.id()));
      case 1:
      case 2:
      case 3:
        return Send<dtos::alliance::AlliancePromoteMember>(player, msgtypes::AlliancePromoteMember, change);
      case 4:
        // Demoting takes the same body as promoting; only the message type tells them apart.
        // Cancelling an invitation shares its body with inviting in the same way.
        return Send<dtos::alliance::AlliancePromoteMember>(player, msgtypes::AllianceDemoteMember, change);
      case 5:
        return Send<dtos::alliance::AllianceKickMember>(player, msgtypes::AllianceKickMember,
                                                        "targetPlayerID: '" + target.id() + "'");
      case 6:
        return Send<dtos::alliance::AllianceInvite>(player, msgtypes::AllianceInvite, "playerID: '" + Pick(ids_) + "'");
      case 7:
        return Send<dtos::alliance::AllianceInvite>(player, msgtypes::AllianceCancelInvite,
                                                    "playerID: '" + Pick(ids_) + "'");
      default:
        // The same text serves as message and as sendID, which ties accepted_ to the lines found
        // in the feed.
        const std::string line = NewLine();
        return Send<dtos::alliancemessaging::ChatMsg>(player, msgtypes::AllianceSendChat,
                                                      fmt::format("{{msg: {0}, sendID: {0}}}", line));
    }
  }

  // Unlike the scripted players, a client does not wait for earlier answers here, so several of
  // its requests can be open when a link breaks.
  void Act(AllianceService& service) {
    if (!service.HasPlayerAlliance()) {
      if (!service.PlayerInvitations().empty()) {
        // A copy, because the call below may change the list it comes from.
        const std::string id = Pick(service.PlayerInvitations())->allianceid();
        return Happens(3) ? service.RejectInvitation(id) : service.JoinAlliance(id);
      }
      if (service.HasRecommendedAlliance() && !Happens(4)) return service.JoinAlliance(service.RecommendedAllianceId());
      if (Happens(4)) return service.CreateAlliance("Club", "", "INT", 0, true, "flame");
      return service.RequestRecommendedAlliance();
    }
    const Shared<AllianceInfo> info = service.GetPlayerAllianceInfo();
    // The client can know that it has an alliance before it holds the record, and Pick needs at
    // least one member.
    if (!info || info->members().empty()) return;
    const AllianceMember target = Pick(info->members());
    switch (random_() % 10) {
      case 0:
        return service.LeaveAlliance(target.id());
      case 1:
      case 2:
        return service.PromoteMember(target);
      case 3:
        return service.DemoteMember(target);
      case 4:
        return service.KickMember(target);
      case 5:
        return service.Invite(Pick(ids_));
      case 6:
        return service.ChangeSettings(NewLine(), "EU", 0, !Happens(3), "tower");
      default:
        return service.SendChatMessage(NewLine());
    }
  }

  // Declared first and so destroyed last: the clients' pointers and the scripted players'
  // callbacks refer to it.
  OnlineGame game_;
  std::mt19937_64 random_;
  std::vector<OnlineClient*> clients_;
  std::list<Scripted> players_;
  std::vector<std::string> ids_;
  std::set<std::string> accepted_;  // the scripted players' lines that the server has acknowledged
  int lineCount_ = 0;
};

/// ALLIANCE_SEEDS=100-199 lets those crowds live.
TEST(AllianceCrowd, AgreesWithTheServerWhateverBreaks) {
  for (const unsigned seed : GetSeeds("ALLIANCE_SEEDS", 1)) {
    SCOPED_TRACE(seed);
    Crowd crowd(seed);
    // Ten rounds of 30 steps with 30 players, each acting once in five steps, make about 1800
    // actions per seed.
    for (int i = 0; i < 10; ++i) {
      crowd.Live(30);
      crowd.Settle();
      crowd.CheckClients();
    }
    crowd.CheckServer();
  }
}

/// A client in an alliance whose leader is at the test's command.
class BrokenLinkTest : public testing::Test {
 protected:
  void SetUp() override {
    ASSERT_TRUE(client_.LogIn());
    leader_.Connect(game_.Server.Connect());
    leader_.LogIn();
    // The alliance is written straight into the database, so the client learns of it only through
    // the new login in Break.
    server::Alliances alliances(game_.Server.Disk(), game_.Server.Now());
    const std::string id = alliances.Create({});
    alliances.AddMember(id, leader_.PlayerId, dtos::alliance::LEADER);
    alliances.AddMember(id, Service().LocalPlayerId(), dtos::alliance::MEMBER);
    Break();
    ASSERT_TRUE(Service().HasPlayerAlliance());
    // Whatever is sent now is lost if the link is cut at once.
    game_.Server.Network().Faults = {.MinDelay = std::chrono::seconds(1), .MaxDelay = std::chrono::seconds(1)};
  }

  AllianceService& Service() { return client_.Get<AllianceService>(); }
  void Break() {
    client_.Use();
    client_.CutLinks();
    // The loss has to be seen first; otherwise the next wait would be satisfied by the old link.
    ASSERT_TRUE(game_.RunUntil([] { return !ServerConnection().AuthDone; }));
    ASSERT_TRUE(game_.RunUntil([] { return ServerConnection().AuthDone; }));
    ASSERT_TRUE(game_.RunUntil([] { return ServerConnection().UnacknowledgedRequests().empty(); }));
    // Longer than the delay of one second, so that what was written to the new link arrives.
    game_.RunFor(2);
  }
  /// The leader's request is carried out, but nobody hears of it yet.
  template <class Body>
  void Suffer(msgtypes::MsgType type, const std::string& yaml) {
    // Compares the player's alliance in the database before and after. The request must change it,
    // or the wait fails. On return the news still has its second of delay ahead, so a Break right
    // after loses it.
    const auto describe = [this, id = Service().LocalPlayerId()] {
      return server::Alliances(game_.Server.Disk(), game_.Server.Now()).GetOf(id).SerializeAsString();
    };
    const std::string before = describe();
    leader_.Send(type, server::FromYaml<Body>(yaml));
    ASSERT_TRUE(game_.RunUntil([&] { return describe() != before; }));
  }
  void Kick() {
    Suffer<dtos::alliance::AllianceKickMember>(msgtypes::AllianceKickMember,
                                               "targetPlayerID: '" + Service().LocalPlayerId() + "'");
  }
  /// The number of notices that wait to be shown.
  int CountNotices() {
    // Takes the notices out while counting, so a second call finds only new ones.
    int count = 0;
    while (Service().DequeueNotificationMessage()) ++count;
    return count;
  }

  OnlineGame game_;
  OnlineClient& client_ = game_.AddClient({.Drawing = Draws::Never});
  server::TestClient leader_{[this](const auto& isDone) { return game_.RunUntil(isDone); }};
};

TEST_F(BrokenLinkTest, TellsOnceOfWhatTheServerThoughtItHadTold) {
  Suffer<dtos::alliance::AlliancePromoteMember>(
      msgtypes::AlliancePromoteMember,
      fmt::format("{{ID: {}, player: '{}'}}", Service().PlayerAllianceID(), Service().LocalPlayerId()));
  // The notice is lost with the link. The client has to find the new role after its login and tell
  // of it once, neither never nor twice.
  Break();
  EXPECT_EQ(Service().PlayerMember()->role(), dtos::alliance::ELDER);
  EXPECT_EQ(CountNotices(), 1);
  Kick();
  Break();
  EXPECT_FALSE(Service().HasPlayerAlliance());
  EXPECT_EQ(CountNotices(), 1);
}

TEST_F(BrokenLinkTest, TellsOnceOfAKickWhileThePlayerWasAway) {
  // Keeps the client from connecting again before the kick is done.
  client_.Network->IsOffline = true;
  client_.CutLinks();
  game_.RunFor(1);
  Kick();
  client_.Network->IsOffline = false;
  Break();
  EXPECT_FALSE(Service().HasPlayerAlliance());
  EXPECT_EQ(CountNotices(), 1);
}

TEST_F(BrokenLinkTest, TakesNoDepartureForAKick) {
  bool hasLeft = false;
  Service().AllianceLeftEvent.Subscribe(&client_, [&](bool success, const std::string&) { hasLeft = success; });
  Service().LeaveAlliance();
  // With one second each way, the request arrives after about 1 second and the answer would after
  // about 2. Cutting at 1.5 loses the answer alone, and the client must still know that it left by
  // its own wish.
  game_.RunFor(1.5);
  Break();
  EXPECT_TRUE(hasLeft);
  EXPECT_EQ(CountNotices(), 0);
}

}  // namespace
}  // namespace game
