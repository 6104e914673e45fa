/*
 * Puts a siege map's special rules into effect on the first Update and uses isRecorded_ to ignore
 * later ones. Reinforcement waves and the cooldown rush are handed to the recorder as callbacks
 * for later match times, while the critical hit multiplier is set at once.
 */
#include "simulation/sieges/siege_behaviours.h"

#include <fmt/format.h>

#include "simulation/configuration/game_config.h"
#include "simulation/entities/data_check.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/faction_manager_interface.h"
#include "simulation/match/player_faction.h"
#include "simulation/match/recorder.h"
#include "simulation/math/rng.h"

namespace game {

void RandomGateSpawnBehaviour::Check(DataCheck* check) const {
  for (int i = 0; i < Waves().size(); ++i) {
    for (int j = 0; j < Waves()[i].randompool_size(); ++j) {
      const std::string& id = Waves()[i].randompool(j).sunitid();
      if (!id.empty()) check->RequireBlueprint(fmt::format("waves[{}].randomPool[{}].sUnitId", i, j), id);
    }
  }
}

void RandomGateSpawnBehaviour::Update() {
  if (isRecorded_) return;
  isRecorded_ = true;
  Fixed time;
  for (const SpawnWave& wave : Waves()) {
    if (wave.randompool_size() > 0) {
      const int32_t index = RNGUtils::RandomBetween(*Random(), 0, wave.randompool_size());
      const auto* spawn = &wave.randompool(index);
      // The callback keeps a pointer into the stored waves, so those must stay unchanged until it
      // has run.
      Recorder()->Record(time, [this, delay = Time(wave), spawn] { Spawn(delay, *spawn); });
    }
    // Waves without a pool still take up their time. With wave times 5 and 10 and a frame duration
    // d, the first three waves are recorded at 0, 5 + d and 15 + 2d.
    time += Time(wave) + Recorder()->FrameDuration();
  }
}

void RandomGateSpawnBehaviour::Spawn(Fixed time, const core::RandomGateSpawnBehaviour::Spawn& spawn) const {
  // Gates are looked up when the wave is due, not when it is scheduled.
  for (Entity* entity : SceneEntities()->Members()) {
    if (IsQuantumGate(entity)) AddSpawn(entity, time, spawn.sunitid(), spawn.amount(), spawn.level());
  }
}

void QuantumRushBehaviour::Check(DataCheck* check) const {
  // Above 1 the remaining fraction turns negative: 1.5 would make a cooldown of 10 into -5.
  check->Advise(CooldownMultiplier() <= 1, "sDeploymentMultiplier", "takes more than the whole cooldown");
}

void QuantumRushBehaviour::Update() {
  if (isRecorded_) return;
  isRecorded_ = true;
  Recorder()->Record(StartTime(), [this] { StartRush(); });
}

void QuantumRushBehaviour::StartRush() {
  for (Faction* faction : FactionManager()->AllFactions()) {
    if (auto* player = dynamic_cast<PlayerFaction*>(faction)) player->RegisterCooldownModifier(this);
  }
}

void OverrideCritMultiplierBehaviour::Update() {
  if (isRecorded_) return;
  isRecorded_ = true;
  Config()->SetCriticalHitMultiplier(CritMultiplier());
}

}  // namespace game
