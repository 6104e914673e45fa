#pragma once

#include <cstdint>
#include <set>
#include <string_view>
#include <vector>

#include "client/toolkit/object_display.h"
#include "schemas/protocol/inventory.pb.h"
#include "schemas/protocol/rewards.pb.h"
#include "schemas/units.pb.h"

namespace game {

class Entity;
class LocalPlayerData;

/// A unit or a catalyst from a key.
struct RevealedUnit {
  Shared<Entity> Blueprint;
  /// Of a catalyst, that of its hero.
  core::House House = core::NoHouse;
  /// As the player had it just after this key.
  dtos::inventory::Unit Owned;
  int32_t Count = 0;
  /// The player had none before. Never for a catalyst.
  bool IsNew = false;
};

/// The hero that needs the catalyst for their ranks. Null for anything else.
Shared<Entity> GetCatalystOwner(const Shared<Entity>& catalyst);

/// What a key gave, compared with what the player had before.
struct KeyContents {
  using Reward = dtos::inventory::GachaReward;

  /// The player's data has the contents of all keys that were opened together, so the later ones are taken out again.
  /// Units that the game data or the player's data lacks are logged and left out.
  KeyContents(const LocalPlayerData& player, const Reward& reward, const std::vector<Reward>& laterRewards);

  /// New units first and catalysts last, and within each group the rarest last.
  std::vector<RevealedUnit> Units;
  std::set<core::House> HousesBefore;
};

}  // namespace game
