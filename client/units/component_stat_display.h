// The rows that tell what a unit can do. Each shows one stat of a component
// (simulation/entities/component_description.h).
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "client/toolkit/displays/collection_display.h"
#include "client/toolkit/displays/library_asset.h"
#include "engine/canvas/sprite.h"
#include "simulation/entities/component_description.h"

namespace game {

class ComponentStatCollectionDisplay;
class DynamicLocalize;
class Image;
class Tooltip;

/// Its id is the stat's name term, or an effect's, such as "Components/burningcomponent".
struct StatStyle : LibraryEntry<std::string> {
  void Describe(Fields& fields);

  Ref<Sprite> Icon;
};

class StatStyleLibrary final : public LibraryAsset<StatStyle> {};

/// Hides its object if the stat is 0 or empty. Each part is optional.
///
///     ComponentStatDisplay:
///       statName: Name
///       descriptionTooltip: Help
///       valueLabel: Value
///       nextLevelValueLabel: Next     # how much the next level adds
///       componentValue: Numbers       # the stats of an effect that the unit has on others
///       styles: styles/stats.yaml     # for the icon
///       icon: Icon
///       grown: [PlayDefault]          # the number counts up to its new value
class ComponentStatDisplay final : public BaseObjectDisplay<ComponentStat> {
 public:
  void Describe(Fields& fields) override;

 private:
  struct Number {
    double Value = 0;
    double NextValue = 0;
    bool IsInfinite = false;
    std::string Format;
    std::string Unit;
  };

  void OnDataChanged() override;
  void OnCreated() override;
  void ShowHead(const std::string& name, const std::string& description);
  void ShowNumber(const Number& number, bool hasNextLevel);
  void ShowText(const std::string& term);
  void ShowComponent(const ComponentStatComponent& stat);
  Routine CountTo(Number number, bool hasNextLevel);
  void WriteValue(const Number& number);
  void WriteNextLevel(const Number& number, bool hasNextLevel);

  Ref<DynamicLocalize> statName_;
  Ref<Tooltip> descriptionTooltip_;
  Ref<DynamicLocalize> valueLabel_;
  Ref<DynamicLocalize> nextLevelValueLabel_;
  Ref<ComponentStatCollectionDisplay> componentValue_;
  Ref<StatStyleLibrary> styles_;
  Ref<Image> icon_;
  WiredEvent<> grown_;

  std::optional<Number> shown_;
  RoutineHandle counting_;
};

/// A row for each stat.
///
///     ComponentStatCollectionDisplay: {elementTemplate: stat.yaml}
class ComponentStatCollectionDisplay final : public BaseObjectCollectionDisplay<ComponentStat> {
 public:
  /// While the same stats are listed, the rows stay and count to their new numbers.
  void ShowStats(std::vector<ComponentStat> stats);
};

}  // namespace game
