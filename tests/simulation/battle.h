// A match without players, for testing how entities interact over time.
#pragma once

#include <initializer_list>

#include "schemas/combat.pb.h"
#include "schemas/physics.pb.h"
#include "schemas/weapons.pb.h"
#include "simulation/combat/health_component.h"
#include "simulation/configuration/game_config.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/faction.h"
#include "simulation/match/randomization_manager.h"
#include "simulation/match/scene.h"
#include "simulation/match/timeline.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/navigation/flock_system.h"
#include "simulation/navigation/navigation_system.h"
#include "simulation/physics/physics_system.h"
#include "simulation/sieges/zoziz_settings.h"
#include "tests/components.h"

namespace game {

inline core::HealthComponent Health(Fixed maxHealth, Fixed armor = 0) {
  core::HealthComponent health;
  *health.mutable_smaxhealth() = Levels({maxHealth});
  *health.mutable_sarmor() = Levels({armor});
  return health;
}
inline core::SphereColliderComponent Body(Fixed radius) {
  core::SphereColliderComponent body;
  *body.mutable_sradius() = ToStored(radius);
  return body;
}

/// A clip with "hit" triggers at these normalised times.
inline core::AnimationData Clip(const std::string& name, Fixed duration, std::initializer_list<Fixed> hits = {}) {
  core::AnimationData clip;
  clip.set_identifier(name);
  *clip.mutable_sduration() = ToStored(duration);
  for (const Fixed hit : hits) {
    core::AnimationTrigger* trigger = clip.add_triggers();
    trigger->set_identifier("hit");
    *trigger->mutable_stime() = ToStored(hit);
  }
  return clip;
}

/// Two opposing factions. Frames last 1/8 second, so that times are exact. The first frame has run already, and the
/// next begins at 0.25.
class Battle {
 public:
  GameConfig Config;
  ZozizSettings Settings{ZozizSettings::CreateDefault()};
  EntitySet Library{false};
  Scene ActiveEntities;
  Graveyard Dead;
  RandomizationManager Random;
  NavigationSystem Navigation;
  FlockSystem Flock;
  PhysicsSystem Physics;
  Timeline Time;
  Faction Attackers{0, false};
  Faction Defenders{1, false};

  /// What happened, such as "0.25 arrow appears", "0.5 knight 100 > 80", "1.5 knight leaves".
  std::vector<std::string> Log;

  explicit Battle(std::initializer_list<core::Entity> blueprints, const core::GameConfig& config = {}, int32_t seed = 1)
      : Config(config),
        ActiveEntities(&Library, &Config, &Settings),
        Dead(&ActiveEntities),
        Random(seed, &ActiveEntities),
        Navigation(&ActiveEntities),
        Flock(&Navigation, &ActiveEntities),
        Physics(&ActiveEntities),
        Time(&ActiveEntities, Fixed(1) / 8) {
    for (const core::Entity& stored : blueprints) {
      Entity* blueprint = blueprints_.emplace_back(std::make_unique<Entity>(stored)).get();
      blueprint->Freeze();
      Library.Register(blueprint);
    }
    Attackers.AddOpposingFaction(&Defenders);
    Defenders.AddOpposingFaction(&Attackers);
    ActiveEntities.EntityAdded.Add<&Battle::OnEntityAdded>(this);
    ActiveEntities.EntityRemoved.Add<&Battle::OnEntityRemoved>(this);
    SimulateFrame();
  }

  Entity* Place(const std::string& blueprint, Faction* side, const Fixed3& position, int32_t level = 1) {
    return ActiveEntities.Spawn(blueprint, [&](Entity* entity) {
      SetPosition(entity, position);
      SetFaction(entity, side);
      SetRuntimeLevel(entity, level);
    });
  }

  void SimulateFrame() {
    Time.Update();
    Flock.Update();
  }
  void RunUntil(Fixed time) {
    while (Time.CurrentTime() < time) SimulateFrame();
  }

 private:
  void Note(const Entity* who, const std::string& what) {
    Log.push_back(Time.CurrentTime().ToString() + " " + GetOriginalEntityUID(who) + " " + what);
  }
  void OnEntityAdded(IReadOnlyEntitySet*, Entity* entity) {
    Note(entity, "appears");
    if (auto* health = entity->TryGetComponent<HealthComponent>()) {
      health->HealthChanged.Add<&Battle::OnHealthChanged>(this);
    }
  }
  void OnEntityRemoved(IReadOnlyEntitySet*, Entity* entity) { Note(entity, "leaves"); }
  void OnHealthChanged(HealthComponent* health, Fixed before, Fixed after) {
    Note(health->Owner(), before.ToString() + " > " + after.ToString());
  }

  std::vector<std::unique_ptr<Entity>> blueprints_;
};

}  // namespace game
