#include <gmock/gmock.h>

#include <set>
#include <string>

#include "engine/app/engine_callback_service.h"
#include "engine/audio/audio_manager.h"
#include "tests/client/battle/audio/playing_sounds.h"
#include "tests/client/battle/hud/played_siege.h"

namespace game {

namespace {

TEST(HudSounds, TellOfTheStartAndOfCardsThatAreReadyAgain) {
  std::set<std::string> heard;
  PlayedSiege siege;
  siege.Enter();
  siege.Player.Wait(5);
  const SceneObject& manager = CurrentScene().FindComponents<AudioManager>().at(0)->Owner();
  EXPECT_THAT(ListPlayingSounds(manager), testing::ElementsAre("battle")) << "the menu's music has made room";

  Services::Get<EngineCallbackService>().UpdateEvent.Subscribe(&siege, [&] {
    for (const std::string& name : ListPlayingSounds(manager)) heard.insert(name);
  });
  siege.Deploy("berserker");
  siege.Player.Wait(2);
  EXPECT_THAT(heard, testing::IsSupersetOf({"battle_start", "card_played", "deploy_hero"}));
  EXPECT_FALSE(heard.contains("card_ready"));
  siege.WaitForRecharge();
  siege.Player.Wait(0.5);
  EXPECT_TRUE(heard.contains("card_ready"));
}

}  // namespace

}  // namespace game
