// Switches objects at set times around each wave of a gate or a summoner. Each event fires once for a wave.
//
//     EntitySpawnerVisualizer:
//       spawnAudio: wave.yaml
//       destructionAudio: collapse.yaml
//       timedEvents:
//       - {timeReference: BeforeSpawn, time: 2, objectsContainer: {objectsToEnable: [Glow]}}
//       - {timeReference: AfterSpawn, time: 0.5, objectsContainer: {objectsToDisable: [Glow]}}
#pragma once

#include <optional>
#include <vector>

#include "client/battle/graphics/faction_graphics.h"
#include "client/battle/view/entity_spawner_interpolator.h"
#include "client/battle/view/graphic_parts.h"
#include "engine/scene/scene_component.h"

namespace game {

class AudioAsset;

class EntitySpawnerVisualizer final : public SceneComponent,
                                      public IViewItemInteractor,
                                      public ISpawnerVisualizer,
                                      public IGraphicsDestructionObserver {
 public:
  enum class TimeAnchor { AfterSpawn, BeforeSpawn };
  friend constexpr const char* EnumNames(TimeAnchor) { return "AfterSpawn BeforeSpawn"; }

  struct TimedEvent {
    void Describe(Fields& fields);
    void Trigger();
    void Reset() { Triggered = false; }

    TimeAnchor TimeReference = TimeAnchor::AfterSpawn;
    float Time = 0;
    ObjectsContainer Objects;
    bool Triggered = false;
  };

  void Describe(Fields& fields) override;

  void Show(const EntitySpawnerComponent& before, const EntitySpawnerComponent& after, float delta) override;
  void BeforeDestroy() override;
  void BeforeDestroyImmediate() override {}

 private:
  Ref<AudioAsset> spawnAudio_;
  Ref<AudioAsset> destructionAudio_;
  std::vector<TimedEvent> timedEvents_;
  std::optional<Fixed> arrivalTime_;
  Fixed lastSpawnTime_;
};

}  // namespace game
