#include "engine/assets/class_registry.h"

#include <fmt/format.h>

#include <stdexcept>

namespace game {

ClassRegistry::ClassRegistry() { Register<Transform>("Transform"); }

const ClassRegistry::Entry* ClassRegistry::Find(std::string_view name) const {
  const auto found = classes_.find(name);
  return found == classes_.end() ? nullptr : &found->second;
}

void ClassRegistry::Add(const char* name, Entry entry) {
  if (!classes_.emplace(name, entry).second) {
    throw std::logic_error(fmt::format("[ClassRegistry] '{}' is registered twice.", name));
  }
}

}  // namespace game
