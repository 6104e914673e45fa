#include "client/app/client_content.h"

#include <fmt/format.h>

#include <map>
#include <ostream>

#include "base/files.h"
#include "client/app/client_setup.h"
#include "client/app/tutorial_check.h"
#include "client/flow/flow_source.h"
#include "client/flow/registries.h"
#include "engine/app/app.h"
#include "engine/assets/asset_check.h"
#include "engine/localization/translation_check.h"
#include "engine/localization/translation_file.h"
#include "schemas/client/resources.pb.h"
#include "simulation/entities/any_utils.h"

namespace game {
namespace {

std::vector<std::filesystem::path> ListFilesOfType(const std::filesystem::path& folder, std::string_view extension) {
  std::vector<std::filesystem::path> files = ListFiles(folder);
  std::erase_if(files, [&](const auto& file) {
    return file.extension() != extension || file.filename().string().starts_with('.');
  });
  return files;
}

/// Makes one table of all. They must start with the same line, and have no term in common.
std::string JoinTranslations(const std::filesystem::path& folder, std::vector<std::string>* mistakes) {
  std::string table;
  std::map<std::string, SourceLine> lineOfTerm;
  for (const std::filesystem::path& file : ListFilesOfType(folder, ".csv")) {
    std::string text = ReadFile(file);
    if (!text.ends_with('\n')) text += '\n';
    const std::string header = text.substr(0, text.find('\n') + 1);
    if (table.empty()) table = header;
    if (!table.starts_with(header)) mistakes->push_back(file.string() + ":1: the other tables start with another line");
    table += text.substr(header.size());

    const std::vector<std::string> findings = CheckTranslations(text, file.string());
    mistakes->insert(mistakes->end(), findings.begin(), findings.end());
    if (!findings.empty()) continue;
    for (const TranslationFile::Row& row : TranslationFile::Parse(text, file.string()).Rows) {
      const auto [first, isNew] = lineOfTerm.emplace(row.Term, row.Start);
      if (isNew) continue;
      mistakes->push_back(
          fmt::format("{}: '{}' is already defined in {}", row.Start.ToString(), row.Term, first->second.ToString()));
    }
  }
  return table;
}

}  // namespace

std::string MakeCatalogue(Assets& assets) {
  ResourceManager catalogue;
  for (const auto& [name, range] : assets.Packaged().Files()) {
    ResourceManagerItem& item = *catalogue.add_items();
    item.set_uid(name);
    item.add_variations()->add_lods()->set_url("Resources/" + name);
  }
  return ProtoUtils::ToBytes(catalogue);
}

std::vector<YamlNode> LoadFlowSources(const std::filesystem::path& folder) {
  std::vector<YamlNode> sources;
  for (const std::filesystem::path& file : ListFilesOfType(folder, ".yaml")) sources.push_back(LoadYaml(file));
  return sources;
}

bool BuildClientContent(const std::filesystem::path& sources, const std::filesystem::path& output,
                        std::ostream& report) {
  const auto reportAll = [&](const std::vector<std::string>& findings, const std::string& prefix) {
    for (const std::string& finding : findings) report << prefix << finding << '\n';
    return !findings.empty();
  };

  std::vector<std::string> mistakes;
  const std::string table = JoinTranslations(sources / "translations", &mistakes);
  if (reportAll(mistakes, "error: ")) return false;
  Translations translations;
  translations.ImportCsv(table, "localization.csv");

  AppOptions options;
  const FlowBehaviours behaviours = SetUpClient(options);
  const AssetIndex files = IndexFolder(output / "assets");
  if (reportAll(CheckAssets(files, options.Classes, translations), "error: " + (sources / "assets/").string())) {
    return false;
  }
  if (reportAll(CheckTutorialReferences(sources), "error: ")) return false;

  Assets assets(options.Classes, files);
  const BuiltFlow flow = BuildFlow(LoadFlowSources(sources / "flow"), behaviours, &assets);
  reportAll(flow.Warnings, "warning: ");
  WriteFile(output / "flow.config", ProtoUtils::ToBytes(flow.Definition));
  WriteFile(output / "resources.config", MakeCatalogue(assets));
  WriteFile(output / "localization.csv", table);
  return true;
}

}  // namespace game
