// The rules of alliances. The client applies them before it asks, and the server applies them again.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "schemas/alliance_config.pb.h"
#include "schemas/protocol/alliance.pb.h"

namespace game {

using dtos::alliance::AllianceInfo;
using dtos::alliance::AllianceMember;
using dtos::alliance::AllianceMemberRole;

/// Alliances open with this campaign.
inline constexpr int32_t REQUIRED_CAMPAIGN_UNLOCK_INDEX_FOR_ALLIANCES = 1;
/// Players without this tag see nothing of alliances.
inline constexpr std::string_view REQUIRED_TAG_FOR_ALLIANCES = "Allow-Alliances";

/// The feed forgets the oldest ones.
inline constexpr size_t MAX_ALLIANCE_FEED_ENTRIES = 100;

/// Null if the player isn't a member.
const AllianceMember* FindMember(const AllianceInfo& alliance, std::string_view playerId);
int32_t CountMembers(const AllianceInfo& alliance, AllianceMemberRole role);

// ---- What members may do to others

enum class AllianceAction { Kick, Demote, Promote, Invite, CancelInvite };
enum class AllianceActionAvailability { Hidden, Allowed, Unallowed };

struct AllianceActionCheck {
  AllianceActionAvailability Availability = AllianceActionAvailability::Hidden;
  std::string_view Tooltip = {};  // the term that says why it is unallowed

  bool IsAllowed() const { return Availability == AllianceActionAvailability::Allowed; }
};

/// The target needn't be a member. `isInvited` is whether the alliance has invited them.
AllianceActionCheck CheckAllianceAction(const AllianceInfo& alliance, std::string_view playerId,
                                        std::string_view targetId, AllianceAction action, bool isInvited,
                                        const core::AllianceConfig& config);

// ---- What members may write. Lengths count UTF-16 units.

/// An alliance's name follows the rules for players' names.
bool IsValidAllianceName(std::string_view name, const core::AllianceConfig& config);
/// The same banned words and characters, but it may have line breaks, and white space at its ends.
bool IsValidAllianceDescription(std::string_view description, const core::AllianceConfig& config);
/// Must show something, and have no line breaks.
bool IsValidChatLine(std::string_view line, const core::AllianceConfig& config);

/// The form in which a member's name is sent: base64 of its UTF-8 bytes.
std::string EncodePlayerName(std::string_view name);
/// Nullopt if that isn't what the text is.
std::optional<std::string> DecodePlayerName(std::string_view name);

}  // namespace game
