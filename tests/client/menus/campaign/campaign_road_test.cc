#include "client/battle/steps/battle_data_keys.h"
#include "client/content/documents.h"
#include "client/menus/campaign/campaign_display.h"
#include "client/menus/campaign/campaign_map.h"
#include "client/menus/campaign/map_land.h"
#include "engine/app/app.h"
#include "engine/graphics/screen.h"
#include "schemas/protocol/account.pb.h"
#include "tests/client/menus/army/army_builder.h"
#include "tests/client/menus/matches/contender.h"

namespace game {

namespace {

using std::chrono_literals::operator""ms;
using enum ZozizNodeData::State;

/// Somebody in the menus around the campaigns and events.
class Campaigner : public Contender {
 public:
  using Contender::Contender;

  /// Has won that many sieges of a campaign's first difficulty, and is in no campaign.
  void Win(int32_t campaign, int32_t sieges, int32_t next = 0) {
    Edit([=](server::Account& account) { AddWins(account, campaign, 0, sieges, next); });
    Data().Data().SetOnGoingCampaign(std::nullopt);
  }
  /// A novice would sometimes lose.
  void BecomeStrong() {
    Edit([](server::Account& account) {
      for (auto& unit : *account.mutable_units()) unit.set_level(5);
    });
  }

  std::vector<ZozizNodeData::State> Sieges() {
    std::vector<ZozizNodeData::State> states;
    for (const auto& node : Application.GetScene().FindComponents<ZozizNodeDisplay>())
      states.push_back(node->Data().Is);
    return states;
  }
  /// A part of a difficulty's button.
  OnScreen Difficulty(int32_t campaign, int32_t index, const std::string& part = "Play") {
    for (const auto& button : Application.GetScene().FindComponents<CampaignDifficultySelector>()) {
      const DifficultySelectionData& data = button->Data().SelectionData;
      if (data.CampaignId == campaign && data.DifficultyIndex == index) return button->Owner().FindChild(part);
    }
    throw ScriptedPlayerError("There is no such difficulty");
  }
  /// Taps through a story. Afterwards the map takes touches.
  void ReachMap(const std::string& picture = "") {
    for (int line = 1;; ++line) {
      Player().WaitUntil("a story or a map is there",
                         [&] { return Player().Sees("TellOn") || Player().Sees("Siege"); });
      Player().Wait(picture.empty() ? 0.8 : 3);  // a picture is taken of the whole line
      if (!Player().Sees("TellOn")) break;
      if (!picture.empty()) TakePicture(picture + "_story_" + std::to_string(line));
      Tap("TellOn");
    }
    Player().WaitUntilUsable("Siege/Attack", 30);
  }
  void Fight() {
    Tap("Siege/Attack");
    Siege.WaitForCards();
    Siege.PlayToTheEnd();
    WaitForRewards();
    LeaveResult();
  }
  /// Fights the sieges of the first campaign, which has no map, until that many are won.
  void WinFirstSteps(int32_t count) {
    while (Account().progress_size() == 0 || Account().progress(0).siegeswon() < count) {
      Tap("MainMenu/Campaign");
      Siege.WaitForCards();
      Siege.PlayToTheEnd();
      WaitForRewards();
      ReturnToMenu();
    }
  }
  /// Fights from the map until that many sieges of the first difficulty are won.
  void WinOnMap(int32_t count) {
    while (Account().progress_size() < 2 || Account().progress(1).siegeswon() < count) {
      ReachMap();
      Fight();
    }
  }
  void ExpectMessage(const std::string& title) {
    Player().WaitFor(OnScreen::Text(title).Inside("Ribbon"));
    Player().Wait(0.4);
  }
};

TEST(CampaignRoad, LeadsThroughTwoCampaignsToTheNext) {
  OnlineGame game;
  Campaigner hero(game);
  hero.BecomeStrong();
  hero.WinFirstSteps(2);
  hero.Tap("MainMenu/Campaign");
  hero.Player().Wait(4);
  hero.Tap(hero.Difficulty(1, 0));
  hero.ReachMap();
  for (int siege = 0; siege < 4; ++siege) {
    EXPECT_EQ(std::ranges::count(hero.Sieges(), COMPLETED), siege);
    hero.Fight();
    hero.WinOnMap(siege + 1);  // where the first attempt failed
    if (siege < 3) hero.ReachMap();
  }
  hero.WaitUntilAt("Campaigns");
  hero.Player().Wait(6);
  const auto cards = hero.Application.GetScene().FindComponents<CampaignDisplay>();
  ASSERT_EQ(cards.size(), 2);
  EXPECT_FALSE(cards[1]->Data()->IsLocked);
  hero.Tap(hero.Difficulty(2, 0));
  hero.ReachMap();
}

TEST(CampaignRoad, TheRaidersGrowTheWolvesJoinAndTheirArmyOutlastsARestart) {
  OnlineGame game;
  Campaigner hero(game);
  hero.Edit(GameUser::TakeDailyReward);
  ArmyBuilder armies(hero);
  hero.WinFirstSteps(1);
  armies.Open();
  hero.Tap(armies.Card("raiders"));
  hero.Tap("Upgrade/Text");
  hero.Player().WaitUntil("the raiders have grown",
                          [&] { return hero.Data().Data().GetUnit("raiders")->level() == 2; });
  hero.Player().PressBack();
  hero.Player().WaitUntilUsable("Library");
  armies.Leave();
  hero.WinFirstSteps(2);
  hero.Tap("MainMenu/Campaign");
  hero.Player().Wait(4);
  hero.Tap(hero.Difficulty(1, 0));
  hero.WinOnMap(1);

  hero.ReachMap();
  hero.Player().PressBack();
  armies.Open();
  hero.Tap(OnScreen::Text("Army 02"));
  const std::pair<const char*, size_t> places[] = {{"pyromancer", 0}, {"wolves", 2}, {"raiders", 3}, {"leapers", 4}};
  for (const auto& [unit, slot] : places) hero.Player().Drag(armies.Card(unit), armies.Slot(slot));
  hero.Tap("Library/Next");
  hero.Player().Wait(1);
  hero.Player().Drag(armies.Card("bombard"), armies.Slot(6));
  const ArmyBuilder::UnitIds army = {"pyromancer", "", "wolves", "raiders", "leapers", "", "bombard", ""};
  EXPECT_EQ(armies.Shown(), army);
  armies.Leave();
  EXPECT_TRUE(hero.Player().Sees(OnScreen::Text("Pyromancer").Inside("MainMenu")));
  hero.Tap("MainMenu/Campaign");
  hero.WinOnMap(2);

  const ArmyBuilder::UnitIds first = armies.OnServer(0);
  hero.Relaunch();
  hero.ReachMenu();
  EXPECT_TRUE(hero.Player().Sees(OnScreen::Text("Pyromancer").Inside("MainMenu")));
  EXPECT_EQ(hero.Data().Data().GetUnit("raiders")->level(), 2);
  armies.Open();
  EXPECT_EQ(armies.Shown(), army);
  EXPECT_EQ(armies.OnServer(1), army);
  EXPECT_EQ(armies.OnServer(0), first);
}

TEST(Campaigns, SayWhatTheyHoldAndWhatOpensThem) {
  for (const auto& [size, name] :
       {std::pair(PixelSize(1280, 720), ""), {PixelSize(1024, 768), "_4_3"}, {PixelSize(1560, 720), "_wide"}}) {
    OnlineGame game;
    Campaigner hero(game, Draws::ForPictures, {}, size);
    const auto show = [&, shape = std::string(name)](const std::string& what) { hero.TakePicture(what + shape); };
    hero.Win(0, 2);
    hero.Win(1, 2, 2);
    hero.Tap("MainMenu/Campaign");
    hero.Player().Wait(2);
    show("campaigns");
    hero.Tap(hero.Difficulty(1, 1));
    hero.ExpectMessage("Not open yet");
    hero.Player().PressBack();
    hero.Tap("Picture/More");
    hero.ExpectMessage("The Road of Embers");
    show("campaign_lore");
    hero.Player().PressBack();
    hero.Tap(hero.Difficulty(1, 2, "Rewards"));
    hero.Player().Wait(3);
    show("rewards");
    const OnScreen unit = OnScreen("Portraits/unit").At(0);
    hero.Tap(unit);
    hero.Player().WaitFor("Panel/Identity");
    hero.Player().PressBack();
    hero.Player().WaitFor(unit);
    hero.Player().Wait(1);
    hero.Player().PressBack();

    hero.Tap(hero.Difficulty(1, 0, "Again"));
    hero.ExpectMessage("Start over?");
    show("start_over");
    hero.Player().PressBack();
    hero.Tap(hero.Difficulty(1, 0));
    hero.ReachMap("campaign_1" + std::string(name));
    EXPECT_THAT(hero.Sieges(), testing::ElementsAre(COMPLETED, COMPLETED, CURRENT, CLOSED));
    hero.Expect("A rival blocks the road, and now you have a gate to lose too.");
    show("map_embers");

    hero.Tap("Campaigns");
    hero.Player().Wait(1);
    game.Server.Network().Faults = {.MinDelay = 500ms, .MaxDelay = 500ms};
    hero.Tap(hero.Difficulty(1, 0, "Again"));
    hero.Tap(OnScreen::Text("Start over"));
    hero.Player().Wait(0.4);
    hero.Player().PressBack();
    hero.Player().Wait(2);
    EXPECT_EQ(hero.Account().progress(1).nextsiege(), 0);
    EXPECT_FALSE(hero.Player().Sees(hero.Difficulty(1, 0, "Again"))) << "the player stays until it has started over";

    game.Server.Network().Faults = {};
    hero.Edit([](server::Account& account) { account.mutable_progress(1)->set_siegeswon(4); });
    hero.Player().Wait(3);
    const Ref<CampaignDisplay> next = hero.Application.GetScene().FindComponents<CampaignDisplay>().at(1);
    EXPECT_FALSE(next->Data()->IsLocked) << "a win that is confirmed late opens the next campaign";
    hero.Edit([](server::Account&) {});
    EXPECT_TRUE(next) << "without news, the cards stay";
  }
}

TEST(Campaigns, TheMapOpensWithItsLandOnASlowDeviceAndAfterTheWindowHasGrown) {
  OnlineGame game;
  double frame = OnlineGame::STEP;
  Campaigner hero(game, Draws::ForPictures, [&](double) { game.Step(frame); });
  hero.Win(0, 2);
  hero.Data().SetOnGoingCampaign(1, 0);
  hero.Data().MarkStoryRead("Campaign1");
  const auto expectLand = [&] {
    hero.Tap("MainMenu/Campaign");
    hero.Player().WaitFor("Backdrop/Map");
    EXPECT_TRUE(hero.Application.GetScene().FindComponents<MapLand>().at(0)->GetComponent<RawImage>()->IsEnabled());
  };
  frame = 0.2;
  expectLand();
  frame = OnlineGame::STEP;
  hero.ReachMap();
  hero.Player().PressBack();
  hero.Player().Wait(1);
  CurrentScreen().SetNativeSize({2340, 1080});
  expectLand();
}

TEST(Campaigns, SayWhyNoSiegeCanBegin) {
  OnlineGame game;
  Campaigner hero(game);
  hero.Edit([](server::Account& account) {
    Contender::AddWins(account, 1, 0, 4);
    Contender::AddWins(account, 2, 0, 4);
    Contender::AddWins(account, 2, 1, 2, 2);
    for (auto& forge : *account.mutable_forges()) forge.set_keyid("embers_alpha");
  });
  hero.Win(0, 2);
  hero.Tap("MainMenu/Campaign");
  hero.Player().Wait(2);
  hero.Tap(hero.Difficulty(2, 1));
  hero.ReachMap();
  EXPECT_THAT(hero.Sieges(), testing::ElementsAre(COMPLETED, COMPLETED, CURRENT, CLOSED));
  hero.Tap("Siege/Attack");
  hero.ExpectMessage("No room for a key");
  hero.Player().PressBack();
  hero.Player().Wait(0.5);

  for (const auto& army : Services::Get<PlayerDataService>().Data().Armies()) {
    for (auto& slot : army->Slots()) slot.Equip(nullptr);
  }
  hero.Tap("Siege/Attack");
  hero.ExpectMessage("No army");
  hero.Tap(OnScreen::Text("Build army"));
  hero.Player().WaitFor("Library");
  hero.Player().Wait(0.5);
  hero.Player().PressBack();
  hero.ReachMap();

  dtos::account::Notification maintenance;
  maintenance.set_type(dtos::account::Notification::NOTIFICATION_MAINTENANCE_5_MIN);
  ServerConnection().Publish(msgtypes::Notification, maintenance);
  game.RunFor(1);
  hero.Tap("Siege/Attack");
  hero.ExpectMessage("Maintenance ahead");
}

TEST(Campaigns, HaveAStoryAndAMapWithRoomForAllSieges) {
  ClientApp app({}, {.Drawing = Draws::Never});
  const auto library = GetDocument<core::CampaignLibrary>();
  std::vector<std::pair<Campaign, std::string>> all;
  for (const auto& campaign : library->pvecampaigns()) all.emplace_back(Campaign(campaign), "campaign");
  for (const auto& event : library->pveevents()) all.emplace_back(Campaign(event), "event");
  for (const auto& [campaign, kind] : all) {
    const Ref<CampaignAsset> asset = CampaignAsset::Load(campaign);
    ASSERT_TRUE(asset) << campaign.Asset();
    EXPECT_TRUE(app->GetAssets().Load<SceneObject>(asset->StorySound)) << asset->StorySound;
    for (size_t i = 0; i < asset->StoryScenes.size(); ++i) {
      EXPECT_TRUE(app->GetAssets().Load<SceneObject>(asset->StoryScenes[i])) << asset->StoryScenes[i];
      const std::string term = fmt::format("{}_{}_story_{}", kind, campaign.Id(), i + 1);
      EXPECT_TRUE(app->GetTranslations().HasTerm(term)) << term;
    }
    if (kind == "campaign" && campaign.Id() == 0) continue;
    const auto map = app->GetAssets().Load<SceneObject>(asset->MapAsset);
    ASSERT_TRUE(map) << asset->MapAsset;
    for (const core::CampaignDifficulty& difficulty : campaign.Difficulties()) {
      EXPECT_EQ(std::ssize(map->FindChild("Sieges")->Children()), difficulty.sieges_size()) << asset->MapAsset;
    }
  }
}

TEST(Events, LeadFromTheMenuOverTheMapToTheEnd) {
  OnlineGame game;
  Campaigner hero(game, Draws::ForPictures);
  hero.BecomeStrong();
  hero.Data().EventProgressUpdated.Raise();  // the event has changed
  hero.TakePicture("menu_events_locked");
  EXPECT_FALSE(hero.Player().Sees("Event/Countdown")) << "it would cover what opens the events";
  hero.Tap("MainMenu/Event");
  hero.ExpectMessage("Reach chapter 2");
  hero.Player().PressBack();
  hero.Win(0, 2);
  hero.Win(1, 4);
  hero.Player().Wait(1);
  hero.TakePicture("menu_events");
  hero.Tap("MainMenu/Event");
  hero.Player().Wait(1);
  hero.TakePictures("events");
  hero.Player().Drag(Vector2(900, 300), Vector2(400, 300));
  hero.Player().Wait(1);
  hero.Expect("Both gates send battering rams. Clear the way for yours.");
  hero.TakePictures("events_announced");
  EXPECT_EQ(hero.Application.GetScene().FindComponents<CampaignDisplay>().size(), 2) << "each event once";
  hero.Player().Drag(Vector2(400, 300), Vector2(900, 300));
  hero.Player().Wait(1);
  hero.Tap(hero.Difficulty(1, 1, "Rewards"));
  hero.Player().Wait(2);
  hero.TakePicture("rewards_event");
  hero.Player().PressBack();
  hero.Tap(hero.Difficulty(1, 0));
  hero.ReachMap("event_1");
  hero.TakePicture("map_ghouls");
  hero.Fight();
  hero.ReachMap();
  EXPECT_THAT(hero.Sieges(), testing::ElementsAre(COMPLETED, CURRENT, CLOSED));

  game.Step(65 * 3600);
  game.RunFor(3);
  hero.WaitUntilAt("EventCampaigns");
  hero.Player().Wait(2);
  hero.TakePicture("events_next");
}

TEST(Events, TheChosenDifficultyIsPlayed) {
  OnlineGame game;
  Campaigner hero(game, Draws::Never);
  hero.Win(0, 2);
  hero.Edit([&](server::Account& account) {
    Contender::AddWins(account, 1, 0, 4);
    server::EventProgress* event = account.add_events();
    event->set_event(1);
    event->set_run(hero.Data().Data().EventProgress()->OngoingEvents.at(0).Message.instanceid());
    for (const auto& [difficulty, won] : {std::pair(0, 3), {1, 1}}) {
      server::DifficultyProgress* progress = event->add_progress();
      progress->set_campaign(1);
      progress->set_difficulty(difficulty);
      progress->set_siegeswon(won);
      progress->set_nextsiege(won % 3);
    }
  });
  hero.Tap("MainMenu/Event");
  hero.Player().Wait(1);
  EXPECT_FALSE(LookFor(hero.Difficulty(1, 0), Need::Usable)) << "it is won for good";
  hero.Tap(hero.Difficulty(1, 1));
  hero.ReachMap();
  EXPECT_THAT(hero.Sieges(), testing::ElementsAre(COMPLETED, CURRENT, CLOSED));
}

TEST(Events, SayWhatOpensThemUntilTheyAreOver) {
  OnlineGame game;
  Campaigner hero(game, Draws::Never);
  hero.Win(0, 2);
  hero.Win(1, 4);
  hero.Tap("MainMenu/Event");
  hero.Player().Wait(1);
  hero.Tap(hero.Difficulty(1, 1));
  hero.ExpectMessage("Not open yet");
  hero.Player().PressBack();
  hero.Tap(hero.Difficulty(2, 0));  // of the next event
  hero.ExpectMessage("Not yet");
  hero.Player().PressBack();
  hero.Client.Network->HoldsLinks = true;
  hero.Client.CutLinks();
  game.Step(65 * 3600);
  hero.Expect("Over");
  hero.Tap(hero.Difficulty(1, 1));
  hero.Player().Wait(1);
  EXPECT_FALSE(hero.Player().Sees("Ribbon"));
}

}  // namespace

}  // namespace game
