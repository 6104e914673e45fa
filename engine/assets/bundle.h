#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "base/yaml.h"
#include "engine/assets/bundle_file.h"
#include "engine/assets/described_object.h"
#include "engine/scene/caster.h"

namespace game {

class Assets;

/// Work on assets that is done at the start of a later frame.
struct AssetRequest {
  bool IsDone = false;
  Ref<DescribedObject> Result;  // of a load; empty if the asset is missing or broken
};

/// A set of assets: those that are packaged with the application, or those of one bundle file. Each is loaded when it
/// is first asked for, and stays until `Assets::UnloadUnused` finds that nothing refers to it.
class Bundle final : public Object {
 public:
  /// An asset of some bundle.
  struct Location {
    Bundle* Holder;
    std::string Name;
  };

  Bundle(Assets& assets, const AssetIndex& files);

  /// The asset of that name: its path, where the extension or all folders may be left out. `T` is the class of a data
  /// asset, `SceneObject` for a template, or a component on a template's root.
  /// Empty if there is no such asset. Throws if it has mistakes or is of another class.
  template <class T>
  Ref<T> Load(std::string_view name) {
    DescribedObject* asset = Load(name, Caster::To<T>(), typeid(T));
    return asset ? Ref<T>(asset, static_cast<T*>(Caster::To<T>().Cast(asset))) : nullptr;
  }
  /// Loads one requested asset in each frame, and logs what `Load` would throw.
  std::shared_ptr<const AssetRequest> LoadAsync(std::string name);

  /// Closes the bundle and destroys all its assets, even those in use. Copies of its templates stay.
  void Unload();

  const AssetIndex& Files() const { return files_; }

  // For reading assets.

  Assets& GetAssets() const { return assets_; }
  std::string ReadBytes(const std::string& name) const { return files_.at(name).Read(); }
  /// Finds the file that a line of an asset names: beside that asset, else from the top folder. It looks in this
  /// bundle, then in the other open ones, then among the packaged assets. Fails at that line if there is none.
  Location Locate(std::string_view name, const SourceLine& writtenAt);
  DescribedObject* LoadReferenced(std::string_view name, const SourceLine& writtenAt);

 private:
  friend class Assets;

  DescribedObject* Load(std::string_view name, Caster& wanted, const std::type_info& wantedType);
  /// The files that the name can mean, best first.
  std::vector<const std::string*> CompleteName(std::string_view name) const;
  DescribedObject* LoadFile(const std::string& name);
  void UnloadFile(const std::string& name);
  void UnloadAllFiles();

  Assets& assets_;
  AssetIndex files_;
  std::map<std::string, DescribedObject*, std::less<>> loaded_;  // it owns them
};

}  // namespace game
