#include "tools/content.h"

#include <algorithm>
#include <fstream>
#include <iterator>
#include <stdexcept>
#include <vector>

#include "simulation/configuration/document.h"
#include "simulation/entities/any_utils.h"
#include "tools/yaml_reader.h"

namespace game {
namespace {

namespace fs = std::filesystem;

template <class Data, class Visitor>
void ForEachDocument(Data* data, Visitor visit) {
  visit("game", &data->game);
  visit("entities", &data->entities);
  visit("sieges", &data->sieges);
  visit("objectives", &data->objectives);
  visit("campaigns", &data->campaigns);
  visit("keys", &data->keys);
  visit("alliance", &data->alliance);
  visit("scheduledEvents", &data->scheduledEvents);
  visit("qualityProfiles", &data->qualityProfiles);
}

std::vector<fs::path> GetSources(const fs::path& folder, const std::string& name) {
  std::vector<fs::path> files;
  if (fs::exists(folder / (name + ".yaml"))) files.push_back(folder / (name + ".yaml"));
  if (fs::is_directory(folder / name)) {
    for (const auto& entry : fs::recursive_directory_iterator(folder / name)) {
      if (entry.path().extension() == ".yaml") files.push_back(entry.path());
    }
  }
  std::ranges::sort(files);  // a folder has no order of its own
  return files;
}

fs::path GetPath(const fs::path& folder, const std::string& name) { return folder / (name + ".config"); }

}  // namespace

GameData ReadSources(const fs::path& folder) {
  GameData data;
  ForEachDocument(&data, [&](const std::string& name, google::protobuf::Message* document) {
    for (const fs::path& file : GetSources(folder, name)) ReadYaml(file, document);
  });
  return data;
}

void WriteDocuments(const GameData& data, const fs::path& folder) {
  fs::create_directories(folder);
  ForEachDocument(&data, [&](const std::string& name, const google::protobuf::Message* document) {
    std::ofstream file(GetPath(folder, name), std::ios::binary);
    file << ProtoUtils::ToBytes(*document);
    if (!file.flush()) throw std::runtime_error("Can't write " + GetPath(folder, name).string());
  });
}

GameData ReadDocuments(const fs::path& folder) {
  GameData data;
  ForEachDocument(&data, [&](const std::string& name, google::protobuf::Message* document) {
    std::ifstream file(GetPath(folder, name), std::ios::binary);
    if (!file) throw std::runtime_error("Can't read " + GetPath(folder, name).string());
    ReadDocument(name, std::string(std::istreambuf_iterator(file), {}), document);
  });
  return data;
}

}  // namespace game
