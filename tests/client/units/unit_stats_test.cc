/*
 * Checks what a unit's screen shows: the texts of a stat row, and the model with its animations.
 * The first test hands one row a series of stats and reads its two labels after each. The second
 * logs a client in, shows units one after another, and follows the display by its `Loaded` signal
 * and by the states of the model's clip player.
 */
#include <gmock/gmock.h>

#include "client/units/component_stat_display.h"
#include "client/units/unit_inspect_model_display.h"
#include "engine/animation/clip_player.h"
#include "engine/graphics/camera.h"
#include "engine/text/label.h"
#include "simulation/entities/entity_library.h"
#include "tests/client/online_client.h"

namespace game {
namespace {

TEST(UnitStats, ARowShowsTheValueAndWhatTheNextLevelAdds) {
  ClientApp app({}, {.Drawing = Draws::Never});
  const Ref<SceneObject> row = app.Spawn("kit/parts/stat.yaml", app.Spawn("kit/screen.yaml").Get());
  // Gives "-" for a label that is hidden, by itself or with its whole row, so that the table below
  // can tell hidden from empty.
  const auto read = [&](const char* name) {
    const Ref<SceneObject> label = row->FindDescendant(name);
    return row->IsActive() && label->IsActive() ? label->GetComponent<Label>()->Text() : "-";
  };
  const ComponentStatBase upgradable{"unitinspector_stat_health", "unitinspector_stat_health_description", true};
  const ComponentStatBase plain{"unitinspector_stat_health", "unitinspector_stat_health_description"};
  // Each case has the expected value and the expected gain. The gain is the difference to the next
  // level: 1700 - 1540 gives "+160", and 10% after 15% gives "-5%". It is hidden if the levels are
  // equal, if the stat is not upgradable, as with 80 and 88, and for a text. A value of 0 hides
  // the value as well.
  const std::pair<ComponentStat, std::pair<std::string, std::string>> cases[] = {
      {ComponentStatFixed{upgradable, 1540, 1700, "0.#", ""}, {"1,540", "+160"}},
      {ComponentStatFixed{upgradable, Fixed(0.15), Fixed(0.1), "0.#%", ""}, {"15%", "-5%"}},
      {ComponentStatFixed{upgradable, Fixed(3.5), Fixed(3.5), "0.##", "Components/statunit_time"}, {"3.5 s", "-"}},
      {ComponentStatFixed{plain, 80, 88, "0.#", ""}, {"80", "-"}},
      {ComponentStatFixed{plain, Fixed::BigNumber, 0, "0.#", ""}, {"∞", "-"}},
      {ComponentStatInt{upgradable, 4, 5, "N0", ""}, {"4", "+1"}},
      {ComponentStatText{upgradable, "unitinspector_stat_attacktype_melee"}, {"Melee", "-"}},
      {ComponentStatFixed{upgradable, 0, 5, "0.#", ""}, {"-", "-"}},
  };
  for (const auto& [stat, texts] : cases) {
    row->GetComponent<ComponentStatDisplay>()->SetData(stat);
    // The same row is used for each case, so this also shows that nothing of the previous stat
    // stays behind.
    app.Frames(60);
    EXPECT_EQ(std::pair(read("Value"), read("Next")), texts) << ToString(stat);
  }
}

TEST(UnitStats, AModelIsLoadedOnceFramedAndMoved) {
  OnlineGame game;
  OnlineClient& client = game.AddClient({}, {{"stage.yaml", R"(
/Camera: {Transform: {position: [0, 2, -12]}, Camera: {}}
/Place: {UnitInspectModelDisplay: {modelCamera: Camera}}
)"}});
  ASSERT_TRUE(client.LogIn());
  const std::shared_ptr<const EntityLibrary> library =
      client.Get<ResourceManagerService>().LoadBlueprints()->GetAsset();
  const Ref<SceneObject> stage = client.Use().Spawn("stage.yaml");
  const Ref<UnitInspectModelDisplay> display = stage->GetComponentInChildren<UnitInspectModelDisplay>();
  int loads = 0;
  display->Loaded.Subscribe(&client, [&] { ++loads; });
  const auto show = [&](const char* id) {
    display->DisplayModel({Shared<Entity>(library, library->Get(id))});
    game.RunFor(1);
  };
  show("berserker");
  // Showing the same unit again must keep its model, so the counter stays at 1.
  show("berserker");
  EXPECT_EQ(loads, 1);
  EXPECT_THAT(stage->GetComponentInChildren<Camera>()->FieldOfView(), testing::AllOf(testing::Gt(15), testing::Lt(40)));

  const Ref<ClipPlayer> player = display->GetComponentInChildren<ClipPlayer>();
  // The model moves while any state besides the default one is enabled; the default one doesn't
  // count.
  const auto isMoving = [&] {
    return std::ranges::any_of(
        player->States(), [&](const ClipState& state) { return &state != player->DefaultState() && state.IsEnabled; });
  };
  EXPECT_FALSE(isMoving());
  display->PlayUpgradeAnimation();
  // After 0.3 seconds the upgrade animation must still be running, and 5 seconds later it must
  // have ended by itself.
  game.RunFor(0.3);
  EXPECT_TRUE(isMoving());
  game.RunFor(5);
  EXPECT_FALSE(isMoving());

  show("raiders");
  EXPECT_EQ(loads, 2);
  display->Clear();
  game.RunFor(0.1);
  EXPECT_FALSE(display->GetComponentInChildren<ClipPlayer>());
  // Nothing is checked after this call: it just has to get by without a model, which `Clear` has
  // removed.
  display->PlayDiscoverAnimation();
}

}  // namespace
}  // namespace game
