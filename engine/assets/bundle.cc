/*
 * Finds the files that a name can mean, loads each at most once while it stays in `loaded_`, and
 * destroys what it has loaded. Code asks by a name that may be shortened, while a reference in an
 * asset needs the full file name and may lead to another bundle. Both ways end in `LoadFile`,
 * which picks the loader by the file's name.
 */
#include "engine/assets/bundle.h"

#include <fmt/format.h>

#include <algorithm>
#include <filesystem>
#include <stdexcept>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/assets/asset_reader.h"
#include "engine/assets/assets.h"
#include "engine/scene/scene_object.h"

namespace game {

Bundle::Bundle(Assets& assets, const AssetIndex& files) : assets_(assets) {
  // A source file and its built form get the same asset name. The built path is the longer one and
  // sorts later, so it wins.
  for (const auto& [path, range] : files)
    files_.insert_or_assign(std::string(assets.Classes().GetAssetName(path)), range);
}

DescribedObject* Bundle::Load(std::string_view name, Caster& wanted, const std::type_info& wantedType) {
  const std::vector<const std::string*> files = CompleteName(name);
  if (files.empty()) return nullptr;
  // A file of the wrong class is passed over but stays loaded. One that throws ends the search.
  for (const std::string* file : files) {
    DescribedObject* asset = LoadFile(*file);
    if (wanted.Cast(asset)) return asset;
    if (const auto* root = dynamic_cast<SceneObject*>(asset)) {
      for (SceneComponent* component : root->Components()) {
        if (wanted.Cast(component)) return component;
      }
    }
  }
  throw std::runtime_error(fmt::format("[Bundle] The asset '{}' is no {}.", *files[0], GetClassName(wantedType)));
}

// For `card`, both `card.yaml` and `ui/card.yaml` fit, but the second only without its folder, so
// it is dropped. The pointers refer to keys of `files_`.
std::vector<const std::string*> Bundle::CompleteName(std::string_view name) const {
  if (const auto exact = files_.find(name); exact != files_.end()) return {&exact->first};
  const auto fits = [&](std::string_view path) { return path == name || path.substr(0, path.rfind('.')) == name; };
  std::vector<const std::string*> withFolders, withoutFolders;
  for (const auto& [path, range] : files_) {
    if (fits(path)) {
      withFolders.push_back(&path);
    } else if (fits(std::string_view(path).substr(path.rfind('/') + 1))) {
      withoutFolders.push_back(&path);
    }
  }
  std::vector<const std::string*> files = withFolders.empty() ? withoutFolders : withFolders;
  // A template or data asset usually has the name of the model or sound that it is built around.
  std::stable_partition(files.begin(), files.end(), [](const std::string* path) { return path->ends_with(".yaml"); });
  return files;
}

std::shared_ptr<const AssetRequest> Bundle::LoadAsync(std::string name) {
  // The request holds a `Ref` and tests it when it runs, since the bundle may be closed by then.
  return assets_.Enqueue([bundle = Ref<Bundle>(this), name = std::move(name)] {
    return bundle ? bundle->Load<DescribedObject>(name) : nullptr;
  });
}

void Bundle::Unload() {
  UnloadAllFiles();
  // This comes last, because it gives up the ownership of this bundle. The packaged bundle is not
  // in that list, so it stays open and can load its files again.
  assets_.Close(this);
}

Bundle::Location Bundle::Locate(std::string_view name, const SourceLine& writtenAt) {
  // In `ui/deck.yaml`, the name `../icons/a.png` becomes `icons/a.png`. This path is tried in all
  // bundles before the name is tried from the top folder.
  const std::filesystem::path beside = std::filesystem::path(*writtenAt.File).parent_path() / name;
  for (const std::string& path : {beside.lexically_normal().generic_string(), std::string(name)}) {
    if (Bundle* holder = files_.contains(path) ? this : assets_.FindHolder(path)) return {holder, path};
  }
  writtenAt.Fail(fmt::format("there is no asset '{}'", name));
}

DescribedObject* Bundle::LoadReferenced(std::string_view name, const SourceLine& writtenAt) {
  const Location file = Locate(name, writtenAt);
  return file.Holder->LoadFile(file.Name);
}

DescribedObject* Bundle::LoadFile(const std::string& name) {
  // This may be an asset whose fields are still being read, which is what ends a circle of
  // references.
  if (const auto known = loaded_.find(name); known != loaded_.end()) return known->second;
  const auto keep = [&](DescribedObject* loaded) {
    if (auto* asset = dynamic_cast<Asset*>(loaded)) asset->name_ = name;
    return loaded_[name] = loaded;
  };
  if (const FileKind* kind = assets_.Classes().FindFileKind(name)) {
    return keep(kind->Load({*this, name, ReadBytes(name)}).release());
  }
  if (!name.ends_with(".yaml")) {
    Owned<TextAsset> text = CreateAsset<TextAsset>();
    text->Text = ReadBytes(name);
    return keep(text.release());
  }

  AssetReader reader(*this, name);
  // It counts as loaded before its fields are read, because assets may refer to each other in a circle.
  keep(reader.Root());
  // If this throws, the file has already left `loaded_`, so a later request reads it afresh.
  assets_.Read(&reader, {this, name});
  return reader.Root();
}

void Bundle::UnloadFile(const std::string& name) {
  // The file must be loaded, as an empty node has no value to take.
  DescribedObject* asset = loaded_.extract(name).mapped();
  if (auto* root = dynamic_cast<SceneObject*>(asset)) {
    root->Discard();
  } else {
    Retire()(asset);
  }
}

// The name is copied because its key leaves the map, and each round starts at the beginning, so no
// iterator outlives a removal.
void Bundle::UnloadAllFiles() {
  while (!loaded_.empty()) UnloadFile(std::string(loaded_.begin()->first));
}

}  // namespace game
