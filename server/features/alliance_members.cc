// Changing the role of a member, and removing one.
#include <memory>

#include "server/alliance_news.h"
#include "server/game_server.h"
#include "server/rate_limit.h"

namespace game::server {
namespace {

using dtos::alliancemessaging::CommsFeedMsg;

// Carries out promotions, demotions and kicks. Each one looks up the sender's alliance, checks the
// target, the sender's right and the rate limit in that order, and only then changes anything. The
// record from before the change serves the checks, and one read again afterwards serves the news
// to the other members.
class MemberChanges {
 public:
  void Promote(Request& request, const dtos::alliance::AlliancePromoteMember& wish) {
    ChangeRole(request, wish, AllianceAction::Promote);
  }
  void Demote(Request& request, const dtos::alliance::AlliancePromoteMember& wish) {
    ChangeRole(request, wish, AllianceAction::Demote);
  }

  void Kick(Request& request, const dtos::alliance::AllianceKickMember& wish) {
    using Failure = dtos::alliance::AllianceMemberKickFailed;
    Alliances alliances = GetAlliances(request);
    const std::string& playerId = request.From().PlayerId;
    const std::string& targetId = wish.targetplayerid();
    // The alliance is looked up by the sender and not taken from the wish, so a target in another
    // alliance is not found below and the kick is a conflict.
    const AllianceInfo before = alliances.GetOf(playerId);
    const auto refuse = [&](Failure::Reason why) {
      Refuse<Failure>(request, msgtypes::AllianceMemberKickFailed, before.id(), targetId, why);
    };
    if (!FindMember(before, targetId)) return refuse(Failure::CONFLICT);
    if (!IsAllowed(request, before, targetId, AllianceAction::Kick)) return refuse(Failure::UNAUTHORIZED);
    // The limit comes after the other checks, so that only a kick that would go through counts
    // against it.
    if (!MayChange(request)) return refuse(Failure::CONFLICT);

    alliances.RemoveMember(before.id(), targetId);
    // Read again because size and score in the answer must be those without the kicked player.
    // With 10 members before, the answer says 9.
    const AllianceInfo after = alliances.Get(before.id());
    dtos::alliance::AllianceMemberKicked kicked;
    kicked.set_allianceid(after.id());
    kicked.set_targetplayerid(targetId);
    kicked.set_size(after.size());
    kicked.set_score(after.score());
    kicked.set_instigatorid(playerId);
    request.Answer(msgtypes::AllianceMemberKicked, kicked);

    dtos::alliance::AllianceInformKicked notice;  // without the sender's message, which no screen can write or show
    notice.set_instigatorid(playerId);
    notice.set_targetplayerid(targetId);
    // The target is no longer in the record that TellOthers gets, so the notice has to go to them
    // separately.
    TellPersonally(request, targetId, msgtypes::AllianceInformKicked, notice);
    TellOthers(request, after, msgtypes::AllianceInformKicked, notice);
    CommsFeedMsg entry;
    entry.set_type(dtos::alliancemessaging::KICK_MEMBER);
    entry.mutable_kickdata()->set_targetplayer(targetId);
    Announce(request, after, entry);
    TellOthers(request, after, msgtypes::AllianceInfo, after);
  }

 private:
  // The failures for kicks and for role changes are separate message types with the same three
  // fields, so one template fills both.
  template <class Failure>
  static void Refuse(Request& request, msgtypes::MsgType type, const std::string& allianceId,
                     const std::string& playerId, typename Failure::Reason reason) {
    Failure failure;
    failure.set_id(allianceId);
    failure.set_player(playerId);
    failure.set_reason(reason);
    request.Answer(type, failure);
  }

  static bool IsAllowed(Request& request, const AllianceInfo& alliance, const std::string& targetId,
                        AllianceAction action) {
    const core::AllianceConfig& config = request.Server().Data().alliance;
    // The false stands where a cancelled invitation passes whether the target is invited. Here
    // both callers have already found the target among the members.
    return CheckAllianceAction(alliance, request.From().PlayerId, targetId, action, false, config).IsAllowed();
  }

  /// All members are told of each change, so nobody may make too many.
  bool MayChange(Request& request) { return changes_.Use(request.From().PlayerId, request.Server().SteadyNow()); }

  // Both directions share this path and differ only in the action that is checked and in the sign
  // of the step. The wish must name the sender's own alliance and the role that the target has
  // now, or it is refused as a conflict.
  void ChangeRole(Request& request, const dtos::alliance::AlliancePromoteMember& wish, AllianceAction action) {
    using Failure = dtos::alliance::AllianceMemberRoleChangeFailed;
    const auto refuse = [&](Failure::Reason why) {
      Refuse<Failure>(request, msgtypes::AllianceMemberRoleChangeFailed, wish.id(), wish.player(), why);
    };
    Alliances alliances = GetAlliances(request);
    const AllianceInfo before = alliances.GetOf(request.From().PlayerId);
    const AllianceMember* target = FindMember(before, wish.player());
    // Two members may promote the same one at the same time, and mean one step.
    if (before.id() != wish.id() || !target || target->role() != wish.currentrole()) return refuse(Failure::CONFLICT);
    if (!IsAllowed(request, before, target->id(), action)) return refuse(Failure::UNAUTHORIZED);
    if (!MayChange(request)) return refuse(Failure::CONFLICT);

    // Roles are moved by their number, one at a time. From role value 1, a promotion gives 2 and a
    // demotion 0. Whether there is such a step for this target is left to the check of the action
    // above.
    const int step = action == AllianceAction::Promote ? 1 : -1;
    const auto newRole = static_cast<AllianceMemberRole>(target->role() + step);
    // The target was looked up in the earlier copy of the record, so its id can still be used
    // below, while its role there stays the old one.
    alliances.SetRole(target->id(), newRole);
    dtos::alliance::AllianceMemberRoleChanged changed;
    changed.set_id(before.id());
    changed.set_player(target->id());
    changed.set_newrole(newRole);
    changed.set_instigatorid(request.From().PlayerId);
    request.Answer(msgtypes::AllianceMemberRoleChanged, changed);

    TellOfRole(request, target->id(), newRole);
    // The feed and the other members need the record with the new role, which the earlier copy
    // lacks.
    const AllianceInfo after = alliances.Get(before.id());
    CommsFeedMsg entry;
    entry.set_type(dtos::alliancemessaging::ROLE_CHANGE);
    entry.mutable_rolechange()->set_targetplayer(target->id());
    entry.mutable_rolechange()->set_newrole(newRole);
    Announce(request, after, entry);
    TellOthers(request, after, msgtypes::AllianceInfo, after);
  }

  RateLimit changes_{20, std::chrono::seconds(20)};
};

}  // namespace

void AddAllianceMembers(Features& features) {
  // One object for all three handlers, so promotions, demotions and kicks by a player draw on the
  // same limit.
  const auto changes = std::make_shared<MemberChanges>();
  features.Handle(msgtypes::AlliancePromoteMember, changes, &MemberChanges::Promote);
  features.Handle(msgtypes::AllianceDemoteMember, changes, &MemberChanges::Demote);
  features.Handle(msgtypes::AllianceKickMember, changes, &MemberChanges::Kick);
}

}  // namespace game::server
