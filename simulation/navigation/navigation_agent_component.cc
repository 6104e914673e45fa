#include "simulation/navigation/navigation_agent_component.h"

#include "simulation/combat/description_writer.h"

namespace game {

ComponentDescription NavigationAgentComponent::GetDescription(int32_t unitLevel, int32_t statBitfield) const {
  DescriptionWriter writer(unitLevel, statBitfield);
  writer.AddNumber(SpeedStat, "unitinspector_stat_speed", Speed(), Speed(), "0.#");
  return writer.Description();
}

}  // namespace game
