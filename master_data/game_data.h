#pragma once

#include <vector>

#include "schemas/alliance_config.pb.h"
#include "schemas/campaigns.pb.h"
#include "schemas/configuration.pb.h"
#include "schemas/entities.pb.h"
#include "schemas/quality_profiles.pb.h"
#include "schemas/reward_keys.pb.h"
#include "schemas/sieges.pb.h"
#include "simulation/entities/data_check.h"

namespace game {

/// The documents that battles and campaigns are made from, under their names.
struct GameData {
  core::GameConfig game;
  core::EntityLibrary entities;
  core::ZozizLibrary sieges;
  core::ObjectiveLibrary objectives;
  core::CampaignLibrary campaigns;
  core::KeysConfig keys;
  core::AllianceConfig alliance;
  core::ScheduledEvents scheduledEvents;
  core::DeviceQualityProfiles qualityProfiles;
};

/// Finds whatever is wrong with the documents, alone and together.
std::vector<DataFinding> CheckGameData(const GameData& data);

}  // namespace game
