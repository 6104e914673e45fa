#pragma once

#include <cstdint>
#include <string>

#include "master_data/campaigns.h"
#include "master_data/localized_string.h"

namespace game {

/// The story campaign, event or arena in which a unit is won.
struct UnlockLocation {
  CampaignType Type = CampaignType::PVECampaign;
  int32_t CampaignId = 0;

  LocalizedString GetName() const;
  /// The name in the player's language.
  std::string ToString() const;

  bool operator==(const UnlockLocation&) const = default;
};

/// Whether the player has got there. Never true for an event.
bool HasBeenReached(const UnlockLocation& location);

}  // namespace game
