#include "client/battle/graphics/mind_control_graphics.h"

#include <algorithm>

#include "base/log.h"
#include "client/battle/view/game_view.h"
#include "client/battle/view/game_view_extensions.h"
#include "engine/assets/codecs.h"
#include "engine/effects/particle_system.h"
#include "engine/scene/instantiate.h"
#include "engine/scene/transform.h"

namespace game {

namespace {

constexpr float MAX_CONTROLLED_UNITS = 64;
constexpr double CONVERSION_EFFECT_SECONDS = 2;

}  // namespace

void MindControlGraphics::Describe(Fields& fields) {
  fields.Add("beamParticle", beamParticle_);
  fields.Add("conversionSuccessful", conversionSuccessful_);
  fields.Add("spawnInterval", spawnInterval_);
}

void MindControlGraphics::OnCreated() {
  if (!beamParticle_) {
    Log::Warning("Missing ParticleSystem on component");
    return SetEnabled(false);
  }
  ParticleSettings& settings = beamParticle_->Settings();
  const float passesPerSecond = settings.Lifetime.Max * spawnInterval_;
  settings.MaxParticles = static_cast<int>(passesPerSecond * MAX_CONTROLLED_UNITS);
  settings.Rate = 0;
  Start(EmitBeams(1 / passesPerSecond));
}

Routine MindControlGraphics::EmitBeams(float pause) {
  while (beamParticle_) {
    // A power can be over before its units change sides, and then `SetData` doesn't tell of them any more.
    std::erase_if(controlledTargets_, [this](const auto& entry) {
      const bool isConverted = GetEntityFaction(ViewItem()->View(), entry.first) != entry.second.FactionId;
      if (isConverted) Release(entry.first, entry.second);
      return isConverted;
    });
    for (const auto& entry : controlledTargets_) {
      if (entry.second.Unit) beamParticle_->EmitAt(1, entry.second.Unit->GetTransform().Position());
    }
    co_await Seconds(pause);
  }
  Log::Error("[MindControlGraphics] No 'beamParticle' linked in");
}

void MindControlGraphics::SetData(std::span<const std::string> targets, Fixed) {
  if (!ViewItem()) return Log::Error("[MindControlGraphics] Unable to update-data: 'ViewItem' is null!");
  if (!conversionSuccessful_) {
    return Log::Error("[MindControlGraphics] Unable to update-date: 'conversionSuccessful' template is null!");
  }

  std::erase_if(controlledTargets_, [&](const auto& entry) {
    const bool isReleased = std::ranges::count(targets, entry.first) == 0;
    if (isReleased) Release(entry.first, entry.second);
    return isReleased;
  });

  const GameView& view = ViewItem()->View();
  for (const std::string& id : targets) {
    if (controlledTargets_.contains(id)) continue;
    if (const Ref<SceneObject> unit = GetEntitySceneObject(view, id)) {
      controlledTargets_[id] = {GetEntityFaction(view, id), unit};
    } else {
      Log::Error("[MindControlGraphics] Unable to find entity-sceneobject for: {}", id);
    }
  }
}

void MindControlGraphics::Release(const std::string& id, const CachedTarget& target) const {
  if (!target.Unit || GetEntityFaction(ViewItem()->View(), id) == target.FactionId) return;
  const Ref<SceneObject> effect = Instantiate(*conversionSuccessful_, target.Unit.Get());
  if (effect) effect->Destroy(CONVERSION_EFFECT_SECONDS);
}

}  // namespace game
