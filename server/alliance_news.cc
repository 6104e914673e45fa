#include "server/alliance_news.h"

#include <memory>

#include "protocol/message_kinds.h"
#include "server/game_server.h"
#include "simulation/entities/any_utils.h"

namespace game::server {

Alliances GetAlliances(Request& request) { return {request.Db(), request.Server().Now()}; }

void TellOthers(Request& request, const AllianceInfo& alliance, msgtypes::MsgType type,
                const google::protobuf::Message& body) {
  for (const AllianceMember& member : alliance.members()) {
    if (member.id() != request.From().PlayerId) request.Push(member.id(), type, body);
  }
}

void Announce(Request& request, const AllianceInfo& alliance, dtos::alliancemessaging::CommsFeedMsg entry) {
  entry.set_playerid(request.From().PlayerId);
  GetAlliances(request).AddToFeed(alliance.id(), &entry);
  if (FindMember(alliance, request.From().PlayerId)) request.Answer(msgtypes::AllianceCommsMsg, entry);
  TellOthers(request, alliance, msgtypes::AllianceCommsMsg, entry);
}

void Announce(Request& request, const AllianceInfo& alliance, dtos::alliancemessaging::CommsFeedMsgType type) {
  dtos::alliancemessaging::CommsFeedMsg entry;
  entry.set_type(type);
  Announce(request, alliance, entry);
}

void TellInvitations(Request& request, const AllianceInfo& alliance) {
  TellOthers(request, alliance, msgtypes::AllianceSentInvites, GetAlliances(request).GetInvitationsFrom(alliance.id()));
}

void TellPersonally(Request& request, const std::string& playerId, msgtypes::MsgType type,
                    const google::protobuf::Message& notice) {
  if (request.Server().GetSessionNumber(playerId) != 0) return request.Push(playerId, type, notice);
  request.Db().Execute("INSERT OR REPLACE INTO alliance_notices VALUES (?, ?, ?)",
                       {playerId, type, Database::Blob{ProtoUtils::ToBytes(notice)}});
}

void TellOfRole(Request& request, const std::string& playerId, AllianceMemberRole newRole) {
  dtos::alliance::AllianceInformRoleChanged notice;
  notice.set_instigatorid(request.From().PlayerId);
  notice.set_targetplayerid(playerId);
  notice.set_newrole(newRole);
  TellPersonally(request, playerId, msgtypes::AllianceInformRoleChanged, notice);
}

void AnswerMissedNotice(Request& request) {
  const auto missed = request.Db().Find("DELETE FROM alliance_notices WHERE player = ? RETURNING kind, notice",
                                        {request.From().PlayerId});
  if (!missed) return;
  const auto type = static_cast<msgtypes::MsgType>(missed->Int32(0));
  const std::unique_ptr<google::protobuf::Message> notice(GetMessageKind(type)->Prototype->New());
  ProtoUtils::Parse(missed->Text(1), notice.get());
  request.Answer(type, *notice);
}

void AnswerAllianceState(Request& request) {
  Alliances alliances = GetAlliances(request);
  const std::string& playerId = request.From().PlayerId;
  const AllianceInfo own = alliances.GetOf(playerId);
  request.Answer(msgtypes::AllianceInfo, own);
  request.Answer(msgtypes::AlliancePlayerInvites, alliances.GetInvitationsTo(playerId));
  request.Answer(msgtypes::AllianceSentInvites, alliances.GetInvitationsFrom(own.id()));
  request.Answer(msgtypes::AllianceCommsMsgs, alliances.GetFeed(own.id()));
}

}  // namespace game::server
