#pragma once

#include <memory>
#include <string>
#include <vector>

#include "schemas/sieges.pb.h"
#include "simulation/entities/entity.h"

namespace game {

/// All sets of objectives that matches can be played with. A set is an entity whose components are objectives. It is
/// only read; each player of a match gets a copy.
class ObjectiveLibrary {
 public:
  explicit ObjectiveLibrary(const core::ObjectiveLibrary& stored);

  /// Of several sets with one id the first. It is an error if there is none.
  const Entity& GetObjectiveSet(const std::string& id) const;

 private:
  std::vector<std::unique_ptr<Entity>> objectiveSets_;
};

}  // namespace game
