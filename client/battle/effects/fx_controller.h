// The root of an effect, which starts, stops and colours all that is below it:
//
//     FXController:
//       endEffect: Puff          # a particle system that plays when the effect is stopped
//       properties:
//         playOnAwake: true      # plays whenever it is enabled
//         playDelay: 0           # seconds that each enabling adds to the emitters' delays
//         destroyOnEnd: false    # stopping destroys its object...
//         destroyDelay: 1        # ...this much later
//         color: "#FFFFFF"       # for the emitters that have a `ColorizableFX`
#pragma once

#include <optional>
#include <vector>

#include "client/battle/effects/basic_effect.h"
#include "client/battle/view/graphic_parts.h"
#include "client/toolkit/effects/colorizable.h"
#include "engine/assets/wired_event.h"
#include "engine/effects/scene_behaviour_cached.h"

namespace game {

class AudioSource;
class IMeshSurface;

struct FXProperties {
  void Describe(Fields& fields);

  bool PlayOnAwake = true;
  bool DestroyOnEnd = false;
  float DestroyDelay = 1;
  float PlayDelay = 0;
  game::Color Color = WHITE;
};

class FXController final : public SceneBehaviourCached, public IBasicEffect, public IColorizable, public IDelayedDeath {
 public:
  void Describe(Fields& fields) override;

  const FXProperties& Properties() const { return properties_; }
  Color CurrentColor() const override { return properties_.Color; }
  void SetCurrentColor(Color color) override;
  float GetDelay() const override { return properties_.DestroyDelay; }

  void Play() override;
  /// Also plays the end effect. Does nothing while it is disabled.
  void Stop() override;
  bool IsPlaying() const override;
  void StopAllEmitters();
  /// For the emitters whose shape is a mesh.
  void SetSkinnedMesh(const Ref<IMeshSurface>& renderer);
  void UpdateColor();

  // Both are found at the first call, on inactive objects too. They may have been destroyed since.
  /// Without the controller itself.
  const std::vector<Ref<IBasicEffect>>& BasicEffects() const;
  const std::vector<Ref<ParticleSystem>>& Emitters() const;

 private:
  void OnEnabled() override;

  Ref<ParticleSystem> endEffect_;
  FXProperties properties_;
  Ref<AudioSource> audioSource_;
  mutable std::optional<std::vector<Ref<IBasicEffect>>> basicEffects_;
  mutable std::optional<std::vector<Ref<ParticleSystem>>> emitters_;
};

/// Lets an `FXController` above it colour the particle system beside it.
///
///     ColorizableFX: {}
class ColorizableFX final : public SceneBehaviourCached, public IColorizable {
 public:
  void Describe(Fields& fields) override;

  Color CurrentColor() const override;
  void SetCurrentColor(Color color) override;
};

/// Makes one copy of an effect below its object, when that is first active. So an effect that is rarely seen costs
/// nothing until then. On an entity's graphic, the copy's components get the entity's item too.
///
///     FXControllerSpawner: {template: burning.yaml}
class FXControllerSpawner final : public SceneBehaviourCached, public IViewItemInteractor {
 public:
  void Describe(Fields& fields) override;

  /// Null if it couldn't be made, or has been destroyed.
  FXController* TemplateInstance();
  void UpdateInstance();

 private:
  void OnCreated() override { UpdateInstance(); }

  Ref<SceneObject> template_;
  Ref<FXController> templateInstance_;
};

/// Keeps a graphic for the delay of the `FXController` beside it, after its entity has left the match.
///
///     FXGraphicsDestructor: {onDestructEvent: [.:FXController.Stop]}
class FXGraphicsDestructor final : public SceneComponent, public IGraphicsDestructor {
 public:
  void Describe(Fields& fields) override;

  void DestroyGraphic() override;
  void DestroyGraphicImmediate() override;

 private:
  WiredEvent<> onDestructEvent_;
};

/// Destroys the parent of the component's object, or that object itself if it has none.
void DestroyEffectHolder(const SceneComponent& component, double delay = 0);

}  // namespace game
