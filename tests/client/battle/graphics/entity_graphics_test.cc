// Small graphics on real entities of a running match.
#include <string>
#include <vector>

#include "client/battle/graphics/destruction_view.h"
#include "client/battle/graphics/mind_control_graphics.h"
#include "client/battle/graphics/team_colors.h"
#include "client/battle/unused/progress_visualizers.h"
#include "client/battle/view/game_view_extensions.h"
#include "client/battle/view/health_interpolator.h"
#include "client/battle/view/highlight.h"
#include "client/battle/view/state_interpolators.h"
#include "engine/animation/clip_player.h"
#include "engine/effects/particle_system.h"
#include "engine/effects/trail_renderer.h"
#include "engine/graphics/camera_shaker.h"
#include "engine/models/model_renderer.h"
#include "engine/text/label.h"
#include "simulation/abilities/entity_spawner_component.h"
#include "simulation/abilities/leeches.h"
#include "simulation/abilities/status_effects.h"
#include "simulation/combat/animation_component.h"
#include "simulation/combat/projectile_component.h"
#include "simulation/combat/turret_component.h"
#include "tests/client/battle/test_match.h"
#include "tests/client/client_app.h"

namespace game {

namespace {

/// Notes what the interpolators and the wired events of a graphic tell it.
class StateProbe final : public SceneComponent,
                         public IFiredVisualizer,
                         public ICriticalVisualizer,
                         public IProjectileHitVisualizer,
                         public IDestroyInteractor,
                         public IPreviewVisualizer {
 public:
  // Registering Note as a field lets YAML call it by name with a string: event lists do so as
  // "Probe.Note: soon", and clip events as "[0.05, Note, blow]".
  void Describe(Fields& fields) override { fields.Add("Note", &StateProbe::Note); }
  void Note(const std::string& text) { Notes.push_back(text); }
  void Fired() override { Note("fired"); }
  void Critical() override { Note("critical"); }
  // Only x is written down, so tests tell hits apart by giving them different x values.
  void OnProjectileHit(Vector3 position, Vector3, Vector3) override { Note(fmt::format("hit {}", position.x)); }
  void DestroyStarted() override { Note("dying"); }
  void DeployStarted() override { Note("deployed"); }

  // Notes stay in order of arrival, whatever their source, and nothing here clears them. An
  // ElementsAre check therefore covers the whole life of the probe, including the time that Place
  // plays.
  std::vector<std::string> Notes;
};

// Fixture that runs a match and gives the entity under test a graphic written inline by the test.
// Begin has to come first, because it creates the app and the match that the other helpers
// dereference. Place then spawns an entity and collects its simulated and visible sides, and After
// changes the simulation and lets the view catch up.
class EntityGraphics : public testing::Test {
 protected:
  // One entity seen from three sides: the simulation, the view item and the scene object. Graphic
  // is a Ref that turns false once the object is destroyed, which is how tests check for removal.
  struct Shown {
    Entity* Simulated = nullptr;
    Ref<GameViewItem> Item;
    Ref<SceneObject> Graphic;

    // Inactive children are searched too, since several tests read components on parts that are
    // hidden at that moment, such as the tint below "Foe". The component has to exist, because the
    // result is dereferenced unchecked.
    template <class T>
    T& Get() const {
      return *Graphic->GetComponentInChildren<T>(Inactive::Include);
    }
    bool Shows(const char* child) const { return Graphic->FindDescendant(child)->IsActive(); }
  };

  /// The graphic is "shown.yaml".
  void Begin(AssetFiles assets, const TestMatchOptions& options = {}) {
    // StateProbe is known to this test alone, so its class must be registered before any YAML can
    // name it.
    app.emplace(assets, ClientAppOptions{.Drawing = Draws::Never, .Register = [](const Registries& all) {
                                           all.Classes.Register<StateProbe>();
                                         }});
    match.emplace(*app, options);
  }

  // Faction 0 is the local player and 1 the enemy; a negative number leaves the entity without a
  // player's faction. The prepare callback runs last inside the spawn callback, so it can override
  // the level, faction and graphic set before it.
  Shown Place(const std::string& blueprint, int32_t faction = 0, const std::function<void(Entity*)>& prepare = {}) {
    Shown shown;
    match->Change([&](GameModel& model) {
      shown.Simulated = model.Scene()->Spawn(blueprint, [&](Entity* entity) {
        SetRuntimeLevel(entity, 2);
        if (faction >= 0) SetFaction(entity, model.GetPlayerFaction(faction));
        SetGraphic(entity, "shown.yaml");
        if (prepare) prepare(entity);
      });
    });
    // The view needs time to create the item and its graphic before they can be looked up. This
    // quarter of a second counts towards the entity's age in the timings that tests expect.
    match->Play(0.25);
    shown.Item = &match->Item(shown.Simulated->UID());
    shown.Graphic = GetEntitySceneObject(*shown.Item);
    return shown;
  }

