#pragma once

#include <memory>
#include <stdexcept>
#include <string>
#include <unordered_map>
#include <vector>

#include "schemas/entities.pb.h"
#include "simulation/entities/data_check.h"
#include "simulation/entities/entity_set.h"

namespace game {

class MissingBlueprintException : public std::runtime_error {
 public:
  explicit MissingBlueprintException(const std::string& id)
      : std::runtime_error("Blueprint " + id + " is missing"), BlueprintID(id) {}

  const std::string BlueprintID;
};

/// All blueprints that a match can spawn. The constructor validates and unpacks them. Afterwards the library is
/// read-only, so several matches and the UI can share it. It must outlive them.
class EntityLibrary final : public IReadOnlyEntitySet {
 public:
  /// Throws DataError if the blueprints are invalid.
  explicit EntityLibrary(const core::EntityLibrary& stored);

  /// The warnings from validation.
  const std::vector<DataFinding>& Advice() const { return advice_; }

  /// If several blueprints share the id, returns the last.
  Entity* Get(std::string_view id) const override;

  Entity* Next(size_t* position) const override;
  int Version() const override { return 0; }

 private:
  std::vector<std::unique_ptr<Entity>> entities_;
  std::unordered_map<std::string_view, Entity*> byId_;
  std::vector<DataFinding> advice_;
};

}  // namespace game
