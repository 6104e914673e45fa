#include "simulation/abilities/add_component_on_hit_component.h"

#include "simulation/abilities/component_filter.h"
#include "simulation/abilities/given_component.h"
#include "simulation/entities/data_check.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

void AddComponentOnHitComponent::Check(DataCheck* check) const {
  check->AdviseTypeName("sComponentFilter", Stored().scomponentfilter());
  RequireGivenComponent(check, "sValue", Stored().svalue());
}

void AddComponentOnHitComponent::OnImpact(IDamageDealer*, const ImpactData& data) {
  for (const EntityImpactData& hit : data.Targets) {
    if (!PassesComponentFilter(hit.Target, Stored().scomponentfilter())) continue;
    const auto component = UnpackGivenComponent(Stored().svalue(), "AddComponentOnHitComponent");
    hit.Target->AddComponentClone(*component, [this](Component* given) {
      SetLevelOfGiven(given, GetRuntimeLevel(Owner()));
      SetSourceOfGiven(given, Owner());
    });
  }
}

void AddComponentOnHitComponent::Describe(DescriptionWriter* writer) const {
  DescribeGivenComponent(writer, 1, Stored().svalue());
}

}  // namespace game
