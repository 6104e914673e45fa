// A match of two players who besiege each other's gates.
#pragma once

#include <algorithm>

#include "schemas/factions.pb.h"
#include "schemas/match.pb.h"
#include "schemas/sieges.pb.h"
#include "simulation/entities/entity_library.h"
#include "simulation/match/game_input.h"
#include "simulation/match/game_model.h"
#include "tests/simulation/combat/bombardment.h"
#include "tests/simulation/soldiers.h"

namespace game {

/// Adds what a blueprint needs to be deployed.
inline core::Entity Deployable(core::Entity blueprint, Fixed cooldown, int32_t amount) {
  core::DeployCooldownComponent wait;
  *wait.mutable_scooldown() = Levels({cooldown});
  core::InventoryUnitComponent inventory;
  inventory.set_deployamount(amount);
  core::PreviewGraphicComponent preview;
  preview.set_spreviewgraphic("ghost");
  // The three messages have different types, so they are handled through pointers to their common
  // base. The pointers refer to locals and are used up within this loop.
  for (const google::protobuf::Message* component :
       std::initializer_list<const google::protobuf::Message*>{&wait, &inventory, &preview}) {
    AnyUtils::Set(blueprint.add_scomponents(), *component);
  }
  return blueprint;
}

template <class... Components>
core::Entity OnSide(const std::string& id, const std::string& blueprint, int32_t side, const Fixed3& position,
                    const Components&... components) {
  core::TransformComponent place;
  *place.mutable_sposition() = ToStored(position);
  // The extra components come last, after the reference, the side and the place that all entities
  // made here have.
  return StoredEntity(id, InstanceOf(blueprint), MemberOf(side), place, components...);
}

template <class Command>
core::PlayerInputFrame InputOf(int32_t player, const std::vector<Command>& commands) {
  core::PlayerInputFrame input;
  input.set_playernumber(player);
  // A frame made here has commands of one type, packed in the order given. An empty list yields a
  // frame that names just the player.
  for (const Command& command : commands) *input.add_scommands() = PackCommand(command);
  return input;
}

template <class Command>
Command About(const std::string& entity, Fixed progress = 0) {
  Command command;
  command.set_sentity(entity);
  *command.mutable_stime() = ToStored(progress);
  return command;
}
template <class Command>
Command At(const std::string& entity, const Fixed3& position, Fixed progress = 0) {
  auto command = About<Command>(entity, progress);
  // Command types differ in the name of their position field. The choice is made at compile time:
  // a type without sposition must have starget, or the call does not compile.
  if constexpr (requires { command.mutable_sposition(); }) {
    *command.mutable_sposition() = ToStored(position);
  } else {
    *command.mutable_starget() = ToStored(position);
  }
  return command;
}

/// The data for a match. Tests modify it before they call Build.
class Duel {
 public:
  // Build copies the blueprints, so changing them afterwards affects later matches but not those
  // already built.
  core::EntityLibrary Blueprints;
  // By default a frame lasts an eighth, so eight frames make up one unit of match time.
  core::GameConfig Rules;
  core::Zoziz Map;
  core::Entity Objectives;
  std::vector<core::ZozizPlayer> Players;

