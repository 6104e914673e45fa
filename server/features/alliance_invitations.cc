// Inviting players into an alliance, and finding players and alliances.
#include <memory>

#include "server/alliance_news.h"
#include "server/game_server.h"
#include "server/rate_limit.h"

namespace game::server {
namespace {

/// To each player, and from each alliance.
constexpr int MAX_INVITATIONS = 50;

/// Takes it back, and tells the player.
void Withdraw(Request& request, const std::string& allianceId, const std::string& playerId) {
  GetAlliances(request).RemoveInvitation(allianceId, playerId);
  dtos::alliance::AllianceInformInviteCancelled notice;
  notice.set_id(allianceId);
  request.Push(playerId, msgtypes::AllianceInformInviteCanceled, notice);
}

class Invitations {
 public:
  void Invite(Request& request, const dtos::alliance::AllianceInvite& wish) {
    using Failure = dtos::alliance::AllianceInviteFailed;
    Alliances alliances = GetAlliances(request);
    const AllianceInfo alliance = alliances.GetOf(request.From().PlayerId);
    const std::string& targetId = wish.playerid();
    const auto refuse = [&](Failure::Reason reason) {
      Failure failure;
      failure.set_reason(reason);
      failure.set_id(alliance.id());
      failure.set_playerid(targetId);
      request.Answer(msgtypes::AllianceInviteFailed, failure);
    };
    if (FindMember(alliance, targetId)) return refuse(Failure::ALREADY_IN_THIS_ALLIANCE);
    if (!alliances.GetOf(targetId).id().empty()) return refuse(Failure::ALREADY_IN_ALLIANCE);
    if (alliances.FindInvitation(alliance.id(), targetId)) return refuse(Failure::ALREADY_INVITED);
    const core::AllianceConfig& config = request.Server().Data().alliance;
    if (alliance.size() >= config.maxmembers()) return refuse(Failure::FULL);
    // The failure has no reason for a member who has just lost their role.
    if (!CheckAllianceAction(alliance, request.From().PlayerId, targetId, AllianceAction::Invite, false, config)
             .IsAllowed() ||
        alliances.GetInvitationsTo(targetId).invites_size() >= MAX_INVITATIONS ||
        !invitations_.Use(request.From().PlayerId, request.Server().SteadyNow())) {
      return refuse(Failure::RATE_LIMITED);
    }
    Require(alliances.HasPlayer(targetId), "There is no such player");

    alliances.Invite(alliance.id(), targetId);
    dtos::alliance::AllianceInvited invited;
    invited.set_id(alliance.id());
    invited.set_playerid(targetId);
    *invited.mutable_invitation() = *alliances.FindInvitation(alliance.id(), targetId);
    request.Answer(msgtypes::AllianceInvited, invited);
    // Many are never answered, and whoever has joined another alliance can't be found any more to take theirs back. So
    // the oldest one makes room.
    const auto sent = alliances.GetInvitationsFrom(alliance.id());
    if (sent.invites_size() > MAX_INVITATIONS) {
      Withdraw(request, alliance.id(), sent.invites(0).playerid());
      request.Answer(msgtypes::AllianceSentInvites, alliances.GetInvitationsFrom(alliance.id()));
    }
    dtos::alliance::AllianceInformInvited notice;
    *notice.mutable_invitation() = invited.invitation();
    request.Push(targetId, msgtypes::AllianceInformInvited, notice);
    TellInvitations(request, alliance);
  }

 private:
  RateLimit invitations_{20, std::chrono::seconds(20)};
};

// The client sends the same body as for an invitation.
void CancelInvitation(Request& request, const dtos::alliance::AllianceInvite& wish) {
  Alliances alliances = GetAlliances(request);
  const AllianceInfo alliance = alliances.GetOf(request.From().PlayerId);
  const std::string& targetId = wish.playerid();
  const bool isInvited = alliances.FindInvitation(alliance.id(), targetId).has_value();
  if (!CheckAllianceAction(alliance, request.From().PlayerId, targetId, AllianceAction::CancelInvite, isInvited,
                           request.Server().Data().alliance)
           .IsAllowed()) {
    using Failure = dtos::alliance::AllianceCancelInviteFailed;
    Failure failure;
    failure.set_reason(FindMember(alliance, targetId) ? Failure::ALREADY_MEMBER : Failure::INVITE_DOESNT_EXIST);
    failure.set_id(alliance.id());
    failure.set_playerid(targetId);
    return request.Answer(msgtypes::AllianceCancelInviteFailed, failure);
  }
  dtos::alliance::AllianceInviteCancelled cancelled;
  cancelled.set_id(alliance.id());
  cancelled.set_playerid(targetId);
  request.Answer(msgtypes::AllianceInviteCancelled, cancelled);
  Withdraw(request, alliance.id(), targetId);
  TellInvitations(request, alliance);
}

// There is no failure for this. An invitation that is gone has been rejected well enough.
void RejectInvitation(Request& request, const dtos::alliance::AllianceRejectInvite& wish) {
  Alliances alliances = GetAlliances(request);
  dtos::alliance::AllianceInviteRejected rejected;
  rejected.set_id(wish.id());
  request.Answer(msgtypes::AllianceInviteRejected, rejected);
  if (alliances.RemoveInvitation(wish.id(), request.From().PlayerId)) {
    TellInvitations(request, alliances.Get(wish.id()));
  }
}

// The client shows what it finds once it has the full records, so these come first.
void SearchAlliances(Request& request, const dtos::alliancesearch::Search& wish) {
  Alliances alliances = GetAlliances(request);
  // An empty search asks for a recommendation.
  const bool isEmpty = wish.ByteSizeLong() == 0;
  const int32_t maxMembers = request.Server().Data().alliance.maxmembers();
  auto found = isEmpty ? alliances.FindOpen(request.Player().rating(), maxMembers) : alliances.Search(wish);
  for (auto& each : *found.mutable_alliances()) {
    const AllianceInfo info = alliances.Get(each.id());
    each.set_score(info.score());
    request.Answer(msgtypes::AllianceInfo, info);
  }
  request.Answer(msgtypes::AllianceSearched, found);
}

void SearchPlayers(Request& request, const dtos::search::SearchPlayers& wish) {
  request.Answer(msgtypes::SearchPlayersResult, GetAlliances(request).SearchPlayers(wish.query()));
}

}  // namespace

void AddAllianceInvitations(Features& features) {
  const auto invitations = std::make_shared<Invitations>();
  features.Handle(msgtypes::AllianceInvite, invitations, &Invitations::Invite);
  features.Handle(msgtypes::AllianceCancelInvite, CancelInvitation);
  features.Handle(msgtypes::AllianceRejectInvite, RejectInvitation);
  features.Handle(msgtypes::AllianceSearch, SearchAlliances);
  features.Handle(msgtypes::SearchPlayers, SearchPlayers);
}

}  // namespace game::server
