#include "simulation/entities/component_description.h"

#include <gmock/gmock.h>

#include "simulation/units/level_component.h"

namespace game {
namespace {

TEST(ComponentStat, HasATextForLogs) {
  const auto level = std::make_shared<LevelComponent>();
  level->SetLevel(7);
  const ComponentStatBase terms{"a", "b"};
  const std::pair<ComponentStat, const char*> cases[] = {
      {ComponentStatInt{terms, 1500, 20, "N0", ""}, "Value: 1,500, NextValue: 20"},
      {ComponentStatFixed{terms, Fixed(0.125), 2, "0.#%", ""}, "Value: 12.5%, NextValue: 200%"},
      {ComponentStatFixed{terms, Fixed(0.125), 2, "", ""}, "Value: 0.125, NextValue: 2"},
      {ComponentStatText{terms, "c"}, "Value: c"},
      {ComponentStatEntity{terms, "knight"}, "Value: knight"},
      {ComponentStatComponent{terms, level, 1000}, "Value: {\"sLevel\":7}, OwnerLevel: 1,000"},
  };
  for (const auto& [stat, text] : cases)
    EXPECT_EQ(ToString(stat), std::string("NameTerm: a, DescriptionTerm: b, ") + text);
}

}  // namespace
}  // namespace game
