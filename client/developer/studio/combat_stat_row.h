#pragma once

#include <string>

#include "engine/scene/scene_component.h"

namespace game {

class Label;
class ProfabHolder;

/// A row with the name of a stat, its value, and what the next level adds.
///
///     CombatStatRow:
///       labelProfab: Name           # its template has a `TextProfabSetting`
///       valueText: Value
///       nextLevelValueText: Next
class CombatStatRow final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  /// Without a value for the next level, that place is empty. With `localiseValues` both values are terms, for labels
  /// with a `DynamicLocalize`.
  void SetData(const std::string& statTerm, const std::string& value, const std::string& nextLevelValue,
               bool localiseValues);

 private:
  Ref<ProfabHolder> labelProfab_;
  Ref<Label> valueText_;
  Ref<Label> nextLevelValueText_;
};

}  // namespace game
