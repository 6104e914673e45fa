#include "protocol/alliances.h"

#include <algorithm>

namespace game {

AllianceInfo::AllianceInfo(dtos::alliance::AllianceInfo stored) : stored_(std::move(stored)) {
  for (dtos::alliance::AllianceMember& member : *stored_.mutable_members()) members_.emplace_back(&member);
}

AllianceMember* AllianceInfo::FindMember(std::string_view playerId) {
  const auto found =
      std::ranges::find_if(members_, [&](const AllianceMember& member) { return member.Stored().id() == playerId; });
  return found != members_.end() ? &*found : nullptr;
}

}  // namespace game