  /// Changes the simulation, and plays until that is shown.
  void After(const std::function<void()>& change) {
    match->Change([&](GameModel&) { change(); });
    // Later timings include this wait. An effect given through After and followed by Play(2.875)
    // has run for 0.1875 + 2.875 = 3.0625 seconds.
    match->Play(0.1875);
  }

  // Sets an absolute share of the maximum rather than dealing damage, so the same call can wound
  // or mend.
  void SetHealthShare(const Shown& shown, double share) {
    auto* health = shown.Simulated->TryGetComponent<HealthComponent>();
    After([&] { health->SetHealth(health->MaxHealth() * Fixed(share)); });
  }

  std::optional<ClientApp> app;
  // Declared after the app it is built on, so that it is destroyed first.
  std::optional<TestMatch> match;
};

TEST_F(EntityGraphics, HealthIsPublishedAndOnlyAVisibleLossFlashes) {
  Begin({{"shown.yaml", "{StateProbe: {}, TeamColors: {}, ModelRenderer: {model: models/buildings/gate.model}}"}});
  const Shown gate = Place("gate", 1);
  auto& interpolator = gate.Item->GetInterpolator<HealthInterpolator>();
  // Health is a share from 0 to 1, while HealthPoints, checked further down, holds the absolute
  // value. The level is the 2 that Place sets.
  EXPECT_EQ(interpolator.Data().Health, 1);
  EXPECT_EQ(interpolator.Data().Level, 2);
  EXPECT_EQ(interpolator.Data().Type, core::HealthComponent::QuantumGate);
  EXPECT_EQ(gate.Get<ModelRenderer>().TeamColor(), TeamColors::ENEMY);

  std::vector<HealthVisualizationData> records;
  // Subscribing does not replay the current state here: the two changes that follow yield exactly
  // two records.
  interpolator.Changed.Subscribe(&*app, [&](const HealthVisualizationData& data) { records.push_back(data); });
  auto* health = gate.Simulated->TryGetComponent<HealthComponent>();
  // Hidden damage must be published like any other loss but must not flash. It also makes room for
  // the healing in the next step, which is published without a flash as well.
  After([&] { health->TakeDamage({.Power = 1000, .ArmorPiercing = 0, .Hide = true}); });
  After([&] { health->Heal(100); });
  EXPECT_EQ(records.size(), 2);
  // The graphic has no Highlight component until something flashes, so its mere presence is the
  // test.
  EXPECT_FALSE(gate.Graphic->GetComponent<Highlight>());

  After([&] { health->TakeDamage({.Power = 100, .ArmorPiercing = 0, .IsCritical = true}); });
  ASSERT_EQ(records.size(), 3);
  EXPECT_TRUE(gate.Graphic->GetComponent<Highlight>());
  EXPECT_THAT(gate.Get<StateProbe>().Notes, testing::Contains("critical"));
  EXPECT_FLOAT_EQ(records.back().HealthPoints, static_cast<float>(health->Health()));
  EXPECT_FALSE(records.back().LocalFaction);

  // Health stays the same here, so a record with LocalFaction set proves that a change of faction
  // alone is published too.
  match->Change([&](GameModel& model) { SetFaction(gate.Simulated, model.GetPlayerFaction(0)); });
  match->Play(0.25);
  EXPECT_TRUE(records.back().LocalFaction);
  EXPECT_EQ(gate.Get<ModelRenderer>().TeamColor(), TeamColors::OWN);
}

TEST_F(EntityGraphics, ABuildingBreaksAndMendsInStages) {
  // The states are listed out of order on purpose: they must be ranked by healthPercent, not by
  // position. The puff carries a ProgressVisualizer merely as something to count afterwards.
  Begin({{"puff.yaml", "ProgressVisualizer: {}"}, {"shown.yaml", R"(
DestructionView: {destructionViewStates: [C, A, B], debris: Debris}
/A: {DestructionObjectState: {healthPercent: 1, destructionEffect: puff.yaml, effectSpawnpoints: [A]}, /a: {}}
/B: {DestructionObjectState: {healthPercent: 0.5, destructionEffect: puff.yaml, effectSpawnpoints: [A, B]}, /b: {}}
/C: {DestructionObjectState: {healthPercent: 0.25, destructionEffect: puff.yaml}, /c: {}}
/Debris: {}
)"}});
  const Shown wall = Place("wall");
  const auto shownAt = [&](double health) {
    SetHealthShare(wall, health);
    std::string parts;
    // Joining the names of all visible parts into one string also catches a part that should have
    // been hidden.
    for (const char* part : {"a", "b", "c", "Debris"}) parts += wall.Shows(part) ? part : "";
    return parts;
  };
  EXPECT_EQ(shownAt(1), "a");
  // A stage shows from its own share up to the next higher one. At 0.5 and 0.75 that is b, at 0.25
  // it is c, and at 0.125 no stage is left. The debris appears with that total loss and remains
  // when the wall is mended. Stage A puffs at one spawn point and B at two, which gives the three
  // effects counted below; B's second break adds none.
  EXPECT_EQ(shownAt(0.5), "b");
  EXPECT_EQ(shownAt(0.125), "Debris");
  EXPECT_EQ(shownAt(0.75), "bDebris");
  EXPECT_EQ(shownAt(0.25), "cDebris");
  // The second stage broke twice within a second.
  EXPECT_EQ(wall.Graphic->GetComponentsInChildren<ProgressVisualizer>().size(), 3);
}

// Both "strike" and its alternative "high" play the clip with the note event, so a doubled event
// would be noticed. The death clip lasts one second, after which the delay of 0.5 begins.
constexpr const char* ANIMATED_UNIT = R"(
AnimatedDeathDestructor: {destructionDelay: 0.5}
StateProbe: {}
ClipPlayer: {clips: {idle: second.yaml, strike: blow.yaml, high: blow.yaml, death: second.yaml}}
AnimationInitializer: {settings: [{identifier: strike, alternativeAnimation: high, speed: 0.5, fadeTime: 0.05}]}
)";
// The x scale grows evenly from 1 to 2 within the second, so scale.x - 1 tells how far the clip
// has got. Other tests use it as a gauge.
constexpr const char* ONE_SECOND_CLIP =
    "AnimationClip: {length: 1, tracks: {.: {scale.x: {linear: [[0, 1], [1, 2]]}}}}";

TEST_F(EntityGraphics, ClipsKeepStepWithTheSimulationAndDeathPlaysToItsEnd) {
  Begin({{"shown.yaml", ANIMATED_UNIT},
         {"second.yaml", ONE_SECOND_CLIP},
         {"blow.yaml", "{use: second.yaml, AnimationClip: {events: [[0.05, Note, blow]]}}"}});
  // It has no brain that would choose other animations.
  const Shown unit = Place("command_post", 0, [&](Entity* entity) {
    entity->AddComponentClone(*match->Game().Entities().Get("soldier")->TryGetComponent<AnimationComponent>());
  });
  auto* animations = unit.Simulated->TryGetComponent<AnimationComponent>();
  ClipPlayer& player = unit.Get<ClipPlayer>();
  const ClipState& strike = *player.FindState("strike");

  After([&] { animations->PlayAnimation("idle"); });
  EXPECT_TRUE(player.IsPlaying("idle"));
  for (int round = 0; round < 2; ++round) {  // the second starts the same clip again
    // The first number is the share of the alternative clip: "high" gets weight 0.25 and "strike"
    // the remaining 0.75. The second is a speed of 0.5, which is multiplied by the 0.5 from the
    // settings, so clips advance by 0.25 per second.
    After([&] { animations->PlayAnimation("strike", Fixed(0.25), Fixed::Half); });
    match->Play(0.5);
    // Elapsed time runs from the start in the simulation to the time of the view, because the clip
    // has to follow the view's clock instead of counting from when it was noticed.
    const auto elapsed = static_cast<float>(match->View().Time() - animations->StartTime());
    EXPECT_NEAR(strike.Time(), elapsed * 0.25f, 0.02f);
    // Blended clips must stay at the same time, or the mixed pose would fall apart.
    EXPECT_NEAR(player.FindState("high")->Time(), strike.Time(), 0.001f);
  }
  EXPECT_FLOAT_EQ(strike.Weight, 0.75f);
  EXPECT_FLOAT_EQ(player.FindState("high")->Weight, 0.25f);
  EXPECT_FALSE(player.IsPlaying("idle"));

  After([&] { animations->PlayAnimation("cast"); });
  // A missing clip is reported as an error and does not stop the match.
  EXPECT_THAT(app->TakeErrors(), testing::Contains("[AnimationInterpolator] Clip 'cast' not found, for: shown"));
  After([&] { animations->Stop(); });
  EXPECT_FALSE(player.IsPlaying());
  app->TakeErrors();

  match->Change([&](GameModel& model) { model.Scene()->Unregister(unit.Simulated); });
  // At 1.4 seconds the one second clip is over and holds its last pose, scale 2, while the delay
  // still keeps the graphic. At 1.9 seconds both have passed and it must be gone.
  match->Play(1.4);
  ASSERT_TRUE(unit.Graphic);
  EXPECT_EQ(unit.Graphic->GetTransform().LocalScale().x, 2);
  // The event sits at 0.05 of clip time, which a speed of 0.25 reaches 0.2 seconds after each
  // start. Both rounds last longer than that.
  EXPECT_THAT(unit.Get<StateProbe>().Notes, testing::ElementsAre("blow", "blow", "dying")) << "one for each strike";
  match->Play(0.5);
  EXPECT_FALSE(unit.Graphic);
}

TEST_F(EntityGraphics, AKeptGraphicLosesItsBodyAtOnceAndTheRestLater) {
  Begin({{"shown.yaml", R"(
StateProbe: {}
TriggerOnDestruction: {invokeEvent: [{Self.Note: before}]}
KeepAliveDestructor: {killImmediate: [Body], onDestructEvent: [{Self.Note: event}]}
/Body: {}
/Self: {StateProbe: {}}
)"}});
  const Shown rock = Place("rock");
  match->Change([&](GameModel& model) { model.Scene()->Unregister(rock.Simulated); });
  match->Play(0.9);
  EXPECT_FALSE(rock.Graphic->FindChild("Body"));
  // The probe on the child is read because "Self.Note" addresses the child of that name. The
  // expected order is the trigger's event, then DestroyStarted, then the event of the destructor.
  EXPECT_THAT(rock.Graphic->FindChild("Self")->GetComponent<StateProbe>()->Notes,
              testing::ElementsAre("before", "dying", "event"));
  // The graphic has to outlive its entity by more than 0.9 seconds but less than 1.3.
  match->Play(0.4);
  EXPECT_FALSE(rock.Graphic);
}

TEST_F(EntityGraphics, ATurretTurnsToItsTargetAndShowsEachShotOnce) {
  Begin({{"second.yaml", ONE_SECOND_CLIP}, {"shown.yaml", R"(
TurretVisualizer: {rotationAnchor: Base, pitchAnchor: Barrel}
UnitTargetGraphics: {effectRoot: Beam, targetMarker: Marker}
/Base: {/Barrel: {StateProbe: {}, AnimatedFiredVisualizer: {}, ClipPlayer: {clips: {fire: second.yaml}}}}
/Gauge: {AnimatedProgressVisualizer: {}, ClipPlayer: {clips: {chargeup: second.yaml}}}
/Beam: {/Marker: {}}
)"}});
  const Shown turret = Place("turret");
  EXPECT_FALSE(turret.Shows("Beam"));
  const std::string target = match->Spawn("trebuchet", 1, {10, 0, 0});
  size_t shots = 0;
  Fixed cooldown = 0;
  for (int frame = 0; frame < 56; ++frame) {
    match->Play(0.0625);
    const Fixed now = turret.Item->GetComponent<TurretComponent>()->RemainingCooldown();
    // The cooldown falls between shots, so a rise means that a new shot was fired. The exchange
    // returns the previous reading while it stores the current one. This gives a count independent
    // of the graphic, to hold its "fired" notes against.
    shots += now > std::exchange(cooldown, now);
  }
  EXPECT_GE(shots, 3);
  EXPECT_EQ(turret.Get<StateProbe>().Notes.size(), shots);
  // The first clip player found is the one on the barrel, not the one on the gauge.
  EXPECT_TRUE(turret.Get<ClipPlayer>().IsPlaying("fire"));

  const Vector3 aim = turret.Graphic->FindDescendant("Barrel")->GetTransform().Forward();
  EXPECT_GT(aim.x, 0.95f);
  // The base turns about the vertical axis only and its forward stays level; any tilt towards the
  // target belongs to the barrel.
  EXPECT_NEAR(turret.Graphic->FindChild("Base")->GetTransform().Forward().y, 0, 1e-4f);
  // With a full cooldown of one second, the rest of it is the loaded share: 0.25 seconds left
  // means 0.75 loaded and a gauge scale of 1.75.
  const float loaded = 1 - static_cast<float>(cooldown);
  EXPECT_NEAR(turret.Graphic->FindChild("Gauge")->GetTransform().LocalScale().x, 1 + loaded, 0.1f);
  EXPECT_TRUE(turret.Shows("Beam"));
  EXPECT_NEAR(turret.Graphic->FindDescendant("Marker")->GetTransform().Position().x, 10, 0.1f);
}

TEST_F(EntityGraphics, ASpawnerAnnouncesEachWaveAndADoorCountsDown) {
  Begin({{"second.yaml", ONE_SECOND_CLIP}, {"shown.yaml", R"(
ClipPlayer: {}
AnimationProgressSync: {clip: second.yaml}
EntitySpawnerVisualizer:
  timedEvents:
  - {timeReference: BeforeSpawn, time: 0.5, objectsContainer: {eventToTrigger: [{Probe.Note: soon}]}}
  - {timeReference: AfterSpawn, time: 0.25, objectsContainer: {eventToTrigger: [{Probe.Note: after}]}}
/Probe: {StateProbe: {}}
)"}});
  const Shown gate = Place("gate", 0, [](Entity* entity) {
    entity->AddComponent<EntitySpawnerComponent>([](EntitySpawnerComponent* spawner) {
      // Wave times add up, so the waves come at 2 and 4 seconds. The notes are then due at 1.5,
      // 2.25, 3.5 and 4.25 seconds.
      for (int wave = 0; wave < 2; ++wave) *spawner->MutableStored()->add_waves()->mutable_stime() = ToStored(2);
    });
  });
  const Shown door = Place("door");
  match->Play(0.5);
  // The gate is one second old by now, 0.25 from each Place and 0.5 from this Play. That is half
  // of the wait for the first wave, hence 1.5.
  EXPECT_NEAR(gate.Graphic->GetTransform().LocalScale().x, 1.5f, 0.04f);
  match->Play(5.25);
  EXPECT_THAT(gate.Get<StateProbe>().Notes, testing::ElementsAre("soon", "after", "soon", "after"));
  // With no wave left to wait for, the progress falls back to 0 instead of staying full. The door,
  // six seconds old, drives the same component by its own countdown.
  EXPECT_EQ(gate.Get<AnimationProgressSync>().Progress(), 0);
  EXPECT_NEAR(door.Get<AnimationProgressSync>().Progress(), 0.5f, 0.02f);
}

TEST_F(EntityGraphics, AShotShowsWhoHasFiredIt) {
  Begin({{"shown.yaml", R"(
FactionDependentBehaviour: {localFactionBehaviour: {objectsToDisable: [Foe]}}
/Foe: {TeamTint: {}, TrailRenderer: {color: ["#FFFFFF", "#FFFFFF00"]}, ParticleSystem: {}}
)"}});
  for (const int32_t faction : {0, 1}) {
    const Shown shooter = Place("command_post", faction);
    // The shot gets no faction of its own, so its colour and the hidden "Foe" part can come only
    // from the shooter passed to SetUpProjectile.
    const Shown shot = Place("boulder", -1, [&](Entity* entity) {
      SetUpProjectile(entity, {0, 20, 0}, {5, 0, 0}, std::nullopt, {}, shooter.Simulated);
    });
    EXPECT_EQ(shot.Shows("Foe"), faction == 1);
    const Color color = faction == 0 ? TeamColors::OWN : TeamColors::ENEMY;
    EXPECT_EQ(shot.Get<ParticleSystem>().StartColor(), color);
    // The trail ends in a transparent white. Tinting has to replace its colour and keep the alpha
    // of 0, or the trail would end abruptly.
    EXPECT_EQ(shot.Get<TrailRenderer>().Colors().Evaluate(1), (Color{color.r, color.g, color.b, 0}));
  }
}

TEST_F(EntityGraphics, AUnitIsThrownBackByABlowAndStandsUpAgain) {
  Begin({{"shown.yaml", "{Flinch: {model: Model}, /Model: {}}"}});
  const Shown unit = Place("command_post");
  const Transform& model = unit.Graphic->FindChild("Model")->GetTransform();
  const auto lowestAfter = [&](double health) {
    auto* component = unit.Simulated->TryGetComponent<HealthComponent>();
    // Change is used without After, whose wait would pass over the beginning of the movement. The
    // loop samples half a second in 16 steps to find the furthest point.
    match->Change([&](GameModel&) { component->SetHealth(component->MaxHealth() * Fixed(health)); });
    float lowest = 0;
    for (int i = 0; i < 16; ++i) {
      match->Play(0.03125);
      lowest = std::min(lowest, model.LocalPosition().z);
    }
    return lowest;
  };
  EXPECT_LT(lowestAfter(0.75), -0.2f);
  // The model must return to exactly its place, so that repeated blows do not add up to a drift.
  // Healing, tested next, must not move it at all.
  EXPECT_EQ(model.LocalPosition(), Vector3(0));
  EXPECT_EQ(lowestAfter(1), 0);
}

TEST_F(EntityGraphics, StatusEffectsShowWhileTheyLast) {
  Begin({{"shown.yaml", R"(
InvisibilityGraphics: {opacity: 0.25, triggerOnInvisible: [{Probe.Note: gone}], triggerOnVisible: [{Probe.Note: back}]}
FactionDependentBehaviour: {localFactionBehaviour: {objectsToDisable: [Foe]}}
ModelRenderer: {model: models/scenery/keg.model}
DamageLeechDisplay: {damageBoostLabel: Boost}
/Boost: {RectTransform: {}, Label: {text: none}}
/Foe: {}
/Probe: {StateProbe: {}}
/Hidden:
  active: false
  ComponentGraphics: {type: Game.Core.InvisiblityComponent, disableDelay: 1, onHideCallbacks: [{Probe.Note: hiding}]}
  ProgressVisualizer: {}
)"}});
  const Shown unit = Place("command_post");
  EXPECT_FALSE(unit.Shows("Foe") || unit.Shows("Hidden"));
  // The entity has no damage leech, so the display must leave the text alone.
  EXPECT_EQ(unit.Get<Label>().Text(), "none");

  After([&] { GiveInvisiblity(unit.Simulated, 4); });
  match->Play(2.875);
  // About 3.06 of the 4 seconds have passed. The tolerance covers the small delay of the view.
  EXPECT_NEAR(unit.Get<ProgressVisualizer>().Progress(), 0.75f, 0.04f);
  EXPECT_EQ(unit.Get<ModelRenderer>().Tint().a, 0.25f);
  match->Play(1.5);
  // "hiding" and "back" come from two separate components when the effect ends, so their order is
  // left open.
  EXPECT_THAT(unit.Get<StateProbe>().Notes, testing::UnorderedElementsAre("gone", "hiding", "back"));
  EXPECT_EQ(unit.Get<ModelRenderer>().Tint().a, 1);

  // Coming back in the middle of hiding keeps it shown.
  After([&] { GiveInvisiblity(unit.Simulated, 4); });
  // The first effect ended at 4 seconds and would have hidden the object at 5. The second began at
  // about 4.6, and this check falls near 5.75, so a hide that was not cancelled would show here.
  match->Play(1);
  EXPECT_TRUE(unit.Shows("Hidden"));
  // So does a new effect that replaces the running one.
  After([&] { GiveInvisiblity(unit.Simulated, 4); });
  match->Play(2);
  EXPECT_TRUE(unit.Shows("Hidden"));
  // Progress counts from the replacement: 2.1875 of 4 seconds, less the view's delay. Counted from
  // the replaced effect it would be above 0.8.
  EXPECT_NEAR(unit.Get<ProgressVisualizer>().Progress(), 0.53f, 0.04f);
  // About 5.7 seconds after the last effect began, its 4 seconds and the hide delay of 1 are both
  // over.
  match->Play(3.5);
  EXPECT_FALSE(unit.Shows("Hidden"));
}

TEST_F(EntityGraphics, AnEffectThatDoesNotExistIsRefused) {
  for (const char* name : {"Game.Core.StunComponent", "Game.Core.IUnit"}) {
    // Doubled braces are literal ones for the formatter, so the text becomes "ComponentGraphics:
    // {type: Game.Core.IUnit}". Begin accepts it; the name is refused when the object is spawned.
    Begin({{"typo.yaml", fmt::format("ComponentGraphics: {{type: {}}}", name)}});
    EXPECT_THAT([&] { app->Spawn("typo.yaml"); },
                testing::ThrowsMessage<SourceError>(testing::HasSubstr("there is no component")));
  }
}

TEST_F(EntityGraphics, LabelsShowBoostsAndTheTimeThatIsLeft) {
  Begin({{"shown.yaml", R"(
/Leech: {RectTransform: {}, Label: {}, DamageLeechDisplay: {damageBoostLabel: Leech}}
/Dynamo: {RectTransform: {}, Label: {}, DpsDynamoDisplay: {boostLabel: Dynamo}}
/Doom: {RectTransform: {}, Label: {}, TachyonTerminationDisplay: {clockLabel: Doom}}
)"}});
  // Reads the label of a named child, since Get would return the first of the three labels
  // whichever was meant.
  const auto text = [](const Shown& unit, const char* name) {
    return unit.Graphic->FindChild(name)->GetComponent<Label>()->Text();
  };
  const Shown berserker = Place("berserker");
  EXPECT_EQ(text(berserker, "Dynamo"), "+0%");
  EXPECT_EQ(text(Place("time_thief"), "Leech"), "+0%");

  After([&] {
    berserker.Simulated->AddComponent<TachyonTerminationComponent>(
        [](auto* doom) { *doom->MutableStored()->add_skilltime() = ToStored(20); });
  });
  match->Play(6);
  // About 13.8 of the 20 seconds are left, and the clock shows 14 rather than cutting the fraction
  // off.
  EXPECT_EQ(text(berserker, "Doom"), "14");
}

TEST_F(EntityGraphics, MindControlMarksItsTargetsAndThoseThatItHasConverted) {
  Begin({{"mark.yaml", "StateProbe: {}"}, {"shown.yaml", R"(
MindControlGraphics: {beamParticle: Beams, conversionSuccessful: mark.yaml, spawnInterval: 10}
/Beams: {ParticleSystem: {rate: 50}}
)"}});
  const Shown caster = Place("rock"), loyal = Place("wall", 1);
  const Shown convert = Place("wall", 1, [](Entity* wall) { SetPosition(wall, {9, 0, 0}); });
  const std::vector<std::string> targets = {loyal.Item->ID, convert.Item->ID};
  caster.Get<MindControlGraphics>().SetData(targets, 5);
  match->Play(0.12);
  // The span refers to the particle system's own storage, so it is read before the match plays on.
  const std::span<const Particle> beams = caster.Get<ParticleSystem>().Particles();
  // One particle for each target. A rate of 50 would have emitted about six in 0.12 seconds, so
  // the system must not emit by itself, and the interval of 10 rules out a second round.
  ASSERT_EQ(beams.size(), 2);
  // The sum does not depend on which target was served first.
  EXPECT_EQ(beams[0].Position.x + beams[1].Position.x, 9);

  match->Change([&](GameModel& model) { SetFaction(convert.Simulated, model.GetPlayerFaction(0)); });
  match->Play(0.25);
  // An empty list ends the control. The new faction has to be visible before this, because it
  // decides which former target gets the mark.
  caster.Get<MindControlGraphics>().SetData({}, 5);
  EXPECT_TRUE(convert.Graphic->FindChild("mark"));
  EXPECT_FALSE(loyal.Graphic->FindChild("mark"));
  match->Play(2.1);
  EXPECT_FALSE(convert.Graphic->FindChild("mark"));
}

TEST_F(EntityGraphics, AMaterialIsChosenByFaction) {
  const char* material = "Material: {shader: shaders/effect.shader}";
  Begin({{"neutral.yaml", material}, {"players.yaml", material}, {"shown.yaml", R"(
FactionDependentMaterial: {renderer: Flag, materials: [neutral.yaml, players.yaml]}
/Flag: {MeshRenderer: {}}
)"}});
  // Without a player's faction the first material is taken, with one the second.
  EXPECT_EQ(Place("rock", -1).Get<MeshRenderer>().SharedMaterial()->Name(), "neutral.yaml");
  EXPECT_EQ(Place("rock", 1).Get<MeshRenderer>().SharedMaterial()->Name(), "players.yaml");
}

TEST_F(EntityGraphics, AResurrectionsClipEndsWithIt) {
  Begin({{"second.yaml", ONE_SECOND_CLIP},
         {"shown.yaml", "{ResurrectingGraphics: {}, ClipPlayer: {clips: {resurrect: second.yaml}}}"}});
  const Shown ghost = Place("wolf_ghost");  // for three seconds
  match->Play(1.5);
  // The clip lasts one second of the three, so it has to start at 2 to end with the resurrection.
  // The ghost is 1.75 seconds old here and 2.5 at the next check, which puts the clip at 0.5.
  EXPECT_FALSE(ghost.Get<ClipPlayer>().IsPlaying());
  match->Play(0.75);
  EXPECT_NEAR(ghost.Get<ClipPlayer>().FindState("resurrect")->Time(), 0.5f, 0.1f);
}

TEST_F(EntityGraphics, HitsAreShownOnceAndAnExplosionShakesTheCameraOnce) {
  Begin({{"shown.yaml", "StateProbe: {}"},
         {"camera.yaml", "{CameraShaker: {shakeRampdownSpeed: 0}, /Lens: {tag: MainCamera, Camera: {}}}"}});
  const Ref<CameraShaker> shaker = app->Spawn("camera.yaml")->GetComponent<CameraShaker>();
  const Shown turret = Place("turret");
  After([&] {
    // Both hits fall into one change, so neither may swallow the other and their order must
    // survive.
    for (const int x : {1, 2})
      turret.Simulated->TryGetComponent<ProjectileAbsorberComponent>()->ProjectileHit({{x, 0, 0}, {}, {}});
  });
  match->Spawn("blast", 1, {20, 0, 0});
  match->Play(1);
  EXPECT_THAT(turret.Get<StateProbe>().Notes, testing::ElementsAre("hit 1", "hit 2"));
  EXPECT_NEAR(shaker->ShakeIntensity(), 0.3f, 0.001f);

  match->Spawn("blast", 1, {20, 0, 0});
  for (int frame = 0; frame < 16; ++frame) {  // as after a broken connection
    const core::GameInputFrame input;
    // Driving the controller directly advances the simulation without playing the view, so the
    // blast is over before the view looks again.
    match->Game().Controller().StartSimulateFrame(&input);
    match->Game().Controller().FinishFrame();
  }
  match->Play(0.25);
  EXPECT_NEAR(shaker->ShakeIntensity(), 0.3f, 0.001f) << "nobody saw that one";
}

TEST_F(EntityGraphics, APreviewLearnsWhatItStandsFor) {
  Begin({{"shown.yaml", "StateProbe: {}"}}, {.EditData = [](GameData& data) {
          for (core::Entity& blueprint : *data.entities.mutable_sentities()) {
            for (auto& packed : *blueprint.mutable_scomponents()) {
              core::PreviewGraphicComponent preview;
              preview.set_spreviewgraphic("shown.yaml");
              // Components are packed messages of various types; those that are preview graphics
              // are overwritten, and the others stay as they are.
              if (packed.Is<core::PreviewGraphicComponent>()) AnyUtils::Set(&packed, preview);
            }
          }
        }});
  match->Give(CommandAt<core::PreviewDeployCommand>("raiders", {0, 0, -30}));
  match->Play(0.1);
  const StateProbe& probe = *GetEntitySceneObject(match->View(), "raiders")->GetComponent<StateProbe>();
  EXPECT_EQ(probe.InventoryEntity()->UID(), "raiders");
  EXPECT_EQ(probe.Level(), 1);

  auto& interpolator = match->Item("raiders").GetInterpolator<PreviewInfoInterpolator>();
  // The signal has to set the interpolator's flag and also reach the visualizers on the graphic,
  // once.
  interpolator.SignalDeployStarted();
  EXPECT_TRUE(interpolator.DeployHasStarted());
  EXPECT_THAT(probe.Notes, testing::ElementsAre("deployed"));
}

TEST_F(EntityGraphics, ObjectivesReportToALateSubscriberAndThenOnlyChanges) {
  Begin({}, {.Battle = "start_1"});
  match->Play(1);
  std::vector<float> seconds, gates;
  auto& time = *match->View().GetInterpolators<ObjectiveTimeInterpolator>().at(0);
  time.Changed.Subscribe(&*app, [&](float left) { seconds.push_back(left); });
  match->View().GetInterpolators<ObjectiveDestroyGatesInterpolator>().at(0)->Changed.Subscribe(
      &*app, [&](float value) { gates.push_back(value); });
  match->Play(2);

  // No gate changes during these two seconds, so the single value is the current state handed to a
  // late subscriber.
  EXPECT_EQ(gates.size(), 1);
  ASSERT_GE(seconds.size(), 2);
  // Two equal neighbours would mean that an unchanged value was reported again. The last value is
  // the target time less the 1 + 2 seconds played.
  EXPECT_EQ(std::ranges::adjacent_find(seconds), seconds.end());
  EXPECT_NEAR(seconds.back(), static_cast<float>(time.GetTargetTime()) - 3, 1);
}

}  // namespace

}  // namespace game
