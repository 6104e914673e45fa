#include <gmock/gmock.h>

#include <set>
#include <string>
#include <vector>

#include "engine/models/model_renderer.h"
#include "simulation/combat/health_component.h"
#include "simulation/match/game_model.h"
#include "simulation/physics/collider_components.h"
#include "tests/client/battle/test_match.h"

namespace game {
namespace {

/// One building in the middle of a bare field.
class LoneBuilding {
 public:
  LoneBuilding(TestApp& app, const std::string& blueprint) : match_(app), id_(match_.Spawn(blueprint, 0, {0, 0, 0})) {
    match_.Play(0.5, 32);
  }

  /// The scenery that can be seen, which leaves out a tower's turret.
  std::vector<Ref<ModelRenderer>> Shown() const {
    auto models = match_.View().Container()->GetComponentsInChildren<ModelRenderer>();
    std::erase_if(models, [](const auto& model) { return model->GetModel()->Traits().Style != ModelStyle::Scenery; });
    return models;
  }

  Fixed3 ColliderSize() const {
    Fixed3 size;
    match_.Change([&](GameModel& model) { size = Find<BoxColliderComponent>(model)->Size(); });
    return size;
  }

  void LoseHealth(Fixed share, double wait) const {
    match_.Change([&](GameModel& model) {
      HealthComponent* health = Find<HealthComponent>(model);
      share < 1 ? health->SetHealth(health->MaxHealth() * (1 - share)) : health->Kill();
    });
    match_.Play(wait, 32);
  }

 private:
  template <class T>
  T* Find(GameModel& model) const {
    return model.ActiveEntities()->Get(id_)->TryGetComponent<T>();
  }

  TestMatch match_;
  std::string id_;
};

TEST(BuildingsTest, CrumbleInStagesAndLeaveAFlatRuinWithoutAShadow) {
  ClientApp app;
  for (const std::string blueprint : {"wall", "low_wall", "tower", "gate"}) {
    SCOPED_TRACE(blueprint);
    const LoneBuilding building(app, blueprint);
    std::set<const Model*> stages;
    for (const int tenths : {0, 5, 9}) {
      building.LoseHealth(Fixed(tenths) / 10, 0.5);
      ASSERT_EQ(building.Shown().size(), 1u);
      EXPECT_TRUE(building.Shown()[0]->CastsShadow());
      stages.insert(building.Shown()[0]->GetModel().Get());
    }
    EXPECT_EQ(stages.size(), 3u);

    building.LoseHealth(1, 12);
    ASSERT_EQ(building.Shown().size(), 1u);
    EXPECT_FALSE(building.Shown()[0]->CastsShadow());
    EXPECT_LT(building.Shown()[0]->WorldBounds().Max.y, 0.7f);
  }
}

TEST(BuildingsTest, FitTheirColliders) {
  ClientApp app;
  for (const char* blueprint : {"wall", "low_wall", "tower", "gate", "door", "rock", "barrow", "rift_stone"}) {
    SCOPED_TRACE(blueprint);
    const LoneBuilding building(app, blueprint);
    ASSERT_EQ(building.Shown().size(), 1u);
    const Vector3 size = building.Shown()[0]->WorldBounds().Size();
    // Roofs and battlements may jut out a little on each side.
    const Fixed3 collider = building.ColliderSize();
    EXPECT_NEAR(size.x, static_cast<float>(collider.X) + 0.8f, 1.2f);
    EXPECT_NEAR(size.z, static_cast<float>(collider.Z) + 0.8f, 1.2f);
  }
}

}  // namespace
}  // namespace game
