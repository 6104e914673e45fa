// Founding, joining and leaving an alliance, and changing its settings.
#include <algorithm>
#include <memory>

#include "protocol/campaign_progress.h"
#include "server/alliance_news.h"
#include "server/game_server.h"
#include "server/inventory.h"
#include "server/rate_limit.h"
#include "server/story_progress.h"

namespace game::server {
namespace {

using dtos::alliance::LEADER;

// Compares the highest campaign that the player's progress has unlocked with the one that
// alliances require. Reaching exactly that id is enough.
bool HasUnlockedAlliances(Request& request) {
  const auto progress = GetCampaignProgress(request.Player(), request.Server().Data().campaigns);
  return GetHighestUnlockedCampaignId(progress) >= REQUIRED_CAMPAIGN_UNLOCK_INDEX_FOR_ALLIANCES;
}

/// For a new alliance and for changed settings. Game data that has just changed may lack what the player chose. But
/// what the alliance has `now` can stay.
template <class Settings>
bool AreChoicesValid(const Settings& settings, const core::AllianceConfig& config, const AllianceInfo* now = nullptr) {
  const auto& scores = config.requiredscorewidgetsteps();
  const bool hasLocation = std::ranges::count(config.locations(), settings.location()) > 0;
  const bool hasBadge = std::ranges::count(config.badges(), settings.badge(), &core::AllianceBadge::id) > 0;
  // The required score needn't be one of the steps, only not negative and not above the highest.
  // With steps 0, 500 and 1000, a score of 700 passes and 1200 doesn't. An empty list lets none
  // pass.
  const bool hasScore =
      settings.minelo() >= 0 && std::ranges::any_of(scores, [&](int32_t score) { return settings.minelo() <= score; });
  // Each choice is judged by itself, so a leader can keep a badge that has gone from the data and
  // still pick a new location. Without a current alliance, as when founding, all three must be in
  // the data.
  return (hasLocation || (now && settings.location() == now->location())) &&
         (hasBadge || (now && settings.badge() == now->badge())) &&
         (hasScore || (now && settings.minelo() == now->minelo()));
}

// The reason's type depends on the failure, so callers must name the failure explicitly.
template <class Failure>
void Refuse(Request& request, msgtypes::MsgType type, typename Failure::Reason reason) {
  Failure failure;
  failure.set_reason(reason);
  request.Answer(type, failure);
}

// Founds, joins, leaves and changes alliances. Each method makes its checks before its first
// change, so a refusal leaves the wallet, the members and the invitations as they were. Afterwards
// it reads the record again, answers the player, and then tells the other members where there are
// any. The two rate limits live in this object, which all its handlers share.
class Membership {
 public:
  void Create(Request& request, const dtos::alliance::AllianceCreate& wish) {
    using Failure = dtos::alliance::AllianceCreateFailed;
    Require(HasUnlockedAlliances(request), "The player hasn't unlocked alliances");
    const core::AllianceConfig& config = request.Server().Data().alliance;
    const auto refuse = [&](Failure::Reason why) { Refuse<Failure>(request, msgtypes::AllianceCreateFailed, why); };
    if (!IsValidAllianceName(wish.name(), config)) return refuse(Failure::INVALID_NAME);
    if (!IsValidAllianceDescription(wish.description(), config)) return refuse(Failure::INVALID_DESC);
    Alliances alliances = GetAlliances(request);
    Account& founder = request.Player();
    if (!alliances.GetOf(founder.id()).id().empty() || !AreChoicesValid(wish, config) ||
        founder.wallet().soft_currency() < config.alliancecreationprice()) {
      return refuse(Failure::RATE_LIMITED);
    }
    // The check above made sure that the price is covered, so the balance can't fall below zero.
    // Someone with 1000 gold and a price of 1000 ends with 0.
    AddCurrency(founder, {.Gold = -config.alliancecreationprice()});
    const std::string id = alliances.Create(wish);
    // The entry is announced while the alliance has no members yet. The founder gets it with the
    // whole feed at the end.
    Announce(request, alliances.Get(id), dtos::alliancemessaging::JOIN_ALLIANCE);
    alliances.AddMember(id, founder.id(), LEADER);

    AnswerWallet(request);
    dtos::alliance::AllianceCreated created;
    created.set_cost(config.alliancecreationprice());
    *created.mutable_info() = alliances.Get(id);
    request.Answer(msgtypes::AllianceCreated, created);
    request.Answer(msgtypes::AllianceCommsMsgs, alliances.GetFeed(id));
  }

