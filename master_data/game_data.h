#pragma once

#include <filesystem>
#include <vector>

#include "master_data/documents.h"
#include "schemas/alliance_config.pb.h"
#include "schemas/campaigns.pb.h"
#include "schemas/configuration.pb.h"
#include "schemas/economy.pb.h"
#include "schemas/entities.pb.h"
#include "schemas/login_rewards.pb.h"
#include "schemas/quality_profiles.pb.h"
#include "schemas/reward_keys.pb.h"
#include "schemas/sieges.pb.h"
#include "schemas/store_config.pb.h"
#include "simulation/entities/data_check.h"

namespace game {

/// The documents that battles and campaigns are made from.
struct GameData {
  core::GameConfig game;
  core::EntityLibrary entities;
  core::ZozizLibrary sieges;
  core::ObjectiveLibrary objectives;
  core::CampaignLibrary campaigns;
  core::KeysConfig keys;
  client::LoginRewardsConfig loginRewards;
  core::EconomyConfig economy;
  core::StoreConfig store;
  core::AllianceConfig alliance;
  core::ScheduledEvents scheduledEvents;
  core::DeviceQualityProfiles qualityProfiles;

  Documents AllDocuments() {
    return {
        {"game", &game},
        {"entities", &entities},
        {"sieges", &sieges},
        {"objectives", &objectives},
        {"campaigns", &campaigns},
        {"keys", &keys},
        {"loginrewards", &loginRewards},
        {"economy", &economy},
        {"store", &store},
        {"alliance", &alliance},
        {"scheduledEvents", &scheduledEvents},
        {"qualityProfiles", &qualityProfiles},
    };
  }
};

/// Reads the built documents in a folder.
GameData ReadGameData(const std::filesystem::path& folder);
/// Reads their YAML sources instead.
GameData ReadGameDataSources(const std::filesystem::path& folder);

/// Validates each document, and the references between them.
std::vector<DataFinding> CheckGameData(const GameData& data);

}  // namespace game
