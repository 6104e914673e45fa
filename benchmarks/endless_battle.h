#pragma once

#include <algorithm>
#include <memory>
#include <vector>

#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"
#include "simulation/match/game_model.h"

namespace game {

/// A battle that is kept at a constant number of units: half of them fight, the others walk.
class EndlessBattle {
 public:
  EndlessBattle(const EntityLibrary& blueprints, const core::GameConfig& config, int32_t unitCount)
      : owned_(std::make_unique<GameModel>(1, GetMap(), nullptr, GetPlayers(), blueprints, GameConfig(config))),
        match_(*owned_) {
    for (const int32_t side : {0, 1}) {
      const Fixed3 place(side == 0 ? -34 : 34, 0, side == 0 ? 38 : -38);
      Spawn("gate", 1 - side, place);
      gates_[side] = place;
    }
    for (int32_t i = 0; i < unitCount; ++i) places_.push_back(GetPlace(i, unitCount));
    match_.Scene()->EntityAdded.Add<&EndlessBattle::OnEntityAdded>(this);
  }

  GameModel* Match() { return &match_; }
  /// The new owner must keep it for as long as this battle is used.
  std::unique_ptr<GameModel> TakeMatch() { return std::move(owned_); }
  int64_t SpawnCount() const { return spawnCount_; }

  /// Respawns dead units, and moves walkers that have arrived back to their start.
  void Reinforce() {
    for (Place& place : places_) {
      if (!place.Unit || IsDead(place.Unit)) place.Unit = Spawn(place.Blueprint, place.Side, place.Position);
      if (!place.IsWalking) continue;
      const Fixed3 way = GetPosition(place.Unit) - gates_[place.Side];
      if (way.Magnitude() < 12) SetPosition(place.Unit, place.Position);
    }
  }

 private:
  struct Place {
    const char* Blueprint;
    int32_t Side;
    Fixed3 Position;
    bool IsWalking;
    Entity* Unit = nullptr;
  };

  static core::Zoziz GetMap() { return {}; }
  static std::vector<core::ZozizPlayer> GetPlayers() {
    std::vector<core::ZozizPlayer> players(2);
    players[0].set_playerid("a");
    players[1].set_playerid("b");
    return players;
  }

  static Place GetPlace(int32_t i, int32_t count) {
    const int32_t side = i % 2;
    const int32_t place = i / 4;
    if (i % 4 >= 2) {
      // In a column along the edge, towards the gate at its end.
      const int32_t front = side == 0 ? 1 : -1;
      return {"raiders", side, Fixed3(-34 * front + place % 3, 0, (place / 3 % 30 - 38) * front), true};
    }
    // Opposite each other, in groups all over the middle.
    const int32_t columns = std::max(1, Fixed::RoundToInt(Fixed::Sqrt(Fixed(count) / 4)));
    const Fixed spacing = Fixed(36) / columns;
    const char* blueprint = place % 3 == 2 ? "crossbowmen" : side == 0 ? "raiders" : "shieldmen";
    return {blueprint, side, Fixed3(place % columns * spacing - 18, 0, place / columns * spacing - 18 + side * 2),
            false};
  }

  Entity* Spawn(const char* blueprint, int32_t side, const Fixed3& position) {
    return match_.Scene()->Spawn(blueprint, [&](Entity* entity) {
      SetPosition(entity, position);
      SetRuntimeLevel(entity, 1);
      SetFaction(entity, match_.GetPlayerFaction(side));
    });
  }

  void OnEntityAdded(IReadOnlyEntitySet*, Entity*) { ++spawnCount_; }

  std::unique_ptr<GameModel> owned_;
  GameModel& match_;
  Fixed3 gates_[2];
  std::vector<Place> places_;
  int64_t spawnCount_ = 0;
};

}  // namespace game
