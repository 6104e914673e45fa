#include "simulation/abilities/entity_spawner_component.h"

#include <fmt/format.h>

#include "simulation/entities/data_check.h"
#include "simulation/entities/description_writer.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/recorder.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/physics/transform_component.h"

namespace game {

Fixed EntitySpawnerComponent::Time(const SpawnWave& wave) {
  return wave.has_stime() ? ToFixed(wave.stime()) : Fixed::SmallNumber;
}

const EntitySpawnerComponent::SpawnWave* EntitySpawnerComponent::CurrentWave() const {
  return currentWaveIndex_ < Stored().waves_size() ? &Stored().waves(currentWaveIndex_) : nullptr;
}

void EntitySpawnerComponent::Check(DataCheck* check) const {
  for (int i = 0; i < Stored().waves_size(); ++i) {
    for (int j = 0; j < Stored().waves(i).unitspawns_size(); ++j) {
      const std::string& id = Stored().waves(i).unitspawns(j).sunitid();
      if (!id.empty()) check->RequireBlueprint(fmt::format("waves[{}].unitSpawns[{}].sUnitId", i, j), id);
    }
  }
}

void EntitySpawnerComponent::Update() {
  if (!CurrentWave()) {
    RemoveItself();
    return;
  }
  const Fixed now = Recorder()->CurrentTime();
  if (nextSpawnTime_ < 0) {
    RequireComponent<TransformComponent>(Owner());
    previousSpawnTime_ = now;
    nextSpawnTime_ = now + Time(*CurrentWave());
    Changed.Raise(this);
  }
  if (nextSpawnTime_ > Recorder()->FrameEndTime()) return;

  previousSpawnTime_ = Fixed::Max(now, nextSpawnTime_);
  Recorder()->Record(previousSpawnTime_, [this, wave = currentWaveIndex_] { Spawn(wave); });
  const bool isLast = currentWaveIndex_ + 1 == Stored().waves_size();
  if (!isLast || !Stored().repeatlastwave()) ++currentWaveIndex_;
  if (CurrentWave()) nextSpawnTime_ = previousSpawnTime_ + Time(*CurrentWave());
  Changed.Raise(this);
}

void EntitySpawnerComponent::GameEnded(const core::MatchResult&) { RemoveItself(); }

void EntitySpawnerComponent::Describe(DescriptionWriter* writer) const {
  if (Stored().waves().empty()) return;
  const SpawnWave& wave = *Stored().waves().rbegin();
  if (wave.unitspawns().empty()) return;
  writer->AddEntity(ComponentStats::Unit, wave.unitspawns(0).sunitid(), "Components/stat_spawnedunit");
  writer->AddNumber(ComponentStats::Interval, "Components/stat_spawninterval", Time(wave), Time(wave), "0.#",
                    "Components/statunit_time");
}

void EntitySpawnerComponent::Spawn(int wave) const {
  const Entity* owner = Owner();
  for (const auto& unit : Stored().waves(wave).unitspawns()) {
    if (unit.sunitid().empty()) continue;
    Spawner()->Spawn(unit.sunitid(), [&](Entity* spawned) {
      const Fixed3 position = TransformPoint(owner, ToFixed(Stored().sspawnoffset()));
      SetTransform(spawned, {position.X, 0, position.Z}, GetRotation(owner), GetScale(owner));
      InheritFaction(spawned, owner);
      SetRuntimeLevel(spawned, unit.level() > 0 ? unit.level() : GetRuntimeLevel(owner));
    });
  }
}

void EntitySpawnerComponent::RemoveItself() {
  Recorder()->Record(Recorder()->CurrentTime(), [this, owner = Owner()] { owner->DestroyComponent(this); });
}

void EntitySpawnerComponent::CopyRuntime(const EntitySpawnerComponent& from) {
  currentWaveIndex_ = from.currentWaveIndex_;
  previousSpawnTime_ = from.previousSpawnTime_;
  nextSpawnTime_ = from.nextSpawnTime_;
}

}  // namespace game
