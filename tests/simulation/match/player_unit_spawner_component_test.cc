/*
 * Places a spawner on a map, plays the match for 1.75 seconds and compares a log of the entities
 * that come and go. The watcher listens to the active entities and writes down time, name, level
 * and position of each arrival, reading previews through their own component and other entities
 * through the general accessors.
 */
#include "simulation/match/player_unit_spawner_component.h"

#include <gmock/gmock.h>

#include "simulation/match/preview_components.h"
#include "tests/simulation/match/duel.h"

namespace game {
namespace {

using testing::ElementsAre;

TEST(PlayerUnitSpawnerComponent, DeploysAsAPlayerWould) {
  struct Watcher {
    void OnEntityAdded(IReadOnlyEntitySet*, Entity* entity) {
      const auto* preview = entity->TryGetComponent<PreviewInfoComponent>();
      const std::string what = preview ? "preview of " + preview->IsPreviewFor() : GetOriginalEntityUID(entity);
      const int32_t level = preview ? preview->Level() : GetRuntimeLevel(entity);
      events.push_back(match->CurrentTime().ToString() + " " + what + " " + std::to_string(level) + " at " +
                       GetPosition(entity).ToString("0.#"));
      EXPECT_EQ(preview ? preview->FactionID() : GetFactionIdentifier(entity), 1);
    }
    void OnEntityRemoved(IReadOnlyEntitySet*, Entity* entity) {
      events.push_back(entity->HasComponent<PreviewInfoComponent>() ? "preview leaves" : "spawner leaves");
    }
    GameModel* match;
    std::vector<std::string> events;
  };
  core::PlayerUnitSpawnerComponent spawner;
  *spawner.mutable_sspawndelay() = ToStored(1);
  spawner.set_sunitid("archer");
  Duel duel;
  duel.Rules.set_inputframedelay(4);
  *duel.Blueprints.add_sentities() = StoredEntity("nothing");
  *duel.Map.add_entitydata() = OnSide("ambush", "nothing", 1, {0, 0, -30}, spawner, Level(3));
  const auto match = duel.Build();
  Watcher watcher{match.get(), {}};
  // Hooked up after Build, so the log doesn't begin with the spawner's own arrival.
  match->ActiveEntities()->EntityAdded.Add<&Watcher::OnEntityAdded>(&watcher);
  match->ActiveEntities()->EntityRemoved.Add<&Watcher::OnEntityRemoved>(&watcher);
  Play(match.get(), Fixed(1.75));
  // The preview stands for half a second, from 1.125 to 1.625, and is gone before the three
  // archers join, one unit apart. They have the spawner's level 3, and the spawner leaves last.
  EXPECT_THAT(watcher.events, ElementsAre("1.125 preview of archer 3 at (0, 0, -30)", "preview leaves",
                                          "1.625 archer 3 at (-1, 0, -30)", "1.625 archer 3 at (0, 0, -30)",
                                          "1.625 archer 3 at (1, 0, -30)", "spawner leaves"));
}

}  // namespace
}  // namespace game
