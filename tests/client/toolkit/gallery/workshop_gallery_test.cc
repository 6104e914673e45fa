/*
 * Works the smaller widgets of one page in a single run: buttons, a slider that drives animated
 * properties, a toggle that unlocks a button, filling images and a story with pauses. Each step
 * builds on the state left by the one before. The events fired along the way are collected and
 * compared at the end.
 */
#include "client/toolkit/effects/evaluated_properties.h"
#include "client/toolkit/resources/resource_image_display.h"
#include "client/toolkit/unused/animate_image_fill.h"
#include "engine/autoplay/scripted_player.h"
#include "engine/widgets/slider.h"
#include "tests/client/client_app.h"

namespace game {
namespace {

TEST(WorkshopGalleryTest, ThePlayerWorksTheSmallerWidgets) {
  ClientApp app;
  std::vector<std::string> events;
  app.StartFlow("test: {Start: {do: [screen: gallery/workshop.yaml]}}")
      .GetEventChannel()
      ->EventFired.Subscribe(&app, [&](const std::string& name, const EventData&) { events.push_back(name); });
  ScriptedPlayer player(*app);

  player.WaitUntilUsable("Gold/Buy");
  player.Tap("Gold/Buy");
  EXPECT_THROW(player.Tap("Gems/Buy"), ScriptedPlayerError);
  EXPECT_TRUE(player.Sees("Gold/New"));
  EXPECT_FALSE(player.Sees("Gems/New"));

  const Ref<SceneObject> forge = player.Find("Forge");
  // Passes the slider's value on to every animated property under Forge, so one drag changes all
  // of them together.
  player.Find("Bellows")->GetComponent<Slider>()->ValueChanged.Subscribe(&app, [&](float value) {
    for (const auto& property : forge->GetComponentsInChildren<IAnimatedProperty>()) property->SetValue(value);
  });
  player.Drag("Bellows/Knob", Vector2(640, 100));
  EXPECT_FALSE(player.Sees("Hotter"));
  // Angles run from 0 to 360, so 340 is a turn by 20 degrees in the negative direction.
  EXPECT_NEAR(player.Find("Blade")->GetTransform().EulerAngles().z, 340, 0.1);

  // Restock can't be tapped until ShowStores has been switched on.
  EXPECT_THROW(player.Tap("Restock"), ScriptedPlayerError);
  player.Tap("ShowStores/Text");
  EXPECT_FALSE(player.Sees("Closed"));
  player.Tap("Restock");
  EXPECT_FALSE(player.Sees("Restock/Lock"));
  const char* const GOODS[] = {"coin", "gem", "key", "scroll"};
  // The icon uses i before the animation's arguments raise it, so the targets are 0.9, 0.45, 0.3
  // and 0.225. There may be at most four displays, one for each entry of GOODS.
  for (size_t i = 0; const auto& good : player.Find("Shelves")->GetComponentsInChildren<ResourceImageDisplay>()) {
    good->DisplayData(fmt::format("ui/icons/{}.svg", GOODS[i]));
    good->Owner().Parent()->GetComponentInChildren<AnimateImageFill>()->StartAnimation(
        0, 0.9f / static_cast<float>(++i), 0.3f);
  }
  player.ScrollTo("LastShelf");

  player.Wait(1);
  const float start = player.Locate("Army").x;
  player.Tap("Onwards");
  player.Wait(2);
  // Two seconds are enough to go on past the pause, so a distance near 330 shows that the story
  // stopped there.
  EXPECT_NEAR(player.Locate("Army").x - start, 330, 5) << "the story didn't wait at its second pause";
  player.Tap("Gold/Help");
  player.Wait(0.3);
  app.TakePicture("gallery_workshop");
  player.Tap("Onwards");
  // The list is exact: no other tap may fire an event, and Complete comes only after the last
  // Onwards.
  EXPECT_THAT(events, testing::ElementsAre("ClaimGold", "Complete"));
}

}  // namespace
}  // namespace game
