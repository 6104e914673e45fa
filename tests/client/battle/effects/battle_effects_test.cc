// The game's own effects, on the entities of a running match.
#include <map>
#include <set>

#include "client/battle/effects/batched_particles.h"
#include "client/battle/effects/entity_effects.h"
#include "client/battle/view/graphics_interpolator.h"
#include "engine/graphics/graphics.h"
#include "simulation/abilities/add_component_on_hit_component.h"
#include "simulation/abilities/given_component.h"
#include "simulation/combat/area_effects.h"
#include "simulation/combat/health_component.h"
#include "tests/client/battle/effects/effect_app.h"
#include "tests/client/battle/test_match.h"

namespace game {

namespace {

class BattleEffects : public testing::Test {
 protected:
  SceneObject& GraphicOf(const std::string& id) const {
    return *match.Item(id).GetInterpolator<GraphicsInterpolator>().Graphic();
  }
  static size_t CountParticles(const SceneObject& object) {
    size_t count = 0;
    for (const auto& system : object.GetComponentsInChildren<ParticleSystem>()) count += system->Particles().size();
    return count;
  }
  /// Spawns a shieldman of the local player, who has no one to fight.
  Entity* AddSoldier(const Fixed3& position) const {
    Entity* soldier = nullptr;
    match.Change([&](GameModel& model) {
      soldier = model.Scene()->Spawn("shieldmen", [&](Entity* entity) {
        SetPosition(entity, position);
        SetRuntimeLevel(entity, 1);
        SetFaction(entity, model.GetPlayerFaction(0));
      });
    });
    return soldier;
  }

  ClientApp app{{{"camera.yaml", R"(
Transform: {position: [0, 30, -32], rotation: [43, 0, 0]}
Camera: {fieldOfView: 31}
)"}}};
  TestMatch match{app};
  Ref<SceneObject> camera = app.Spawn("camera.yaml");
};

/// One of each class that an area, a hit, a healer or a plague can give to a unit.
std::map<std::string, google::protobuf::Any> ListGivenComponents() {
  std::map<std::string, google::protobuf::Any> given;
  const GameData data = ReadGameData(BuildFolder() / "content");
  for (const core::Entity& blueprint : data.entities.sentities()) {
    for (const google::protobuf::Any& packed : blueprint.scomponents()) {
      if (core::AddComponentOnAreaComponent area; packed.UnpackTo(&area))
        given[area.svalue().type_url()] = area.svalue();
      if (core::AddComponentOnHitComponent hit; packed.UnpackTo(&hit)) given[hit.svalue().type_url()] = hit.svalue();
      if (blueprint.uid().ends_with("_gift")) given[packed.type_url()] = packed;
    }
  }
  // A unit that changes sides shows that by its colour.
  std::erase_if(given, [](const auto& entry) { return entry.first.ends_with("ConvertFactionComponent"); });
  return given;
}

TEST_F(BattleEffects, EveryStatusEffectIsSeenWhileItLasts) {
  struct Affected {
    std::string Name;
    Entity* Soldier;
    Component* Status = nullptr;
  };
  std::vector<Affected> all;
  const auto given = ListGivenComponents();
  ASSERT_GE(given.size(), 12u);
  for (const auto& entry : given) {
    const auto place = static_cast<int>(all.size());
    all.push_back({entry.first, AddSoldier({place % 4 * 9 - 14, 0, 10 - place / 4 * 9})});
  }
  match.Play(0.25);
  match.Change([&](GameModel&) {
    for (Affected& one : all)
      one.Status = one.Soldier->AddComponentClone(*UnpackGivenComponent(given.at(one.Name), "Test"));
  });
  match.Play(1.25, 32);
  const auto countShown = [&](const Affected& one) {
    return CountParticles(*GraphicOf(one.Soldier->UID()).FindChild("Status/Effects"));
  };
  for (const Affected& one : all) EXPECT_GT(countShown(one), 0u) << one.Name;
  app.TakePicture("battle_status_effects");

  match.Change([&](GameModel&) {
    for (const Affected& one : all) one.Soldier->DestroyComponent(one.Status);
  });
  match.Play(0.25);
  for (const Affected& one : all) EXPECT_EQ(countShown(one), 0u) << one.Name;
}

TEST_F(BattleEffects, AreasHaveTheSimulationsSizeShareTheirDrawCallsAndLeaveNothingBehind) {
  const auto countDrawCalls = [&] {
    match.Play(0.5, 32);
    return Graphics::Current().Counted().DrawCalls;
  };
  const int64_t bare = countDrawCalls();
  const size_t objects = app->GetScene().FindComponents<Transform>().size();

  const std::map<std::string, float> radii = {{"fury", 6},     {"frenzy", 6},     {"firestorm", 6}, {"bastion", 6},
                                              {"blessing", 7}, {"doom", 5},       {"spores", 5},    {"mine_fire", 4},
                                              {"blast", 3},    {"rock_blast", 3}, {"splash", 3},    {"misfortune", 7}};
  std::map<std::string, std::string> ids;
  for (const auto& area : radii) ids[area.first] = match.Spawn(area.first, 0, {0, 0, 0});
  EXPECT_LE(countDrawCalls(), bare + 8);

  for (const auto& area : radii) {
    // The rings that mark the edge.
    const SceneObject& graphic = GraphicOf(ids[area.first]);
    const Ref<SceneObject> ring =
        graphic.FindDescendant("Edge") ? graphic.FindDescendant("Edge") : graphic.FindDescendant("Ring");
    const float diameter =
        ring->GetComponent<ParticleSystem>()->Settings().Size.Max * ring->GetTransform().WorldScale().x;
    EXPECT_NEAR(diameter / 2, area.second, 0.15) << area.first;
  }
  match.Play(8, 16);
  EXPECT_EQ(app->GetScene().FindComponents<Transform>().size(), objects);
}

TEST_F(BattleEffects, AUnitShowsItsArrivalItsHealingAndItsDeath) {
  Entity* soldier = AddSoldier({0, 0, 0});
  match.Play(0.25);
  const Ref<SceneObject> status = GraphicOf(soldier->UID()).FindChild("Status");
  const auto after = [&](const std::function<void()>& change) {
    match.Play(1.5, 16);
    match.Change([&](GameModel&) { change(); });
    match.Play(0.25);
    return CountParticles(*status);
  };
  EXPECT_GT(CountParticles(*status), 0u);
  EXPECT_EQ(after([&] { TakeDamage(soldier, {soldier, 200, 0}); }), 0u);
  EXPECT_GT(after([&] { Heal(soldier, 100); }), 0u);
  EXPECT_GT(after([&] { TakeDamage(soldier, {soldier, 9000, 0}); }), 0u);
}

}  // namespace

}  // namespace game