  Duel() {
    core::GroupDeployComponent squad;
    // The three offsets lie side by side along x, one unit apart. The squad is given to the archer
    // alone.
    for (const int32_t x : {-1, 0, 1}) *squad.add_sdeploymentoffsets() = ToStored(Fixed3(x, 0, 0));
    core::HeroComponent hero;
    hero.add_spowers("rain");
    // The numbers are the cooldown and the deploy amount: the swordsman has 2 and 3. Entries
    // without Deployable cannot be deployed by a player; they are placed on the map or referred to
    // by id.
    for (const core::Entity& blueprint :
         {Deployable(Swordsman(), 2, 3), Deployable(With(Archer(), squad), 4, 2), Deployable(Named("king", hero), 8, 1),
          Deployable(Rain(), 10, 0), Deployable(StoredEntity("catapult", Health(100), Body(1), Catapult()), 2, 2),
          Wall(), Turret(), Gate(), StoredEntity("blast"), StoredEntity("arrow"), StoredEntity("stone")}) {
      *Blueprints.add_sentities() = blueprint;
    }
    *Rules.mutable_sframeduration() = ToStored(Fixed(1) / 8);
    *Rules.mutable_scriticalhitmultiplier() = ToStored(2);
    *Rules.mutable_smaxpairdistance() = ToStored(4);
    for (const int32_t side : {0, 1}) {
      // Side 0 lies at negative z and side 1 at positive z: the gates stand at -10 and 10, the
      // turrets two units behind them at -12 and 12. Both turrets are at x = 5, so the map is
      // mirrored in z only.
      const int32_t front = side == 0 ? -1 : 1;
      const std::string number = std::to_string(side);
      *Map.add_entitydata() = OnSide("gate" + number, "gate", side, {0, 0, 10 * front});
      *Map.add_entitydata() = OnSide("turret" + number, "turret", side, {5, 0, 12 * front});
      // These ids must match blueprints added above. "rain" is not in the army, as it belongs to
      // the king as a power.
      Players.push_back(Player("player" + number, {"swordsman", "archer", "king", "catapult"}));
    }
    core::ObjectiveDestroyGates destroy;
    destroy.set_instantwin(true);
    core::ObjectiveOutOfUnits starve;
    starve.set_instantlose(true);
    Objectives = StoredEntity("duel", destroy, starve);
  }

  static core::ZozizPlayer Player(const std::string& id, std::initializer_list<const char*> army) {
    core::ZozizPlayer player;
    player.set_playerid(id);
    for (const char* unit : army) {
      player.mutable_army()->add_units()->set_id(unit);
      // add_units appends, so the last element is the unit whose id was just set.
      player.mutable_army()->mutable_units()->rbegin()->set_level(1);
    }
    return player;
  }

  /// The Duel must outlive the matches that it builds.
  std::unique_ptr<GameModel> Build(int32_t seed = 1) & {
    // The match refers to the library and the objectives without owning them, so the Duel keeps
    // both. They live on the heap, so their addresses stay valid when another Build makes the
    // vectors grow. The & on the method forbids a call on a temporary Duel, whose data would be
    // gone at once.
    library_.push_back(std::make_unique<EntityLibrary>(Blueprints));
    objectives_.push_back(std::make_unique<Entity>(Objectives));
    return std::make_unique<GameModel>(seed, Map, objectives_.back().get(), Players, *library_.back(),
                                       GameConfig(Rules));
  }

 private:
  template <class Component>
  static core::Entity With(core::Entity blueprint, const Component& component) {
    // The blueprint is taken by value, so the caller's message is left as it was.
    AnyUtils::Set(blueprint.add_scomponents(), component);
    return blueprint;
  }
  template <class Component>
  static core::Entity Named(const std::string& id, const Component& component) {
    core::Entity blueprint = With(Swordsman(), component);
    // Takes the place of the swordsman's id, as two blueprints with one id could not be told apart
    // by a lookup.
    blueprint.set_uid(id);
    return blueprint;
  }
  static core::Entity Gate() {
    core::BoxColliderComponent stones;
    *stones.mutable_ssize() = ToStored(Fixed3(6, 8, 2));
    return StoredEntity("gate", Health(3000), stones, core::NavigationBlockerComponent(), core::QuantumGateComponent());
  }

  std::vector<std::unique_ptr<EntityLibrary>> library_;
  std::vector<std::unique_ptr<Entity>> objectives_;
};

/// Simulates frames until the match reaches the time.
inline void Play(GameModel* match, Fixed until) {
  while (match->CurrentTime() < until) match->SimulateFrame();
}

}  // namespace game
