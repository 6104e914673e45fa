/*
 * Drives a small screen through ScriptedPlayer, as a scripted test of a game would, and checks
 * what gets clicked or which error explains why nothing could be. PlayedApp builds the screen from
 * PLAYED_SCREEN and notes the last clicked button. Waiting and holding run on the client's own
 * clock, and a step function passed to the player can advance several clients together.
 */
#include "engine/autoplay/scripted_player.h"

#include <gmock/gmock.h>

#include <functional>
#include <string>
#include <utility>

#include "base/files.h"
#include "engine/widgets/button.h"
#include "tests/engine/input/touch_app.h"

namespace game {
namespace {

using testing::HasSubstr;

// Positions count from the middle of a 640 x 360 screen with y upwards. Popup covers x from 340
// and y up to 190. It hides Buried (490 to 550, 50 to 110) completely, but leaves the top 20
// pixels of Peeking (150 to 210) free although its middle is covered. Other objects each have one
// reason why they can't be touched, so moving or resizing something here can change which error is
// found first.
constexpr const char* PLAYED_SCREEN = R"(
/Menu:
  RectTransform: {anchors: Fill}
  /Ok:
    RectTransform: {position: [-200, 100], size: 60}
    Image: {color: "#C8C8C8"}
    Button: {colors: {pressed: [0.5, 0.5, 0.5, 1]}}
    /Caption: {RectTransform: {anchors: Fill}, Label: {text: "<b>Jä</b>!", size: 14}}
  /Row: {RectTransform: {position: [-100, 100], size: 60}, Image: {}, Button: {}}
  /Other:
    RectTransform: {}
    /Row: {RectTransform: {position: [0, 100], size: 60}, Image: {}, Button: {}}
  /Peeking: {RectTransform: {position: [100, 0], size: 60}, Image: {}, Button: {}}
  /Buried: {RectTransform: {position: [200, -100], size: 60}, Image: {}, Button: {}}
  /Locked: {RectTransform: {position: [100, 100], size: 60}, Image: {}, Button: {interactable: false}}
  /Stuck: {RectTransform: {position: [200, 100], size: 60}, Image: {}, Slider: {interactable: false}}
  /Far: {RectTransform: {position: [900, 0], size: 60}, Image: {}}
  /Flat: {RectTransform: {size: 0}, Image: {}}
  /Ghost: {RectTransform: {position: [-200, 0], size: 60}, Image: {raycastTarget: false}}
  /Faded: {RectTransform: {size: 60}, Image: {}, CanvasGroup: {alpha: 0, blocksRaycasts: false}}
  /Drawer:
    active: false
    RectTransform: {}
    /Secret: {RectTransform: {position: [-200, -100], size: 60}, Image: {}}
  /Window:
    RectTransform: {position: [-100, -100], size: 20}
    RectMask: {}
    /Clipped: {RectTransform: {position: [0, 100], size: 20}, Image: {}}
/Popup:
  RectTransform: {anchors: BottomRight, size: [300, 190]}
  Image: {}
  /Ok: {RectTransform: {size: 20}, Image: {}, Button: {}}
)";

// Without an error it returns a text that no expectation contains, so the matcher fails and shows
// it. Exceptions of other types pass through.
std::string ErrorOfPlaying(const std::function<void()>& action) {
  try {
    action();
  } catch (const ScriptedPlayerError& error) {
    return error.what();
  }
  return "no error";
}

struct PlayedApp : TouchApp {
  explicit PlayedApp(Draws draws = Draws::Never) : TouchApp(PLAYED_SCREEN, {}, draws) {
    for (const Ref<Button>& button : Root->GetComponentsInChildren<Button>()) {
      // The parent's name is included because there are two buttons called Ok and two called Row.
      button->Clicked.Subscribe(
          this, [this, button] { Clicked = button->Owner().Parent()->Name() + "/" + button->Owner().Name(); });
    }
  }

