#include "simulation/navigation/target_finder_components.h"

#include <algorithm>

#include "simulation/entities/description_writer.h"
#include "simulation/navigation/target.h"

namespace game {

class IUnit;
class QuantumGateComponent;
class TechComponent;

namespace {

bool AskFor(const BaseTargetFinder::TargetList& targets, const ComponentType& type) {
  return std::ranges::any_of(targets, [&](const core::Target& target) {
    return std::ranges::any_of(target.requirements(), [&](const core::TargetRequirement& requirement) {
      return GetComponentType(requirement) == &type;
    });
  });
}

/// The key of the text that tells players whom the finder looks for.
std::string AttackTargetTerm(const BaseTargetFinder& finder) {
  const BaseTargetFinder::TargetList& targets = finder.Targets();
  const bool isFriendly = finder.FactionType() == core::Friendlies;
  if (AskFor(targets, component_type<IUnit>)) {
    return isFriendly ? "unitinspector_stat_attacktarget_friendly_units" : "unitinspector_stat_attacktarget_ground";
  }
  if (AskFor(targets, component_type<TechComponent>)) {
    return isFriendly ? "unitinspector_stat_attacktarget_friendly_mechanical"
                      : "unitinspector_stat_attacktarget_mechanical";
  }
  if (AskFor(targets, component_type<QuantumGateComponent>)) return "unitinspector_stat_attacktarget_gate";
  return "unitinspector_stat_attacktarget_ground";
}

}  // namespace

void BaseTargetFinder::Describe(DescriptionWriter* writer) const {
  writer->AddText(ComponentStats::AttackTarget, "unitinspector_stat_attacktarget", AttackTargetTerm(*this));
}

}  // namespace game