  void Join(Request& request, const dtos::alliance::AllianceJoin& wish) {
    using Failure = dtos::alliance::AllianceJoinFailed;
    Require(HasUnlockedAlliances(request), "The player hasn't unlocked alliances");
    const core::AllianceConfig& config = request.Server().Data().alliance;
    const auto refuse = [&](Failure::Reason why) { Refuse<Failure>(request, msgtypes::AllianceJoinFailed, why); };
    Alliances alliances = GetAlliances(request);
    Account& player = request.Player();
    const AllianceInfo before = alliances.Get(wish.id());
    // Must be read before the invitation is removed below, since it also decides later whether the
    // invitation lists have changed. An invitation replaces both an open alliance and the required
    // score, but not a free place.
    const bool isInvited = alliances.FindInvitation(before.id(), player.id()).has_value();
    if (!alliances.GetOf(player.id()).id().empty()) return refuse(Failure::ALREADY_MEMBER);
    if (!isInvited && !before.open()) return refuse(Failure::NOT_INVITED);  // also if it is gone
    if (!isInvited && player.rating() < before.minelo()) return refuse(Failure::NOT_ENOUGH_ELO);
    if (before.size() >= config.maxmembers()) return refuse(Failure::FULL);
    // Asked last, so that an attempt refused for another reason doesn't count.
    if (!joins_.Use(player.id(), request.Server().SteadyNow())) return refuse(Failure::RATE_LIMITED);

    // Does no harm to a player who wasn't invited and came in because the alliance is open.
    alliances.RemoveInvitation(before.id(), player.id());
    alliances.AddMember(before.id(), player.id(), dtos::alliance::MEMBER);
    // The size and score that the player and the others are told must include the new member,
    // which the earlier copy doesn't.
    const AllianceInfo joined = alliances.Get(before.id());
    dtos::alliance::AllianceJoined answer;
    answer.set_id(joined.id());
    answer.set_size(joined.size());
    answer.set_score(joined.score());
    request.Answer(msgtypes::AllianceJoined, answer);
    // This takes the record without the new member, who gets the entry with the whole feed below.
    // The others are then sent the record that includes them.
    Announce(request, before, dtos::alliancemessaging::JOIN_ALLIANCE);
    TellOthers(request, joined, msgtypes::AllianceInfo, joined);
    if (isInvited) TellInvitations(request, joined);
    request.Answer(msgtypes::AllianceSentInvites, alliances.GetInvitationsFrom(joined.id()));
    request.Answer(msgtypes::AllianceCommsMsgs, alliances.GetFeed(joined.id()));
    // The gift is taken only once the player is in, so a refused attempt doesn't use it up.
    if (alliances.TakeGift(player.id())) {
      AddCurrency(player, {.Gold = config.firsttimejoingiftamount()});
      AnswerWallet(request);
    }
  }

  void Leave(Request& request, const dtos::alliance::AllianceLeave& wish) {
    using Failure = dtos::alliance::AllianceLeaveFailed;
    const auto refuse = [&](Failure::Reason why) { Refuse<Failure>(request, msgtypes::AllianceLeaveFailed, why); };
    Alliances alliances = GetAlliances(request);
    const std::string& playerId = request.From().PlayerId;
    const AllianceInfo before = alliances.GetOf(playerId);
    if (before.id().empty() || before.id() != wish.id()) return refuse(Failure::CONFLICT);
    // Whoever names one doesn't want the alliance to end, even if all others have left meanwhile.
    const bool needsSuccessor =
        FindMember(before, playerId)->role() == LEADER && (before.size() > 1 || !wish.newleaderid().empty());
    // A leader among three who names nobody gets no successor and is refused below. A leader who
    // is alone and names nobody needs none, and the alliance ends. Anyone who isn't the leader
    // leaves without one, and a name they send is ignored.
    const AllianceMember* successor = needsSuccessor ? FindMember(before, wish.newleaderid()) : nullptr;
    // The leader is still in this record, so they could name themselves. That has to be ruled out,
    // or the role would go to someone who has left.
    if (needsSuccessor && (!successor || successor->id() == playerId)) return refuse(Failure::CONFLICT);

    alliances.RemoveMember(before.id(), playerId);
    // Follows the removal, so that the alliance never has two leaders.
    if (successor) alliances.SetRole(successor->id(), LEADER);
    const AllianceInfo after = alliances.Get(before.id());
    dtos::alliance::AllianceMemberLeft left;
    left.set_id(after.id());
    left.set_size(after.size());
    left.set_player(playerId);
    left.set_score(after.score());
    request.Answer(msgtypes::AllianceMemberLeft, left);
    // The leaver has their answer by now, and nobody is left who could be told.
    if (after.size() == 0) return Disband(request, after);
    TellOthers(request, after, msgtypes::AllianceMemberLeft, left);
    Announce(request, after, dtos::alliancemessaging::LEAVE_ALLIANCE);
    TellOthers(request, after, msgtypes::AllianceInfo, after);
    if (successor) TellOfRole(request, successor->id(), LEADER);
  }