  std::string Clicked;
};

TEST(ScriptedPlayerTest, FindsThingsByNamePathAndText) {
  PlayedApp app;
  // Text is compared without its tags. A path such as Menu/Row also matches a Row deeper below
  // Menu, which is why At can pick a second one.
  const std::pair<OnScreen, const char*> cases[] = {
      {OnScreen::Text("Jä!"), "Menu/Ok"},
      {"Popup/Ok", "Popup/Ok"},
      {OnScreen("Row").Inside("Menu/Other"), "Other/Row"},
      {OnScreen("Menu/Row").At(0), "Menu/Row"},
      {OnScreen("Menu/Row").At(1), "Other/Row"},
      {"Peeking", "Menu/Peeking"},
  };
  for (const auto& [thing, clicked] : cases) {
    app.Player.Tap(thing);
    EXPECT_EQ(app.Clicked, clicked) << thing.ToString();
  }

  // Of two with one name, it takes the one that isn't covered.
  GetRectTransform(app["Popup"]).FillParent();
  app.Player.Tap("Ok");
  EXPECT_EQ(app.Clicked, "Popup/Ok");
}

TEST(ScriptedPlayerTest, SaysWhyItCannotDoSomething) {
  PlayedApp app;
  // Text has to match as a whole, so "Jä" doesn't find "Jä!". Far is reported at x = 320 + 900 =
  // 1220, and the bare point at x = 700 lies beyond the width of 640.
  const std::pair<ScriptedPlayer::Place, const char*> cases[] = {
      {"Nothing", "Can't tap \"Nothing\": it is missing"},
      {OnScreen::Text("Jä"), "the text \"Jä\": it is missing"},
      {OnScreen("Row").At(2), "it is missing, there are 2"},
      {"Row", "ambiguous between \"screen/Menu/Row\"; \"screen/Menu/Other/Row\""},
      {"Buried", "\"screen/Menu/Buried\" is covered by \"screen/Popup\""},
      {"Locked", "is disabled, because the widget \"Locked\" isn't interactable"},
      {"Far", "is off screen at (1220, 180)"},
      {Vector2(700, 5), "off screen"},
      {"Clipped", "outside its mask"},
      {"Flat", "has no size"},
      {"Ghost", "catches no touches"},
      {"Faded", "is invisible, because a canvas group"},
      {"Secret", "is invisible, because \"Drawer\" is inactive"},
  };
  for (const auto& [place, error] : cases) {
    EXPECT_THAT(ErrorOfPlaying([&, &place = place] { app.Player.Tap(place); }), HasSubstr(error));
  }
  EXPECT_THAT(ErrorOfPlaying([&] { app.Player.Drag("Stuck", "Locked"); }), HasSubstr("is disabled"));
  EXPECT_THAT(ErrorOfPlaying([&] { app.Player.ScrollTo("Clipped"); }), HasSubstr("outside its mask"));
  EXPECT_THAT(ErrorOfPlaying([&] { app.Player.Type("a"); }), HasSubstr("no field is taking text"));
  // None of the refused taps may have clicked something on the way.
  EXPECT_EQ(app.Clicked, "");
  // Quitting comes last, since the player can't go on after it.
  app->Quit();
  EXPECT_THAT(ErrorOfPlaying([&] { app.Player.Wait(1); }), HasSubstr("has quit"));
}

TEST(ScriptedPlayerTest, WaitsWithinALimitOfTheClientsTime) {
  PlayedApp app;
  app.Root->GetTransform().CallLater(3, [&] { app["Drawer"].SetActive(true); });
  app["Popup"].Destroy(5);
  // Gives up at 2 s, one second before the drawer opens. The next wait goes on from there and ends
  // at 3 s, and Buried becomes usable when the popup is destroyed at 5 s.
  EXPECT_THAT(ErrorOfPlaying([&] { app.Player.WaitFor("Secret", 2); }),
              testing::AllOf(HasSubstr("Waited 2 s for \"Secret\""), HasSubstr("inactive")));
  app.Player.WaitFor("Secret");
  EXPECT_NEAR(Time().RealTime(), 3, 0.05);
  app.Player.WaitUntilUsable("Buried");
  EXPECT_NEAR(Time().RealTime(), 5, 0.05);
  EXPECT_THAT(ErrorOfPlaying([&] { app.Player.WaitUntilGone("Row", 1); }), HasSubstr("still shown"));
}

TEST(ScriptedPlayerTest, TwoPlayersWorkTwoClientsThatKeepInStep) {
  PlayedApp first, second;
  // Both players advance both clients, so the first client's press stays down while the second
  // player holds for a second. The clock check at the end confirms that the first client went
  // along.
  const auto step = [&](double seconds) {
    first->Frame(seconds);
    second->Frame(seconds);
  };
  first->GetScreen().SetResolution({1280, 720});
  ScriptedPlayer one(*first, step), two(*second, step);
  one.Press("Menu/Ok");
  two.Hold("Popup/Ok", 1);
  one.Release();
  EXPECT_EQ(first.Clicked, "Menu/Ok");
  EXPECT_EQ(second.Clicked, "Popup/Ok");
  EXPECT_GT(first->GetClock().RealTime(), 1);
}

TEST(ScriptedPlayerTest, SavesAPictureInTheMiddleOfAPress) {
  PlayedApp app(Draws::ForPictures);
  app.Player.Press("Menu/Ok");
  app.Player.SavePicture(app.Folder().Path() / "press.png");
  // The point lies just inside the button's lower left corner at (90, 250), clear of the caption.
  // The pressed colour halves 0xC8 to 0x64.
  EXPECT_THAT(DecodePng(ReadFile(app.Folder().Path() / "press.png")).At(95, 255), IsColor(0x646464));
}

}  // namespace
}  // namespace game
