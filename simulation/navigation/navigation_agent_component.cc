#include "simulation/navigation/navigation_agent_component.h"

#include "simulation/entities/description_writer.h"

namespace game {

void NavigationAgentComponent::Describe(DescriptionWriter* writer) const {
  writer->AddNumber(ComponentStats::Speed, "unitinspector_stat_speed", Speed(), Speed(), "0.#");
}

}  // namespace game
