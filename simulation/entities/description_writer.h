#pragma once

#include <google/protobuf/repeated_ptr_field.h>

#include <memory>
#include <string>
#include <utility>

#include "schemas/fixed.pb.h"
#include "simulation/entities/component_description.h"

namespace game {

/// Collects the stats that the unit inspector requested. A stat's description term is its name term followed by
/// "_description".
class DescriptionWriter {
 public:
  DescriptionWriter(int32_t unitLevel, int32_t statBitfield) : unitLevel_(unitLevel), statBitfield_(statBitfield) {}

  void AddNumber(int32_t stat, const std::string& term, Fixed value, Fixed nextValue, const std::string& format,
                 const std::string& unit = "");
  /// `values` has one entry for each level.
  void AddNumber(int32_t stat, const std::string& term, const google::protobuf::RepeatedPtrField<core::SFixed>& values,
                 const std::string& format, const std::string& unit = "");
  void AddText(int32_t stat, const std::string& term, const std::string& value);
  /// Adds a nested component, which provides its own description.
  void AddComponent(int32_t stat, std::shared_ptr<const Component> component);
  /// Adds another blueprint. See `ComponentStatEntity` for its term.
  void AddEntity(int32_t stat, const std::string& id, const std::string& term = "");
  void Add(int32_t stat, ComponentStat row);

  int32_t UnitLevel() const { return unitLevel_; }
  ComponentDescription Description() { return std::move(description_); }

 private:
  int32_t unitLevel_;
  int32_t statBitfield_;
  ComponentDescription description_;
};

}  // namespace game
