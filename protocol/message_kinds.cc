#include "protocol/message_kinds.h"

#include "schemas/input.pb.h"
#include "schemas/match_validation.pb.h"
#include "schemas/protocol/account.pb.h"
#include "schemas/protocol/alliance.pb.h"
#include "schemas/protocol/alliance_chat.pb.h"
#include "schemas/protocol/alliance_search.pb.h"
#include "schemas/protocol/analytics.pb.h"
#include "schemas/protocol/campaign_progress.pb.h"
#include "schemas/protocol/connection.pb.h"
#include "schemas/protocol/debug.pb.h"
#include "schemas/protocol/inventory.pb.h"
#include "schemas/protocol/league.pb.h"
#include "schemas/protocol/match_relay.pb.h"
#include "schemas/protocol/matchmaking.pb.h"
#include "schemas/protocol/player_search.pb.h"
#include "schemas/protocol/rewards.pb.h"
#include "schemas/protocol/store.pb.h"

namespace game {
namespace {

namespace account = dtos::account;
namespace alliance = dtos::alliance;
namespace chat = dtos::alliancemessaging;
namespace inventory = dtos::inventory;
namespace league = dtos::league;
namespace listener = dtos::listener;
namespace matchmake = dtos::matchmake;
namespace multiplayer = dtos::multiplayer;
namespace store = dtos::store;

template <class Message>
MessageKind Sent(msgtypes::MsgType type) {
  return {type, &Message::default_instance(), true, false, false};
}
template <class Message>
MessageKind Awaited(msgtypes::MsgType type) {
  return {type, &Message::default_instance(), false, true, true};
}
template <class Message>
MessageKind Ignored(msgtypes::MsgType type) {
  return {type, &Message::default_instance(), false, true, false};
}
template <class Message>
MessageKind SentAndIgnored(msgtypes::MsgType type) {
  return {type, &Message::default_instance(), true, true, false};
}

}  // namespace

std::span<const MessageKind> GetMessageKinds() {
  static const MessageKind KINDS[] = {
      SentAndIgnored<listener::Ping>(msgtypes::Ping),
      Ignored<listener::Ack>(msgtypes::Ack),  // only the connection itself handles these
      Awaited<listener::ServiceError>(msgtypes::ServiceError),
      Awaited<listener::Pong>(msgtypes::Pong),
      Awaited<listener::DuplicateMessageError>(msgtypes::DuplicateMessageError),
      Awaited<listener::DisconnectPlayer>(msgtypes::DisconnectPlayer),

      Sent<account::Register>(msgtypes::Register),
      Awaited<account::Registered>(msgtypes::Registered),
      Awaited<account::RegisterFailed>(msgtypes::RegisterFailed),
      Sent<account::Login>(msgtypes::Login),
      Awaited<account::LoggedIn>(msgtypes::LoggedIn),
      Awaited<account::LoginFailed>(msgtypes::LoginFailed),
      Awaited<account::Notification>(msgtypes::Notification),
      Awaited<account::NewGameConfig>(msgtypes::NewGameConfig),
      Sent<account::Name>(msgtypes::ChangeName),
      Awaited<account::NameChanged>(msgtypes::NameChanged),
      Awaited<account::ChangeNameFailed>(msgtypes::ChangeNameFailed),
      Sent<account::LinkGoogleAccount>(msgtypes::LinkGoogle),
      Awaited<account::LinkGoogleAccountResult>(msgtypes::LinkGoogleResult),
      Sent<account::LinkGameCenterAccount>(msgtypes::LinkGameCenter),
      Awaited<account::LinkGameCenterAccountResult>(msgtypes::LinkGameCenterResult),
      Sent<account::ConnectToExistingGame>(msgtypes::ConnectToExistingGame),
      Awaited<account::ConnectToExistingGameResult>(msgtypes::ConnectToExistingGameResult),
      SentAndIgnored<account::StartDeviceLink>(msgtypes::StartDeviceLink),
      Awaited<account::DeviceLinkToken>(msgtypes::DeviceLinkingStarted),
      Sent<account::StartSupportTagsRequest>(msgtypes::SupportTagsRequest),
      Awaited<account::SupportTags>(msgtypes::SupportTagsCompiled),
      Sent<dtos::search::SearchPlayers>(msgtypes::SearchPlayers),
      Awaited<dtos::search::SearchPlayersResult>(msgtypes::SearchPlayersResult),

      Sent<dtos::validation::ValidateGame>(msgtypes::ValidateGame),
      Awaited<dtos::validation::GameValidated>(msgtypes::GameValidated),

      Awaited<inventory::WalletBalance>(msgtypes::WalletBalance),
      Awaited<inventory::Units>(msgtypes::Units),
      Sent<inventory::UnitLevelUp>(msgtypes::UnitLevelUp),
      Sent<inventory::UnitRankUp>(msgtypes::UnitRankUp),
      Awaited<inventory::Armies>(msgtypes::Armies),
      Sent<inventory::ArmyUpdate>(msgtypes::ArmyUpdate),
      Awaited<inventory::GachaReward>(msgtypes::GachaReward),
      Awaited<inventory::PlayReward>(msgtypes::PlayReward),
      Awaited<inventory::LoginRewarded>(msgtypes::LoginReward),
      SentAndIgnored<inventory::ClaimLoginReward>(msgtypes::ClaimLoginReward),
      Ignored<inventory::LoginRewardClaimed>(msgtypes::LoginRewardClaimed),
      Awaited<inventory::Forges>(msgtypes::Forges),
      Sent<inventory::ForgeOpen>(msgtypes::ForgeOpen),
      Sent<inventory::ForgeStart>(msgtypes::ForgeStart),
      Sent<inventory::ForgeFinish>(msgtypes::ForgeFinish),
      Awaited<store::InAppPurchases>(msgtypes::InAppPurchases),
      Sent<store::Purchase>(msgtypes::Purchase),
      Ignored<store::PurchaseVirtualGoodValidated>(msgtypes::PurchaseVirtualGoodValidated),
      Awaited<store::PurchaseBundleValidated>(msgtypes::PurchaseBundleValidated),
      Awaited<store::UnitOffer>(msgtypes::UnitOffer),
      Sent<inventory::ProgressClaim>(msgtypes::ProgressKeyClaim),
      Awaited<inventory::ProgressKeys>(msgtypes::ProgressKeys),
      Awaited<inventory::CampaignProgress>(msgtypes::CampaignProgress),
      Awaited<inventory::EventProgress>(msgtypes::EventProgress),
      Sent<inventory::ResetCampaign>(msgtypes::ResetCampaign),
      Sent<inventory::ResetEvent>(msgtypes::ResetEvent),

      Ignored<matchmake::PvPServers>(msgtypes::PvPServers),
      Sent<matchmake::PvPMatchmake>(msgtypes::PvPMatchmake),
      Awaited<matchmake::PvPMatchmakeResult>(msgtypes::PvPMatchmakeResult),
      Awaited<matchmake::PvPMatchData>(msgtypes::PvPMatchData),
      Sent<matchmake::PvPCancelMatchmake>(msgtypes::PvPCancelMatchmake),
      Ignored<matchmake::PvPCancelMatchmakeResult>(msgtypes::PvPCancelMatchmakeResult),

      Sent<multiplayer::Login>(msgtypes::MultiplayerLogin),
      Awaited<multiplayer::LoggedIn>(msgtypes::MultiplayerLoggedIn),
      Awaited<multiplayer::LoginFailed>(msgtypes::MultiplayerLoginFailed),
      Awaited<multiplayer::MatchStart>(msgtypes::MultiplayerMatchStart),
      Sent<multiplayer::MatchEnd>(msgtypes::MultiplayerMatchEnd),
      Sent<multiplayer::ClientReady>(msgtypes::MultiplayerClientReady),
      Awaited<multiplayer::PlayersConnected>(msgtypes::MultiplayerPlayersConnected),
      Awaited<multiplayer::MatchStartTimeout>(msgtypes::MultiplayerMatchStartTimeout),
      Ignored<multiplayer::MultiplayerEmote>(msgtypes::MultiplayerEmote),
      SentAndIgnored<core::MultiplayerInput>(msgtypes::MultiplayerInput),  // received inside MultiplayerFrame
      Awaited<multiplayer::MultiplayerFrame>(msgtypes::MultiplayerFrame),
      Awaited<multiplayer::MultiplayerStatusChange>(msgtypes::MultiplayerStatusChange),

      Awaited<league::Leagues>(msgtypes::Leagues),
      Awaited<league::Player>(msgtypes::LeaguePlayerData),
      Awaited<league::PlayerEloChanged>(msgtypes::LeaguePlayerEloChanged),
      Sent<league::AssignLeague>(msgtypes::LeagueAssign),
      Sent<league::QueryLeague>(msgtypes::LeagueQuery),
      Sent<league::ClaimLeagueReward>(msgtypes::LeagueClaimReward),
      Awaited<league::LeagueRewardClaimValidated>(msgtypes::LeagueRewardClaimValidated),

      Awaited<account::ClientData>(msgtypes::ClientData),
      Sent<account::ClientDataSet>(msgtypes::ClientDataSet),
      Sent<account::ClientDataDel>(msgtypes::ClientDataDel),
      Sent<dtos::analytics::Events>(msgtypes::SendAnalyticsEvent),

      Sent<alliance::AllianceCreate>(msgtypes::AllianceCreate),
      Awaited<alliance::AllianceCreated>(msgtypes::AllianceCreated),
      Awaited<alliance::AllianceCreateFailed>(msgtypes::AllianceCreateFailed),
      Sent<alliance::AllianceJoin>(msgtypes::AllianceJoin),
      Awaited<alliance::AllianceJoined>(msgtypes::AllianceJoined),
      Awaited<alliance::AllianceJoinFailed>(msgtypes::AllianceJoinFailed),
      Sent<alliance::AllianceLeave>(msgtypes::AllianceLeave),
      Awaited<alliance::AllianceMemberLeft>(msgtypes::AllianceMemberLeft),
      Awaited<alliance::AllianceLeaveFailed>(msgtypes::AllianceLeaveFailed),
      Sent<dtos::alliancesearch::Search>(msgtypes::AllianceSearch),
      Awaited<dtos::alliancesearch::SearchResult>(msgtypes::AllianceSearched),
      Sent<alliance::AlliancePromoteMember>(msgtypes::AlliancePromoteMember),
      Sent<alliance::AlliancePromoteMember>(msgtypes::AllianceDemoteMember),
      Awaited<alliance::AllianceMemberRoleChanged>(msgtypes::AllianceMemberRoleChanged),
      Awaited<alliance::AllianceMemberRoleChangeFailed>(msgtypes::AllianceMemberRoleChangeFailed),
      Sent<alliance::AllianceKickMember>(msgtypes::AllianceKickMember),
      Awaited<alliance::AllianceMemberKicked>(msgtypes::AllianceMemberKicked),
      Awaited<alliance::AllianceMemberKickFailed>(msgtypes::AllianceMemberKickFailed),
      {msgtypes::AllianceInfo, &alliance::AllianceInfo::default_instance(), true, true, true},
      Sent<alliance::AllianceInvite>(msgtypes::AllianceInvite),
      Awaited<alliance::AllianceInvited>(msgtypes::AllianceInvited),
      Awaited<alliance::AllianceInviteFailed>(msgtypes::AllianceInviteFailed),
      Sent<alliance::AllianceInvite>(msgtypes::AllianceCancelInvite),
      Awaited<alliance::AllianceInviteCancelled>(msgtypes::AllianceInviteCancelled),
      Awaited<alliance::AllianceCancelInviteFailed>(msgtypes::AllianceCancelInviteFailed),
      Awaited<alliance::AllianceInvitations>(msgtypes::AlliancePlayerInvites),
      Sent<alliance::AllianceRejectInvite>(msgtypes::AllianceRejectInvite),
      Awaited<alliance::AllianceInviteRejected>(msgtypes::AllianceInviteRejected),
      Sent<alliance::AllianceChangeSettings>(msgtypes::AllianceChangeSettings),
      Awaited<alliance::AllianceSettingsChanged>(msgtypes::AllianceSettingsChanged),
      Awaited<alliance::AllianceChangeSettingsFailed>(msgtypes::AllianceSettingsChangeFailed),
      Awaited<alliance::AllianceInvitations>(msgtypes::AllianceSentInvites),
      Awaited<alliance::AllianceInformKicked>(msgtypes::AllianceInformKicked),
      Awaited<alliance::AllianceInformRoleChanged>(msgtypes::AllianceInformRoleChanged),
      Awaited<alliance::AllianceInformInvited>(msgtypes::AllianceInformInvited),
      Awaited<alliance::AllianceInformInviteCancelled>(msgtypes::AllianceInformInviteCanceled),
      Ignored<alliance::AllianceKeyClaimed>(msgtypes::AllianceKeyClaimed),
      Ignored<alliance::AllianceKeys>(msgtypes::AllianceKeys),
      Sent<chat::ChatMsg>(msgtypes::AllianceSendChat),
      Awaited<chat::ChatSuccess>(msgtypes::AllianceSendChatSuccess),
      Awaited<chat::ChatFailure>(msgtypes::AllianceSendChatFailure),
      Ignored<chat::ChatMsg>(msgtypes::AllianceChatMsg),
      Ignored<chat::ChatMsgs>(msgtypes::AllianceChatMsgs),
      Awaited<chat::CommsFeedMsg>(msgtypes::AllianceCommsMsg),
      Awaited<chat::CommsFeedMsgs>(msgtypes::AllianceCommsMsgs),

      Sent<inventory::DebugUnitsGive>(msgtypes::DebugUnitsGive),
      Sent<inventory::DebugUnitsLevelUp>(msgtypes::DebugUnitsLevelUp),
      Sent<inventory::DebugUnitsAddExp>(msgtypes::DebugUnitsAddExp),
      Sent<inventory::DebugSoftCurrencyGive>(msgtypes::DebugSoftCurrencyGive),
      Sent<inventory::DebugHardCurrencyGive>(msgtypes::DebugHardCurrencyGive),
      Sent<inventory::DebugForceLoginReward>(msgtypes::DebugForceLoginRewardOnNextLogin),
      Sent<inventory::DebugCampaignsUnlock>(msgtypes::DebugCampaignsUnlock),
      Sent<inventory::DebugAdvanceToCampaign>(msgtypes::DebugAdvanceToCampaign),
      Sent<inventory::DebugBypassProgress>(msgtypes::DebugBypassProgress),
      Sent<inventory::DebugEndCurrentEvent>(msgtypes::DebugEndCurrentEvent),
      Sent<league::DebugEloGive>(msgtypes::DebugEloGive),
      Sent<inventory::DebugRenewUnitOffer>(msgtypes::DebugRenewUnitOffer),
  };
  return KINDS;
}

const MessageKind* GetMessageKind(msgtypes::MsgType type) {
  const std::span<const MessageKind> kinds = GetMessageKinds();
  const auto found = std::ranges::lower_bound(kinds, type, {}, &MessageKind::Type);
  return found != kinds.end() && found->Type == type ? &*found : nullptr;
}

}  // namespace game
