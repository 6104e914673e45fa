#include "protocol/alliances.h"

#include <google/protobuf/stubs/strutil.h>

#include <algorithm>

#include "protocol/player_names.h"
#include "protocol/utf16.h"

namespace game {
namespace {

using dtos::alliance::CO_LEADER;
using dtos::alliance::ELDER;
using dtos::alliance::LEADER;
using dtos::alliance::MEMBER;

constexpr AllianceActionCheck HIDDEN;
constexpr AllianceActionCheck ALLOWED{AllianceActionAvailability::Allowed};

constexpr AllianceActionCheck Unallowed(std::string_view tooltip) {
  return {AllianceActionAvailability::Unallowed, tooltip};
}

AllianceActionCheck CheckPromotion(const AllianceInfo& alliance, AllianceMemberRole role,
                                   const core::AllianceConfig& config) {
  if (role == ELDER && CountMembers(alliance, CO_LEADER) >= config.maxcoleaders()) {
    return Unallowed("Alliance/alliance_action_tooltip_maxcoleaders");
  }
  if (role == CO_LEADER && CountMembers(alliance, LEADER) > 0) {
    return Unallowed("Alliance/alliance_action_tooltip_promotecoleader");
  }
  return ALLOWED;
}

}  // namespace

const AllianceMember* FindMember(const AllianceInfo& alliance, std::string_view playerId) {
  const auto found = std::ranges::find(alliance.members(), playerId, &AllianceMember::id);
  return found != alliance.members().end() ? &*found : nullptr;
}

int32_t CountMembers(const AllianceInfo& alliance, AllianceMemberRole role) {
  return static_cast<int32_t>(std::ranges::count(alliance.members(), role, &AllianceMember::role));
}

AllianceActionCheck CheckAllianceAction(const AllianceInfo& alliance, std::string_view playerId,
                                        std::string_view targetId, AllianceAction action, bool isInvited,
                                        const core::AllianceConfig& config) {
  const AllianceMember* player = FindMember(alliance, playerId);
  const AllianceMember* target = FindMember(alliance, targetId);
  if (!player || player->role() == MEMBER) return HIDDEN;
  if (target && target->role() >= player->role()) return Unallowed("Alliance/alliance_action_tooltip_nopermission");
  switch (action) {
    case AllianceAction::Invite:
      return isInvited ? HIDDEN : ALLOWED;
    case AllianceAction::CancelInvite:
      return isInvited ? ALLOWED : HIDDEN;
    case AllianceAction::Kick:
      return target ? ALLOWED : HIDDEN;
    case AllianceAction::Promote:
      return target ? CheckPromotion(alliance, target->role(), config) : HIDDEN;
    case AllianceAction::Demote:
      if (!target) return HIDDEN;
      return target->role() > MEMBER ? ALLOWED : Unallowed("Alliance/alliance_action_tooltip_demotemember");
  }
  return HIDDEN;
}

bool IsValidAllianceName(std::string_view name, const core::AllianceConfig& config) {
  return IsValidName(name, config.nameminlength(), config.namemaxlength());
}

bool IsValidAllianceDescription(std::string_view description, const core::AllianceConfig& config) {
  return std::ssize(ToUtf16(description)) <= config.descriptionmaxlength() && IsValidText(description);
}

bool IsValidChatLine(std::string_view line, const core::AllianceConfig& config) {
  constexpr std::u16string_view LINE_BREAKS = u"\n\x85\u2028\u2029";
  const std::u16string units = ToUtf16(line);
  return std::ssize(units) <= config.chatmessagemaxlength() && units.find_first_of(LINE_BREAKS) == units.npos &&
         IsVisible(line);
}

std::string EncodePlayerName(std::string_view name) {
  std::string encoded;
  google::protobuf::Base64Escape(name, &encoded);
  return encoded;
}

std::optional<std::string> DecodePlayerName(std::string_view name) {
  std::string decoded;
  if (!google::protobuf::Base64Unescape(name, &decoded)) return std::nullopt;
  if (!google::protobuf::internal::IsStructurallyValidUTF8(decoded.data(), static_cast<int>(decoded.size()))) {
    return std::nullopt;
  }
  return decoded;
}

}  // namespace game
