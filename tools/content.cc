#include "tools/content.h"

#include <fmt/format.h>

#include <algorithm>
#include <iterator>
#include <set>
#include <string>
#include <vector>

#include "base/files.h"
#include "master_data/campaigns.h"
#include "master_data/event_schedule.h"
#include "master_data/game_data.h"
#include "schemas/client/tutorial.pb.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"
#include "simulation/sieges/zoziz.h"

namespace game {
namespace {

namespace fs = std::filesystem;

/// Files and folders at the top of the content that other programs read and validate.
const std::set<fs::path> READ_ELSEWHERE = {"assets", "flow", "translations", "battle_plans.yaml", "CMakeLists.txt"};

/// Hidden files and backups, as editors and file managers leave them.
bool IsLeftover(const fs::path& file) {
  const std::string name = file.filename().string();
  return name.starts_with('.') || name.ends_with('~');
}

/// The files that nobody reads, most likely because their name is misspelt.
std::vector<fs::path> ListStrayFiles(const fs::path& sources, const Documents& documents) {
  std::set<fs::path> known;
  for (const Document& document : documents) {
    for (const fs::path& file : ListSources(sources, document)) known.insert(file);
  }
  std::vector<fs::path> files = ListFiles(sources);
  std::erase_if(files, [&](const fs::path& file) {
    return known.contains(file) || IsLeftover(file) ||
           READ_ELSEWHERE.contains(*file.lexically_relative(sources).begin());
  });
  return files;
}

constexpr const char* MISSING = "names '{}', which isn't there";

void CheckTips(const client::TutorialData& tutorial, const core::ZozizLibrary& maps, const fs::path& assets,
               DataCheck* check) {
  const auto checkList = [&](std::string_view field, const auto& tips) {
    for (int i = 0; i < tips.size(); ++i) {
      check->SetEntry("'" + tips[i].id() + "'", fmt::format("tutorial.{}[{}]", field, i));
      for (const std::string& map : tips[i].szozizids()) {
        check->Advise(GetZoziz(maps, map), "sZozizIds", fmt::format(MISSING, map));
      }
      for (const std::string& image : tips[i].stipimagereferences()) {
        check->Advise(fs::is_regular_file(assets / image), "sTipImageReferences", fmt::format(MISSING, image));
      }
    }
  };
  checkList("ingameTips", tutorial.ingametips());
  checkList("inspectionPhaseTips", tutorial.inspectionphasetips());
}

void CheckChapters(const client::TutorialData& tutorial, const core::CampaignLibrary& campaigns, DataCheck* check) {
  const auto& chapters = tutorial.tutorialchapters();
  const auto findChapter = [&](const std::string& id) {
    return std::ranges::find(chapters, id, &client::TutorialData::TutorialChapter::id);
  };
  std::set<std::string> stepIds;
  for (int i = 0; i < chapters.size(); ++i) {
    const client::TutorialData::TutorialChapter& chapter = chapters[i];
    check->SetEntry("'" + chapter.id() + "'", fmt::format("tutorial.tutorialChapters[{}]", i));
    check->Require(findChapter(chapter.id()) == chapters.begin() + i, "id", "has another chapter as well");
    check->Require(chapter.id().find(',') == std::string::npos, "id", "has a comma, which separates the saved ids");
    for (const std::string& other : chapter.chapterstomarkdone()) {
      check->Require(findChapter(other) != chapters.end(), "chaptersToMarkDone", fmt::format(MISSING, other));
    }
    const std::string& siege = chapter.donewithsiege();
    check->Require(siege.empty() || IsPve(campaigns, siege), "doneWithSiege", fmt::format(MISSING, siege));
    for (int j = 0; j < chapter.tutorialsteps_size(); ++j) {
      check->Require(stepIds.insert(chapter.tutorialsteps(j).id()).second, fmt::format("tutorialSteps[{}].id", j),
                     "has another step as well");
    }
  }
  check->SetEntry("", "tutorial");
  const std::string& training = tutorial.scombattrainingchapter();
  check->Require(findChapter(training) != chapters.end(), "sCombatTrainingChapter", fmt::format(MISSING, training));
  const std::string& wayBack = tutorial.sreturntomainmenuchapter();
  const auto isRestart = [](const client::TutorialData::TutorialStep& step) {
    return step.completetype() == client::TutorialData::RestartChapter;
  };
  const auto chapter = findChapter(wayBack);
  check->Require(wayBack.empty() || chapter != chapters.end(), "sReturnToMainMenuChapter",
                 fmt::format(MISSING, wayBack));
  check->Require(chapter == chapters.end() || std::ranges::any_of(chapter->tutorialsteps(), isRestart),
                 "sReturnToMainMenuChapter", "names a chapter that no step restarts, so it could be used only once");
}

std::vector<DataFinding> CheckTutorial(const client::TutorialData& tutorial, const GameData& data,
                                       const fs::path& assets) {
  DataCheck check("tutorial");
  CheckTips(tutorial, data.sieges, assets, &check);
  CheckChapters(tutorial, data.campaigns, &check);
  return check.Findings();
}

/// Warns of units that the client couldn't show. `CheckGameData` doesn't, because matches need no pictures.
std::vector<DataFinding> CheckGraphics(const EntityLibrary& blueprints, const fs::path& assets) {
  DataCheck check("entities");
  check.SetPlacesOfBlueprints(blueprints);
  for (const Entity* blueprint : blueprints) {
    check.SetEntry(*blueprint);
    const bool hasCard = GetDeployAmount(blueprint) > 0;
    const auto checkAsset = [&](const std::string& field, const std::string& name, bool isNeeded) {
      check.Advise(!name.empty() || !isNeeded, field, "is missing");
      check.Advise(name.empty() || fs::exists(assets / name), field,
                   fmt::format("names '{}', which isn't there", name));
    };
    checkAsset("GraphicComponent.sGraphic", GetGraphic(blueprint).value_or(""), hasCard);
    checkAsset("PreviewGraphicComponent.sPreviewGraphic", GetPreviewGraphic(blueprint).value_or(""),
               hasCard || IsPower(blueprint));
    checkAsset("GachaModelComponent.sModel", GetGachaModel(blueprint), hasCard);
    check.Advise(!GetIcon(blueprint).empty() || !hasCard, "IconComponent.sIcon", "is missing");
  }
  return check.Findings();
}

std::vector<DataFinding> CheckBadges(const core::AllianceConfig& alliances, const fs::path& assets) {
  DataCheck check("alliance");
  for (int i = 0; i < alliances.badges_size(); ++i) {
    const core::AllianceBadge& badge = alliances.badges(i);
    check.SetEntry("'" + badge.id() + "'", fmt::format("alliance.badges[{}]", i));
    check.Advise(fs::is_regular_file(assets / badge.sicon()), "SIcon", "names no picture");
  }
  return check.Findings();
}

void WriteDepfile(const fs::path& output, const Documents& documents) {
  std::string rule = "documents.d:";
  for (const Document& document : documents) rule += " " + document.FileName();
  WriteFile(output / "documents.d", rule + "\n");
}

}  // namespace

bool BuildContent(const fs::path& sources, const fs::path& output, std::ostream& report) {
  GameData data;
  client::TutorialData tutorial;
  Documents documents = data.AllDocuments();
  documents.push_back({"tutorial", &tutorial});

  bool hasErrors = false;
  for (const fs::path& file : ListStrayFiles(sources, documents)) {
    report << file.string() << ":1: error: this file belongs to no document\n";
    hasErrors = true;
  }
  const SourceLines lines = ReadSources(sources, documents);
  std::vector<DataFinding> findings = CheckGameData(data);
  std::ranges::move(CheckTutorial(tutorial, data, sources / "assets"), std::back_inserter(findings));
  std::ranges::move(CheckBadges(data.alliance, sources / "assets"), std::back_inserter(findings));
  if (std::ranges::none_of(findings, &DataFinding::IsError)) {
    std::ranges::move(CheckGraphics(EntityLibrary(data.entities), sources / "assets"), std::back_inserter(findings));
  }
  for (const DataFinding& finding : findings) {
    report << lines.Find(finding.Place).ToString() << (finding.IsError ? ": error: " : ": warning: ") << finding.Text
           << '\n';
    hasErrors |= finding.IsError;
  }
  if (hasErrors) return false;
  RepeatForTwelveYears(&data.scheduledEvents);
  WriteDocuments(output, documents);
  WriteDepfile(output, documents);
  return true;
}

}  // namespace game
