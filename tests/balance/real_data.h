#pragma once

#include "master_data/battle.h"
#include "tests/project_folders.h"

namespace game {

/// The game's own, read once.
inline const BattleData& RealData() {
  static const BattleData data(ReadGameDataSources(SourceFolder() / "content"));
  return data;
}

}  // namespace game
