#pragma once

#include <memory>
#include <string>
#include <vector>

#include "schemas/sieges.pb.h"
#include "simulation/entities/entity.h"

namespace game {

/// The read-only library of objective sets. A set is an entity whose components are objectives. Each player in a match
/// gets a copy.
class ObjectiveLibrary {
 public:
  explicit ObjectiveLibrary(const core::ObjectiveLibrary& stored);

  /// The first set with that id. Throws if there is no such set.
  const Entity& GetObjectiveSet(const std::string& id) const;

 private:
  std::vector<std::unique_ptr<Entity>> objectiveSets_;
};

}  // namespace game
