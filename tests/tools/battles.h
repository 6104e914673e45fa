// The battles that play themselves, from the sources of the game data.
#pragma once

#include "tests/project_folders.h"
#include "tools/battle.h"
#include "tools/battle_planner.h"
#include "tools/content.h"
#include "tools/yaml_reader.h"

namespace game {

inline const std::filesystem::path CONTENT = SourceFolder() / "content";

inline core::BattlePlans ReadPlans() {
  core::BattlePlans plans;
  ReadYaml(CONTENT / "battle_plans.yaml", &plans);
  return plans;
}

inline core::BattleRecord PlayPlan(const BattleData& data, const core::BattlePlan& plan) {
  RecordedMatch battle(data, BeginRecord(plan, 1));
  BattlePlanner planner(plan, battle.Match());
  battle.Play([&] { return planner.NextInput(); });
  return battle.Record();
}

}  // namespace game
