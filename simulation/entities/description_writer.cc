#include "simulation/entities/description_writer.h"

#include "simulation/math/stored_fixed.h"
#include "simulation/units/level_component.h"

namespace game {

void DescriptionWriter::AddNumber(int32_t stat, const std::string& term, Fixed value, Fixed nextValue,
                                  const std::string& format, const std::string& unit) {
  ComponentStatFixed row;
  row.NameTerm = term;
  row.DescriptionTerm = term + "_description";
  row.Value = value;
  row.NextValue = nextValue;
  row.ValueFormat = format;
  row.ValueUnitFormat = unit;
  Add(stat, row);
}

void DescriptionWriter::AddNumber(int32_t stat, const std::string& term,
                                  const google::protobuf::RepeatedPtrField<core::SFixed>& values,
                                  const std::string& format, const std::string& unit) {
  AddNumber(stat, term, LevelComponent::GetValueForLevel(values, unitLevel_),
            LevelComponent::GetValueForLevel(values, unitLevel_ + 1), format, unit);
}

void DescriptionWriter::AddText(int32_t stat, const std::string& term, const std::string& value) {
  ComponentStatText row;
  row.NameTerm = term;
  row.DescriptionTerm = term + "_description";
  row.Value = value;
  Add(stat, row);
}

void DescriptionWriter::AddComponent(int32_t stat, std::shared_ptr<const Component> component) {
  ComponentStatComponent row;
  row.Value = std::move(component);
  row.OwnerLevel = unitLevel_;
  Add(stat, row);
}

void DescriptionWriter::AddEntity(int32_t stat, const std::string& id, const std::string& term) {
  ComponentStatEntity row;
  row.NameTerm = term;
  if (!term.empty()) row.DescriptionTerm = term + "_description";
  row.Value = id;
  Add(stat, row);
}

void DescriptionWriter::Add(int32_t stat, ComponentStat row) {
  if (statBitfield_ & stat) description_.ComponentStats.push_back(std::move(row));
}

}  // namespace game
