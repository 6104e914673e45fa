#pragma once

#include <cstdint>

#include "schemas/protocol/campaign_progress.pb.h"

namespace game {

/// What a tap on a difficulty chooses.
struct DifficultySelectionData {
  int32_t CampaignId = 0;  // or that of the event
  int32_t DifficultyIndex = 0;
  int32_t ProgressIndex = 0;  // the position of a running event in the player's progress
  bool operator==(const DifficultySelectionData&) const = default;
};

/// One difficulty of a campaign or event, as its button shows it.
struct CampaignDifficultyData {
  dtos::inventory::DifficultyState State = dtos::inventory::LOCKED;
  bool IsNew = false;
  DifficultySelectionData SelectionData;
  // The recommended levels of units. They are those of the campaign's asset.
  int32_t MinLevel = 0;
  int32_t MaxLevel = 0;
  int32_t CurrentZoziz = 0;  // the next siege, counted from 0
  int32_t MaxSieges = 0;
  bool operator==(const CampaignDifficultyData&) const = default;
};

}  // namespace game
