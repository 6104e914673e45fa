#include "simulation/combat/area_targetter_component.h"

#include "simulation/entities/description_writer.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/math/stored_fixed.h"

namespace game {
namespace {

std::string TargetAreaTerm(core::FactionFilter faction) {
  switch (faction) {
    case core::Friendly:
      return "unitinspector_stat_areatarget_friendly";
    case core::Opponent:
      return "unitinspector_stat_areatarget_opponent";
    default:
      return "unitinspector_stat_areatarget_all";
  }
}

}  // namespace

Fixed AreaTargetterComponent::GetRadius(int32_t level) const {
  const Fixed radius = LevelComponent::GetValueForLevel(Stored().sradius(), level);
  return Owner() ? radius * GetUniformScale(Owner()) : radius;
}

void AreaTargetterComponent::Describe(DescriptionWriter* writer) const {
  writer->AddNumber(ComponentStats::Radius, "unitinspector_stat_radius", Stored().sradius(), "0.##");
  writer->AddText(ComponentStats::TargetArea, "unitinspector_stat_areatarget", TargetAreaTerm(Stored().faction()));
}

}  // namespace game
