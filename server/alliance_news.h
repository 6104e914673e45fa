// Telling members what has changed in their alliance.
#pragma once

#include <string>

#include "server/alliances.h"
#include "server/request.h"

namespace game::server {

Alliances GetAlliances(Request& request);

/// Sends a message to all members but the sender of the request.
void TellOthers(Request& request, const AllianceInfo& alliance, msgtypes::MsgType type,
                const google::protobuf::Message& body);
/// Adds an act of the sender to the feed, and sends it to all members. For the sender, it is an answer.
void Announce(Request& request, const AllianceInfo& alliance, dtos::alliancemessaging::CommsFeedMsg entry);
void Announce(Request& request, const AllianceInfo& alliance, dtos::alliancemessaging::CommsFeedMsgType type);
/// Sends the list of open invitations to all members but the sender.
void TellInvitations(Request& request, const AllianceInfo& alliance);

/// Tells a player of a kick or of a new role. Whoever isn't connected is told of the latest one at the next login.
void TellPersonally(Request& request, const std::string& playerId, msgtypes::MsgType type,
                    const google::protobuf::Message& notice);
void TellOfRole(Request& request, const std::string& playerId, AllianceMemberRole newRole);
void AnswerMissedNotice(Request& request);

/// Sends the player all that they know of alliances: their own, the invitations, and the feed.
void AnswerAllianceState(Request& request);

}  // namespace game::server
