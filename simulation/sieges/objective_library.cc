/*
 * Builds a frozen entity from each stored objective set up front, then finds sets by comparing IDs
 * one after another.
 */
#include "simulation/sieges/objective_library.h"

#include <fmt/format.h>

namespace game {

ObjectiveLibrary::ObjectiveLibrary(const core::ObjectiveLibrary& stored) {
  for (const core::Entity& set : stored.objectivesets()) {
    try {
      objectiveSets_.push_back(std::make_unique<Entity>(set));
      objectiveSets_.back()->Freeze();
    } catch (const std::exception& error) {
      // Adds the set's ID to the message. One set that fails to load makes the whole constructor
      // throw.
      throw std::runtime_error(fmt::format("{} (set '{}' of the document 'objectives')", error.what(), set.uid()));
    }
  }
}

const Entity& ObjectiveLibrary::GetObjectiveSet(const std::string& id) const {
  for (const auto& set : objectiveSets_) {
    if (set->UID() == id) return *set;
  }
  throw std::runtime_error("[ObjectiveLibrary] No objective-set found with id: " + id);
}

}  // namespace game
