#include <fmt/format.h>
#include <gmock/gmock.h>

#include <algorithm>
#include <sstream>

#include "master_data/battle.h"
#include "tests/project_folders.h"
#include "tests/temporary_folder.h"
#include "tools/content.h"

namespace game {
namespace {

/// A copy of the real sources that a test can break.
class ContentCopy {
 public:
  ContentCopy() {
    const std::filesystem::path original = SourceFolder() / "content";
    GameData data;
    Documents documents = data.AllDocuments();
    documents.push_back({"tutorial", nullptr});
    for (const Document& document : documents) {
      for (const auto& file : ListSources(original, document)) Write(file.lexically_relative(original), ReadFile(file));
    }
    std::filesystem::create_directories(Sources() / "assets/menus");
    // Only the names of the files in them matter.
    for (const char* folder : {"battle", "models", "menus/alliance", "menus/tutorial"}) {
      std::filesystem::create_directory_symlink(original / "assets" / folder, Sources() / "assets" / folder);
    }
  }

  std::filesystem::path Sources() const { return folder_.Path() / "sources"; }
  std::filesystem::path Output() const { return folder_.Path() / "output"; }
  void Write(const std::filesystem::path& name, std::string_view text) const { folder_.Write("sources" / name, text); }

  /// Replaces the first occurrence of a text in a file, and returns the "file:line" of it.
  std::string Replace(const std::string& name, const std::string& from, const std::string& to) const {
    std::string text = ReadFile(Sources() / name);
    const size_t offset = text.find(from);
    const auto line = std::ranges::count(text.substr(0, offset), '\n') + 1;
    Write(name, text.replace(offset, from.size(), to));
    return fmt::format("{}:{}", (Sources() / name).string(), line);
  }

  /// Returns the report.
  std::string Build() const {
    std::ostringstream report;
    const bool isBuilt = BuildContent(Sources(), Output(), report);
    EXPECT_EQ(isBuilt, report.str().find(": error: ") == std::string::npos);
    EXPECT_EQ(isBuilt, std::filesystem::exists(Output()));
    return report.str();
  }

