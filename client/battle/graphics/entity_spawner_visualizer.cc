#include "client/battle/graphics/entity_spawner_visualizer.h"

#include <algorithm>
#include <utility>

#include "client/battle/view/game_view.h"
#include "engine/assets/codecs.h"
#include "engine/audio/audio_manager.h"

namespace game {

void EntitySpawnerVisualizer::TimedEvent::Describe(Fields& fields) {
  fields.Add("timeReference", TimeReference);
  fields.Add("time", Time);
  fields.Add("objectsContainer", Objects);
}

void EntitySpawnerVisualizer::TimedEvent::Trigger() {
  if (!std::exchange(Triggered, true)) Objects.Enable();
}

void EntitySpawnerVisualizer::Describe(Fields& fields) {
  fields.Add("spawnAudio", spawnAudio_);
  fields.Add("destructionAudio", destructionAudio_);
  fields.Add("timedEvents", timedEvents_);
}

void EntitySpawnerVisualizer::Show(const EntitySpawnerComponent& before, const EntitySpawnerComponent& after, float) {
  const auto now = static_cast<float>(ViewItem()->View().Time());
  const auto next = static_cast<float>(after.NextSpawnTime());
  const auto previous = static_cast<float>(after.PreviousSpawnTime());

  // Before the first wave, the spawner's own arrival takes the place of the previous one.
  if (!arrivalTime_) arrivalTime_ = lastSpawnTime_ = before.PreviousSpawnTime();
  const bool hasSpawned = before.PreviousSpawnTime() > *arrivalTime_;
  const bool spawned = before.PreviousSpawnTime() > lastSpawnTime_;
  for (TimedEvent& event : timedEvents_) {
    if (spawned) event.Reset();
    const bool isBefore = event.TimeReference == TimeAnchor::BeforeSpawn;
    if (next != previous) {
      if (isBefore ? std::max(next - now, 0.0f) <= event.Time : hasSpawned && now - previous >= event.Time) {
        event.Trigger();
      }
    } else if (spawned && !isBefore) {
      // The spawner goes with its last wave. What was lit for that wave still has to be put out.
      CallLater(event.Time, [&event] { event.Trigger(); });
    }
  }
  if (!spawned) return;
  lastSpawnTime_ = before.PreviousSpawnTime();
  if (spawnAudio_) AudioManager::Play(spawnAudio_);
}

void EntitySpawnerVisualizer::BeforeDestroy() {
  if (destructionAudio_) AudioManager::Play(destructionAudio_, &GetTransform());
}

}  // namespace game
