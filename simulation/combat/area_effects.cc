#include "simulation/combat/area_effects.h"

#include <algorithm>

#include "simulation/entities/description_writer.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/type_cache.h"

namespace game {

int32_t DamageOnAreaComponent::Shots() const { return std::max(1, GetValueForLevel(Owner(), Stored().sshots())); }

Fixed DamageOnAreaComponent::Power() const { return GetValueForLevel(Owner(), Stored().spower()); }

Fixed DamageOnAreaComponent::ArmorPiercing() const { return GetValueForLevel(Owner(), Stored().sarmorpiercing()); }

void DamageOnAreaComponent::Describe(DescriptionWriter* writer) const {
  writer->AddNumber(ComponentStats::Power, "unitinspector_stat_dps", Stored().spower(), "0.#");
  writer->AddNumber(ComponentStats::Piercing, "unitinspector_stat_piercing", Stored().sarmorpiercing(), "0.#%");
}

Fixed HealOnAreaComponent::Amount() const { return GetValueForLevel(Owner(), Stored().samount()); }

void HealOnAreaComponent::Describe(DescriptionWriter* writer) const {
  writer->AddNumber(ComponentStats::HealAmount, "Components/stat_healamout", Stored().samount(), "0.#");
}

Fixed AddComponentOnAreaComponent::Duration() const { return GetValueForLevel(Owner(), Stored().sduration()); }

void AddComponentOnAreaComponent::Describe(DescriptionWriter* writer) const {
  writer->AddNumber(ComponentStats::Duration, "Components/stat_duration", Stored().sduration(), "0.#",
                    "Components/statunit_time");
  if (value_) {
    std::string name(value_->Type().name);
    name.erase(0, name.rfind('.') + 1);
    for (char& letter : name) {
      if ('A' <= letter && letter <= 'Z') letter += 'a' - 'A';
    }
    ComponentStatText text;
    text.NameTerm = "Components/stat_component";
    text.Value = "Components/" + name;
    writer->Add(ComponentStats::ComponentValue, text);
    writer->AddComponent(ComponentStats::ComponentValue, value_.get());
  }
}

void AddComponentOnAreaComponent::Load() {
  value_ = nullptr;
  if (const ComponentType* type = TypeCache::GetPacked(Stored().svalue())) {
    value_ = type->create();
    value_->Parse(Stored().svalue().value());
  }
}

void AddComponentOnAreaComponent::CopyRuntime(const AddComponentOnAreaComponent& from) {
  if (from.value_) value_ = from.value_->Clone();
}

}  // namespace game