  void ChangeSettings(Request& request, const dtos::alliance::AllianceChangeSettings& settings) {
    using Failure = dtos::alliance::AllianceChangeSettingsFailed;
    const core::AllianceConfig& config = request.Server().Data().alliance;
    const auto refuse = [&](Failure::Reason why) {
      Refuse<Failure>(request, msgtypes::AllianceSettingsChangeFailed, why);
    };
    if (!IsValidAllianceDescription(settings.description(), config)) return refuse(Failure::INVALID_DESC);
    Alliances alliances = GetAlliances(request);
    const AllianceInfo before = alliances.GetOf(request.From().PlayerId);
    const AllianceMember* player = FindMember(before, request.From().PlayerId);
    // The limit is the last operand, so it is used only by a leader whose choices are valid. The
    // player is null for someone without an alliance, which is why that is tested before the role.
    if (!player || player->role() != LEADER || !AreChoicesValid(settings, config, &before) || !MayChange(request)) {
      return refuse(Failure::RATE_LIMITED);
    }
    alliances.ChangeSettings(before.id(), settings);
    dtos::alliance::AllianceSettingsChanged changed;
    *changed.mutable_info() = alliances.Get(before.id());
    request.Answer(msgtypes::AllianceSettingsChanged, changed);
    // The others get the same record as the leader's answer holds, so both sides show the same
    // settings.
    TellOthers(request, changed.info(), msgtypes::AllianceInfo, changed.info());
  }

 private:
  /// All members are told of each change, so nobody may make too many.
  bool MayChange(Request& request) { return changes_.Use(request.From().PlayerId, request.Server().SteadyNow()); }

  // Takes back all open invitations of an alliance that has lost its last member, then deletes it.
  // The list is read first, because the invited players have to be known to be told.
  static void Disband(Request& request, const AllianceInfo& alliance) {
    Alliances alliances = GetAlliances(request);
    dtos::alliance::AllianceInformInviteCancelled cancelled;
    cancelled.set_id(alliance.id());
    const auto invitations = alliances.GetInvitationsFrom(alliance.id());
    for (const auto& invitation : invitations.invites()) {
      request.Push(invitation.playerid(), msgtypes::AllianceInformInviteCanceled, cancelled);
    }
    alliances.Delete(alliance.id());
  }

  // Joining has its own limit, so changes to the settings don't use up attempts to join.
  RateLimit joins_{5, std::chrono::minutes(1)};
  RateLimit changes_{20, std::chrono::seconds(20)};
};

// Full records are what the client waits for, so even an alliance that is gone has one.
void GetInfo(Request& request, const dtos::alliance::AllianceInfo& wish) {
  request.Answer(msgtypes::AllianceInfo, GetAlliances(request).Get(wish.id()));
}

// Runs before each login, so the tag is added only where it is missing. Otherwise the account
// would gain another copy each time.
void AllowAlliances(Request& request) {
  Account& account = request.Player();
  if (!HasTag(account, REQUIRED_TAG_FOR_ALLIANCES)) account.add_tags(std::string(REQUIRED_TAG_FOR_ALLIANCES));
}

}  // namespace

// These three are defined with their own handlers elsewhere in this directory, and are registered
// through AddAlliances alone.
void AddAllianceMembers(Features& features);
void AddAllianceInvitations(Features& features);
void AddAllianceChat(Features& features);

void AddAlliances(Features& features, GameServer& server) {
  // The tables have to exist before a login or a handler reads them.
  Alliances::CreateTables(server.Db());
  features.BeforeLogin.push_back(AllowAlliances);
  // The notice comes first. Otherwise a client that was only cut off finds the change in its alliance's record, and
  // tells the player twice.
  features.OnLogin.push_back(AnswerMissedNotice);
  features.OnLogin.push_back(AnswerAllianceState);

  // The four handlers share this object and keep it alive, so its limits last from one request to
  // the next.
  const auto membership = std::make_shared<Membership>();
  features.Handle(msgtypes::AllianceCreate, membership, &Membership::Create);
  features.Handle(msgtypes::AllianceJoin, membership, &Membership::Join);
  features.Handle(msgtypes::AllianceLeave, membership, &Membership::Leave);
  features.Handle(msgtypes::AllianceChangeSettings, membership, &Membership::ChangeSettings);
  features.Handle(msgtypes::AllianceInfo, GetInfo);
  AddAllianceMembers(features);
  AddAllianceInvitations(features);
  AddAllianceChat(features);
}

}  // namespace game::server
