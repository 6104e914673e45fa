#include "master_data/documents.h"

#include <memory>

#include "base/files.h"
#include "master_data/yaml_reader.h"
#include "simulation/configuration/document.h"
#include "simulation/entities/any_utils.h"

namespace game {
namespace {

std::filesystem::path GetMainSource(const std::filesystem::path& folder, const Document& document) {
  return folder / (document.Name + ".yaml");
}

}  // namespace

void ReadDocuments(const std::filesystem::path& folder, const Documents& documents) {
  for (const Document& document : documents) {
    ReadDocument(document.Name, ReadFile(folder / document.FileName()), document.Content);
  }
}

void WriteDocuments(const std::filesystem::path& folder, const Documents& documents) {
  std::filesystem::create_directories(folder);
  for (const Document& document : documents) {
    WriteFile(folder / document.FileName(), ProtoUtils::ToBytes(*document.Content));
  }
}

std::vector<std::filesystem::path> ListSources(const std::filesystem::path& folder, const Document& document) {
  std::vector<std::filesystem::path> files = ListFiles(folder / document.Name);
  std::erase_if(files, [](const std::filesystem::path& file) { return file.extension() != ".yaml"; });
  if (std::filesystem::exists(GetMainSource(folder, document))) files.push_back(GetMainSource(folder, document));
  return files;
}

SourceLines ReadSources(const std::filesystem::path& folder, const Documents& documents) {
  SourceLines lines;
  for (const Document& document : documents) {
    const std::vector<std::filesystem::path> files = ListSources(folder, document);
    // Findings about a document without sources point to the file that the designer has to create.
    const std::filesystem::path first = files.empty() ? GetMainSource(folder, document) : files.front();
    lines.Set(document.Name, {std::make_shared<const std::string>(first.string()), 1});
    for (const std::filesystem::path& file : files) ReadYaml(LoadYaml(file), document.Content, document.Name, &lines);
  }
  return lines;
}

}  // namespace game
