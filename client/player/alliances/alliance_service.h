#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "client/player/alliances/alliance_feed.h"
#include "client/player/alliances/alliance_invitations.h"
#include "client/player/alliances/alliance_membership.h"
#include "engine/app/services.h"

namespace game {

class LeagueService;
class ResourceManagerService;

enum class JoinAllianceStatus { CanJoin, NoEnoughScore, AllianceFull };
/// What has a marker that says how far the player has read.
enum class AllianceTimestamp { Invitations, Chat };

/// All that the client knows of alliances, and all that the player can do there. Each topic is a base class.
///
/// The server pushes whatever changes in the player's alliance, and all of it after a login.
class AllianceService final : public AllianceDirectory,
                              public AllianceMembership,
                              public AllianceInvitations,
                              public AllianceFeed,
                              public IInitializationService {
 public:
  AllianceService(ResourceManagerService& resources, PlayerDataService& player, LeagueService& leagues);

  bool IsInitialized() const override { return allianceConfig_ && Player().IsInitialized(); }
  /// Limits, prices and choices. Null until it is initialized.
  const Shared<core::AllianceConfig>& Config() const { return allianceConfig_; }
  /// Null if the game has no such badge (any more).
  Shared<core::AllianceBadge> GetBadgeById(std::string_view badgeId) const;

  // ---- What the player may do

  /// Whether the server lets this player see anything of alliances.
  bool IsAlliancesEnabled() const { return Player().HasTag(REQUIRED_TAG_FOR_ALLIANCES); }
  bool IsAlliancesUnlocked() const;
  bool CanAccessAlliances() const { return IsAlliancesEnabled() && IsAlliancesUnlocked(); }
  bool HasEnoughSoftCurrencyToCreate() const;
  JoinAllianceStatus GetJoinAllianceStatus(const AllianceInfo& info) const;
  /// Whether the player may do that to another one. Hidden while their alliance's record is missing.
  AllianceActionCheck IsAllowedActionOnMember(const std::string& targetPlayerId, AllianceAction action) const;

  // ---- What the player hasn't read. The markers are in the client data, so they are the same on all devices.

  /// Marks all that has arrived as read.
  void SetTimestamp(AllianceTimestamp type);
  /// In seconds since 1970. 0 if nothing was read.
  int64_t GetTimestamp(AllianceTimestamp type) const;
  /// Without what the player did or wrote.
  int GetUnreadCommsFeedCount(AllianceTimestamp type) const;
  int PlayerInvitationCount() const;
  /// The number on the menu's badge.
  int MainMenuNotificationCount() const;

  // ---- Terms

  static std::string GetRoleLocalizationTerm(AllianceMemberRole role);
  static std::string GetCommsFeedMsgTypeLocalization(dtos::alliancemessaging::CommsFeedMsgType type);
  static std::string GetLocationLocalizationTerm(const std::string& location) {
    return "Locations/location_" + location;
  }
  static std::string GetAllianceTypeLocalizationTerm(bool open);

 private:
  void ReadTimestamps();

  Ref<LeagueService> leagues_;
  Shared<core::AllianceConfig> allianceConfig_;
  std::map<AllianceTimestamp, int64_t> timestamps_;
};

}  // namespace game
