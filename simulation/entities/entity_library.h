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

/// The catalogue of blueprints: all that a match can spawn. It is checked and unpacked when it is made, and only read
/// from then on, so several matches and the screens can share it. It has to outlive them.
class EntityLibrary final : public IReadOnlyEntitySet {
 public:
  /// Throws DataError if no match could survive the blueprints.
  explicit EntityLibrary(const core::EntityLibrary& stored);

  /// What is odd about the blueprints all the same.
  const std::vector<DataFinding>& Advice() const { return advice_; }

  /// Of several blueprints with one id the last.
  Entity* Get(std::string_view id) const override;

  Entity* Next(size_t* position) const override;
  int Version() const override { return 0; }

 private:
  std::vector<std::unique_ptr<Entity>> entities_;
  std::unordered_map<std::string_view, Entity*> byId_;
  std::vector<DataFinding> advice_;
};

}  // namespace game
