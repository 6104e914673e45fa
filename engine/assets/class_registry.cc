/*
 * Maps the class names used in YAML files to their entries, and file extensions to their loaders.
 * The constructor registers the engine's own classes, and `Add` refuses unclear or repeated names,
 * so each name means one class.
 */
#include "engine/assets/class_registry.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "engine/assets/engine_classes.h"
#include "engine/unused/class_list.h"

namespace game {

ClassRegistry::ClassRegistry() {
  Register<Transform>();
  RegisterAnimationClasses(*this);
  RegisterAudioClasses(*this);
  RegisterCanvasClasses(*this);
  RegisterEffectClasses(*this);
  RegisterGraphicsClasses(*this);
  RegisterModelClasses(*this);
  RegisterTextClasses(*this);
  RegisterUnusedEngineClasses(*this);
  RegisterWidgetClasses(*this);
}

const FileKind* ClassRegistry::FindFileKind(std::string_view assetName) const {
  // If several extensions fit, the first one registered wins.
  const auto found =
      std::ranges::find_if(fileKinds_, [&](const FileKind& kind) { return assetName.ends_with(kind.Extension); });
  return found == fileKinds_.end() ? nullptr : &*found;
}

std::string_view ClassRegistry::GetAssetName(std::string_view builtFile) const {
  const std::string_view source = builtFile.substr(0, builtFile.rfind('.'));
  const FileKind* kind = FindFileKind(source);
  // With `.a` built into `.b`, `x.a.b` becomes `x.a`, while `x.b` stays as it is. The result is a
  // view into the argument.
  return kind && builtFile.substr(source.size()) == kind->BuiltExtension ? source : builtFile;
}

const ClassRegistry::Entry* ClassRegistry::Find(std::string_view name) const {
  const auto found = classes_.find(name);
  return found == classes_.end() ? nullptr : &found->second;
}

void ClassRegistry::Add(std::string name, Entry entry) {
  if (name.find('<') != std::string::npos)
    throw std::logic_error(fmt::format("[ClassRegistry] '{}' needs a name for YAML files.", name));
  // An existing entry is not overwritten, so the first registration stands even when this throws.
  const auto [place, isNew] = classes_.try_emplace(std::move(name), entry);
  if (!isNew) throw std::logic_error(fmt::format("[ClassRegistry] '{}' is registered twice.", place->first));
}

}  // namespace game