 private:
  TemporaryFolder folder_;
};

TEST(BuildContentTest, BuildsTheRealContentWithoutFindings) {
  const ContentCopy content;
  EXPECT_EQ(content.Build(), "");
  EXPECT_EQ(BattleData(ReadGameData(content.Output())).Version(),
            BattleData(ReadGameDataSources(content.Sources())).Version());
}

TEST(BuildContentTest, NamesTheLineOfEachMistake) {
  struct Case {
    const char* File;
    const char* From;
    const char* To;
    const char* Finding;  // on the line of the change
  };
  const Case cases[] = {
      {"entities/rage.yaml", "sBlueprint: fighter", "sBlueprint: figther",
       "error: entities: 'berserker', Game.Core.InstanceComponent.sBlueprint: names 'figther', which isn't there"},
      {"entities/will.yaml", "sProjectile: verdict", "sProjectile: blot",
       "error: entities: 'judge', Game.Core.RangedUnitComponent.sProjectile: names 'blot'"},
      {"entities/will.yaml", "sExplosion: blow", "sExplosion: bowl",
       "error: entities: 'warden', Game.Core.MeleeUnitComponent.sExplosion: names 'bowl'"},
      {"entities/shots.yaml", "{sMaxFlightTime: 8", "{sExplosion: blats, sMaxFlightTime: 8",
       "error: entities: 'boulder', Game.Core.ProjectileComponent.sExplosion: names 'blats'"},
      // In a template, for the entries that are built on it.
      {"entities/fortress.yaml", "sExplosion: impact", "sExplosion: inpact",
       "error: entities: 'sentry', Game.Core.TurretComponent.sProjectileData.sExplosion: names 'inpact'"},
      {"entities/fortress.yaml", "impact, sMaxFlightTime: 4", "impact",
       "warning: sieges: 'grey_hold': 'turret_court', Game.Core.TurretComponent.sProjectileData.sMaxFlightTime: is "
       "missing"},
      {"entities/soldiers.yaml", "Game.Core.QuantumGateComponent", "Gate",
       "warning: entities: 'raiders', Game.Core.MeleeUnitTargetFinderComponent.sTargets[1].requirements[0]"},
      {"entities/rage.yaml", "sCatalystType: ember", "sCatalystType: amber",
       "warning: entities: 'berserker', Game.Core.RankUpComponent.sRequirements[0].sCatalystType: names 'amber'"},
      {"entities/catalysts.yaml", "sCatalystOwner: berserker", "sCatalystOwner: raiders",
       "warning: entities: 'ember', Game.Core.CatalystComponent.sCatalystOwner: names 'raiders', which has no ranks"},
      // Values.
      {"entities/rage.yaml", "sMaxDistance: 60", "sMaxDistance: 60000",
       "error: entities: 'bombard', Game.Core.ZozizEngineComponent.sAimGroupData.sMaxDistance: must be between 1 and"},
      {"entities/soldiers.yaml", "sRadius: 1.5, sWeight", "sRadius: 50000, sWeight",
       "error: entities: 'soldier', Game.Core.FlockMemberComponent.sRadius: must be between 0 and 20"},
      {"entities/will.yaml", "TauntComponent: {sRange: 5}",
       "RangedUnitComponent:", "error: entities: 'warden', Game.Core.RangedUnitComponent.sProjectileSpeed: is missing"},
      {"entities/spirit.yaml", "sSpeedScale: 0.5", "sSpeedScale: -1",
       "error: entities: 'geyser', Game.Core.AddComponentOnHitComponent, Game.Core.SlowedComponent.sSpeedScale[0]"},
      {"entities/rage.yaml", "BioComponent:", "SFixed: 1",
       "error: entities: 'berserker'.sComponents[11]: 'game.core.SFixed' is no component"},
      {"sieges/twin_gates.yaml", "[0, 0, -14]", "[0, 0, -1400]",
       "error: sieges: 'twin_gates': 'south_gate', Game.Core.TransformComponent.sPosition: must be between"},
      // Whole entries.
      {"entities/shots.yaml", "- uID: blow", "- {uID: ember}\n- uID: blow", "warning: entities: 'ember': has the id"},
      {"entities/shots.yaml", "- uID: blow",
       "- {uID: elite, sComponents: {InstanceComponent: {sBlueprint: raiders}, LevelComponent: }}\n- uID: blow",
       "warning: entities: 'elite': has a LevelComponent"},
      {"entities/shots.yaml", "- uID: blow", "- {uID: wish, sComponents: {PowerComponent: }}\n- uID: blow",
       "warning: entities: 'wish': is a power without a cooldown"},
      {"entities/shots.yaml", "- uID: blow",
       "- {uID: hill, sComponents: {NavigationBlockerComponent: , BoxColliderComponent: {sSize: [90, 1, 90]}}}\n- uID: "
       "blow",
       "error: entities: 'hill': is an obstacle as large as the battlefield"},
      // Graphics.
      {"entities/shots.yaml", "- uID: blow",
       "- {uID: elf, sComponents: {GraphicComponent: {sGraphic: elf.yaml}}}\n- uID: blow",
       "warning: entities: 'elf'.GraphicComponent.sGraphic: names 'elf.yaml', which isn't there"},
      {"entities/shots.yaml", "- uID: blow",
       "- {uID: elf, sComponents: {InventoryUnitComponent: {DeployAmount: 1}}}\n- uID: blow",
       "warning: entities: 'elf'.GraphicComponent.sGraphic: is missing"},
      // The other documents.
      {"sieges/rift_trial.yaml",
       "settings: &settings\n    deploymentArea: {sMaxAngle: 90, sMinRadius: 21, sMaxRadius: 32}",
       "settings: &settings", "error: sieges: 'rift_trial': settings.deploymentArea: is missing"},
      {"sieges/rift_trial.yaml", "sUnitId: leapers", "sUnitId: lepers", "warning: sieges: 'rift_trial': 'rift_rules'"},
      {"sieges/twin_gates.yaml", "sBlueprint: tower", "sBlueprint: towel",
       "error: sieges: 'twin_gates': 'south_tower'"},
      {"game.yaml", "sUnitPool:\n    - &rage [berserker, ", "sUnitPool:\n    - &rage [",
       "error: game: botSettings.eloTiers[0].sUnitPool: needs 2 heroes for an army of Rage, but has 1"},
      {"objectives.yaml", "STargetTime: 240", "STargetTime: 0", "warning: objectives: 'assault'"},
      {"campaigns.yaml", "sZozizID: rift_trial", "sZozizID: rift", "error: campaigns: arena 2, sieges[0].sZozizID"},
      {"campaigns.yaml", "key: wolves", "key: wolfs", "warning: campaigns: campaign 1"},
      {"tutorial.yaml", "sZozizIds: barrows", "sZozizIds: burrows", "warning: tutorial: 'focus'"},
      {"tutorial.yaml", "tutorial/store.svg", "tutorial/stare.svg", "warning: tutorial: 'store'.sTipImageReferences"},
      {"economy.yaml", "unitId: leapers", "unitId: lepers", "error: economy: newAccount.armies[0].slots[3].unitId"},
      {"alliance.yaml", "memberCountWidgetIncrement: 5", "memberCountWidgetIncrement: 0", "error: alliance: member"},
      {"alliance.yaml", "badges/tower.svg", "badges/towel.svg", "warning: alliance: 'tower'.SIcon: names no picture"},
  };
  for (const Case& mistake : cases) {
    const ContentCopy content;
    const std::string line = content.Replace(mistake.File, mistake.From, mistake.To);
    EXPECT_THAT(content.Build(), testing::HasSubstr(line + ": " + mistake.Finding));
  }
}

TEST(BuildContentTest, RefusesFilesThatBelongToNoDocument) {
  const ContentCopy content;
  for (const char* name :
       {"campaign.yaml", "entities/new.yml", "assets/a/b.yaml", "translations/en.yaml", "game.yaml~"}) {
    content.Write(name, "");
  }
  EXPECT_EQ(content.Build(), fmt::format("{0}/campaign.yaml:1: error: this file belongs to no document\n"
                                         "{0}/entities/new.yml:1: error: this file belongs to no document\n",
                                         content.Sources().string()));
}

}  // namespace
}  // namespace game
