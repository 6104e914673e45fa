// On the graphic of a power that converts units. While it holds a unit, particles rise from that, and a unit that it
// lets go on the other side gets an effect.
//
//     MindControlGraphics: {beamParticle: Beams, conversionSuccessful: converted.yaml, spawnInterval: 1}
#pragma once

#include <map>
#include <span>
#include <string>

#include "client/battle/previews/area_visualizers.h"
#include "client/battle/view/graphic_parts.h"
#include "engine/scene/scene_component.h"

namespace game {

class ParticleSystem;

class MindControlGraphics final : public SceneComponent, public IAreaTargetterVisualizer, public IViewItemInteractor {
 public:
  void Describe(Fields& fields) override;
  void SetData(std::span<const std::string> targets, Fixed radius) override;

 private:
  struct CachedTarget {
    int32_t FactionId;  // when it was first seen
    Ref<SceneObject> Unit;
  };

  void OnCreated() override;
  Routine EmitBeams(float pause);
  void Release(const std::string& id, const CachedTarget& target) const;

  Ref<ParticleSystem> beamParticle_;
  Ref<SceneObject> conversionSuccessful_;
  float spawnInterval_ = 1;  // higher is more often
  std::map<std::string, CachedTarget> controlledTargets_;
};

}  // namespace game
