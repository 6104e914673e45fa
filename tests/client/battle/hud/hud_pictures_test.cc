// These leave a picture of every state of the HUD in build/pictures/. With HUD_PICTURES=1 they do so for three shapes
// of screens.
#include <gmock/gmock.h>

#include <cstdlib>

#include "client/platform/settings/game_settings.h"
#include "client/platform/settings/quality_settings.h"
#include "engine/canvas/rect_transform.h"
#include "engine/graphics/screen.h"
#include "schemas/protocol/match_relay.pb.h"
#include "tests/client/battle/hud/played_siege.h"

namespace game {

namespace {

const std::pair<const char*, PixelSize> SCREEN_SHAPES[] = {
    {"16x9", {1280, 720}}, {"4x3", {1024, 768}}, {"19.5x9", {1560, 720}}};

Rect GetScreenRect(const SceneObject& object) {
  const std::array<Vector3, 4> corners = GetRectTransform(object).WorldCorners();
  return Rect::FromMinMax(corners[0], corners[2]);
}

bool Overlap(const Rect& a, const Rect& b) {
  return glm::all(glm::lessThan(glm::max(a.Min(), b.Min()), glm::min(a.Max(), b.Max())));
}

TEST(HudPicturesTest, NoControlCoversAnotherOrLeavesTheScreen) {
  PlayedSiege siege;
  siege.Enter("embers_3");
  for (const auto& [shape, size] : SCREEN_SHAPES) {
    CurrentScreen().SetNativeSize(size);
    siege.Player.Wait(0.1);
    std::vector<std::pair<const char*, Rect>> placed;
    for (const char* name :
         {"Pause", "Tip", "OwnGates/Crest", "Timer", "EnemyGates/Crest", "Stacks", "Recharge", "fury", "firestorm"}) {
      const Rect rect = GetScreenRect(*siege.Player.Find(name));
      const Rect screen = Rect::FromMinMax(Vector2(0), Vector2(size));
      EXPECT_TRUE(screen.Contains(rect.Min()) && screen.Contains(rect.Max())) << name << " at " << shape;
      for (const auto& [other, taken] : placed)
        EXPECT_FALSE(Overlap(rect, taken)) << name << ", " << other << " at " << shape;
      placed.emplace_back(name, rect);
    }
  }
}

void TakePicturesOfADuel(const std::string& shape, PixelSize size, bool takesAll) {
  PlayedSiege siege({.Size = size});
  ScriptedPlayer& player = siege.Player;
  const auto take = [&](const char* state, bool always = false) {
    if (always || takesAll) siege.Client.Use().TakePicture(fmt::format("hud_{}_{}", state, shape));
  };
  const auto field = Vector2(size) * Vector2(0.52f, 0.5f);
  siege.FillArmy(1, "", {0, 2, 6});

  siege.Load("embers_3");
  player.Wait(0.7);
  take("loading");
  player.WaitUntilUsable("Understood");
  player.Wait(0.5);
  take("tip");
  siege.Siege.WaitForCards();
  player.Tap(siege.CardPoint("leapers"));
  player.Wait(0.5);
  take("inspection", true);
  player.Tap(OnScreen::Text("Army 03"));
  player.Wait(0.5);
  take("empty_army");
  player.Tap(OnScreen::Text("Army 01"));
  player.Wait(0.5);

  siege.Hold("bombard", siege.Siege.ZonePoint(-0.6f));
  player.Wait(0.5);
  take("preview");
  player.Release();
  player.Wait(1);
  siege.Hold("leapers", field);
  take("too_early");
  player.Release();
  player.Wait(4);
  siege.Hold("firestorm", field);
  player.Wait(0.3);
  take("power");
  player.Release();
  player.Tap(siege.CardPoint("fury"));
  player.Wait(0.5);
  take("power_tooltip");
  if (!takesAll) return;

  while (siege.Game().View().Time() < 52 && siege.Siege.PlayOneMove()) continue;
  take("fight");
  siege.ShowNotices();
  ServerConnection().Publish(msgtypes::MultiplayerStatusChange, dtos::multiplayer::MultiplayerStatusChange());
  App::Current().GetTranslations().SetCurrentLanguage("de");
  player.Tap(siege.CardPoint("leapers"));
  player.Wait(0.5);
  take("notice_german");
  GameSettings::Get<PostEffectsSetting>().SetCurrentStep(1);  // for the frosted glass
  GameSettings::Get<PostEffectsSetting>().Apply();
  player.Tap("Pause");
  player.Wait(0.5);
  take("pause");
}

TEST(HudPicturesTest, EveryState) {
  const bool takesAll = std::getenv("HUD_PICTURES") != nullptr;
  for (const auto& [shape, size] : SCREEN_SHAPES) {
    TakePicturesOfADuel(shape, size, takesAll);
    if (!takesAll) break;
  }
}

}  // namespace

}  // namespace game
