
/*
 * Asks for several sprites in quick succession and checks that the image ends up with the right
 * one once frames have passed.
 */
#include "client/toolkit/resources/resource_image_display.h"

#include "engine/canvas/image.h"
#include "tests/client/client_app.h"

namespace game {
namespace {

TEST(ResourceImageDisplay, ShowsTheLastSpriteThatWasAskedFor) {
  ClientApp app({{"icon.yaml", "{RectTransform: {}, Image: {}, ResourceImageDisplay: {}}"}}, {.Drawing = Draws::Never});
  const Ref<SceneObject> icon = app.Spawn("icon.yaml");
  const auto display = icon->GetComponent<ResourceImageDisplay>();
  const auto shown = [&] {
    app.Frames(2);
    return icon->GetComponent<Image>()->GetSprite()->Name();
  };
  display->DisplayData("ui/orb.svg");
  display->DisplayData("ui/pip.svg");
  EXPECT_EQ(shown(), "ui/pip.svg");
  // The second call cancels the orb's load but doesn't clear the image, so the pip stays.
  display->DisplayData("ui/orb.svg");
  display->DisplayData("");
  EXPECT_EQ(shown(), "ui/pip.svg");

  icon->SetActive(false);
  // A request made while inactive must be kept until activation.
  display->DisplayData("ui/badge.svg");
  icon->SetActive(true);
  EXPECT_EQ(shown(), "ui/badge.svg");
}

}  // namespace
}  // namespace game
