#include "simulation/combat/area_effects.h"

#include <algorithm>

#include "simulation/abilities/given_component.h"
#include "simulation/combat/area_targetter_component.h"
#include "simulation/combat/damage_data.h"
#include "simulation/entities/data_check.h"
#include "simulation/entities/description_writer.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/recorder.h"

namespace game {
namespace {

std::vector<Entity*> FindTargets(const Entity* area) {
  auto* targetter = area->TryGetComponent<AreaTargetterComponent>();
  return targetter ? targetter->RefreshTargets() : std::vector<Entity*>();
}

void AdviseTargetter(DataCheck* check) {
  check->Advise(check->Unit().HasComponent<AreaTargetterComponent>(), "",
                "needs an AreaTargetterComponent, or it finds nobody");
}

}  // namespace

int32_t DamageOnAreaComponent::Shots() const { return std::max(1, GetValueForLevel(Owner(), Stored().sshots())); }

Fixed DamageOnAreaComponent::Power() const { return GetValueForLevel(Owner(), Stored().spower()); }

Fixed DamageOnAreaComponent::ArmorPiercing() const { return GetValueForLevel(Owner(), Stored().sarmorpiercing()); }

void DamageOnAreaComponent::Check(DataCheck* check) const { AdviseTargetter(check); }

void DamageOnAreaComponent::Update() {
  if (isRecorded_) return;
  isRecorded_ = true;
  Fixed time = Recorder()->CurrentTime();
  for (int32_t remaining = Shots(); remaining > 0; --remaining) {
    time += Delay();
    Recorder()->Record(time, [this, isLast = remaining == 1] { Shoot(isLast); });
  }
}

void DamageOnAreaComponent::Shoot(bool isLast) {
  Entity* area = Owner();
  const DamageData damage{area, Power(), ArmorPiercing()};
  for (Entity* target : FindTargets(area)) TakeDamage(target, damage);
  if (isLast) area->DestroyComponent(this);
}

void DamageOnAreaComponent::Describe(DescriptionWriter* writer) const {
  // The row promises the damage of a second. A shot comes after each delay, but the last may come before it is over.
  const auto damagePerSecond = [this](int32_t level) {
    const Fixed power = LevelComponent::GetValueForLevel(Stored().spower(), level);
    const Fixed total = power * std::max(1, LevelComponent::GetValueForLevel(Stored().sshots(), level));
    return Delay() > 0 ? Fixed::Min(total, power / Delay()) : total;
  };
  writer->AddNumber(ComponentStats::Power, "unitinspector_stat_dps", damagePerSecond(writer->UnitLevel()),
                    damagePerSecond(writer->UnitLevel() + 1), "0.#");
  writer->AddNumber(ComponentStats::Piercing, "unitinspector_stat_piercing", Stored().sarmorpiercing(), "0.#%");
}

Fixed HealOnAreaComponent::Amount() const { return GetValueForLevel(Owner(), Stored().samount()); }

void HealOnAreaComponent::Check(DataCheck* check) const { AdviseTargetter(check); }

void HealOnAreaComponent::Update() {
  if (isRecorded_) return;
  isRecorded_ = true;
  Recorder()->Record(Recorder()->CurrentTime() + Delay(), [this] { HealTargets(); });
}

void HealOnAreaComponent::HealTargets() {
  for (Entity* target : FindTargets(Owner())) Heal(target, Amount());
  Owner()->DestroyComponent(this);
}

void HealOnAreaComponent::Describe(DescriptionWriter* writer) const {
  writer->AddNumber(ComponentStats::HealAmount, "Components/stat_healamout", Stored().samount(), "0.#");
}

Fixed AddComponentOnAreaComponent::Duration() const { return GetValueForLevel(Owner(), Stored().sduration()); }

void AddComponentOnAreaComponent::Check(DataCheck* check) const {
  AdviseTargetter(check);
  RequireGivenComponent(check, "sValue", Stored().svalue());
}

void AddComponentOnAreaComponent::Update() {
  Recorder()->Record(Recorder()->CurrentTime(), [this] { ServeTargets(); });
  ExpiringComponent::Update();
}

void AddComponentOnAreaComponent::ServeTargets() {
  auto* targetter = Owner()->TryGetComponent<AreaTargetterComponent>();
  if (!targetter) return;
  const std::vector<Entity*> targets = targetter->RefreshTargets();
  for (Entity* target : targets) {
    if (!addedComponents_.Find(target)) addedComponents_.Insert(target, AddComponent(target));
  }
  if (Stored().removeonexitarea()) TakeBackFromAllBut(targets);
}

Component* AddComponentOnAreaComponent::AddComponent(Entity* target) {
  const auto component = UnpackGivenComponent(Stored().svalue(), "AddComponentOnAreaComponent");
  return target->AddComponentClone(*component, [this](Component* given) {
    SetLevelOfGiven(given, GetRuntimeLevel(Owner()));
    SetSourceOfGiven(given, Owner());
  });
}

void AddComponentOnAreaComponent::TakeBackFromAllBut(const std::vector<Entity*>& targets) {
  size_t position = 0;
  while (const auto* entry = addedComponents_.Next(&position)) {
    const auto [entity, component] = *entry;
    if (std::ranges::find(targets, entity) != targets.end()) continue;
    entity->DestroyComponent(component);
    addedComponents_.Remove(entity);
  }
}

void AddComponentOnAreaComponent::Dispose() {
  SetSceneEntities(nullptr);
  if (Stored().removeondestroyed()) TakeBackFromAllBut({});
  addedComponents_.Clear();
}

void AddComponentOnAreaComponent::Describe(DescriptionWriter* writer) const {
  writer->AddNumber(ComponentStats::Duration, "Components/stat_duration", Stored().sduration(), "0.#",
                    "Components/statunit_time");
  DescribeGivenComponent(writer, ComponentStats::ComponentValue, Stored().svalue());
}

}  // namespace game
