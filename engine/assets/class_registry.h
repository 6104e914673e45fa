#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/assets/file_kind.h"
#include "engine/core/object.h"
#include "engine/scene/transform.h"

namespace game {

/// The classes that YAML files can name. Each library has a function that registers its own, because self-registering
/// statics vanish from static libraries.
class ClassRegistry {
 public:
  enum class Kind { Transform, Component, Asset };
  struct Entry {
    const ClassInfo* Class;
    Kind Is;
  };

  /// Starts with the engine's classes.
  ClassRegistry();

  /// YAML files use the class's own name. Only an instance of a C++ template needs one, even if it has an alias:
  /// `classes.Register<GatedButton<WhyNoStore>>("StoreButton");`
  template <class T>
  void Register(std::string name = GetClassName(typeid(T))) {
    static_assert(std::is_base_of_v<SceneComponent, T> || std::is_base_of_v<Asset, T>);
    const Kind kind = std::is_base_of_v<Transform, T> ? Kind::Transform
                      : std::is_base_of_v<Asset, T>   ? Kind::Asset
                                                      : Kind::Component;
    Add(std::move(name), {&ClassInfo::Of<T>(), kind});
  }

  /// Null if no class has that name.
  const Entry* Find(std::string_view name) const;
  const std::map<std::string, Entry, std::less<>>& All() const { return classes_; }

  void RegisterFileKind(FileKind kind) { fileKinds_.push_back(kind); }
  /// Null for YAML, and for what is loaded as a `TextAsset`.
  const FileKind* FindFileKind(std::string_view assetName) const;
  /// "panel.svg" for "panel.svg.png".
  std::string_view GetAssetName(std::string_view builtFile) const;

 private:
  void Add(std::string name, Entry entry);

  std::map<std::string, Entry, std::less<>> classes_;
  std::vector<FileKind> fileKinds_;
};

}  // namespace game
