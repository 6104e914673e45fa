#include <cstdlib>

#include "client/content/documents.h"
#include "client/flow/flow_runtime.h"
#include "client/menus/unit/upgrade_unit_display.h"
#include "client/player/store/purchase_result.h"
#include "client/player/units/unit_lookups.h"
#include "client/units/component_stat_display.h"
#include "client/units/unit_data_key.h"
#include "client/units/unit_inspect_model_display.h"
#include "engine/animation/animator.h"
#include "master_data/unit_prices.h"
#include "server/inventory.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"
#include "tests/client/menus/army/army_builder.h"
#include "tests/client/menus/matches/contender.h"

namespace game {
namespace {

using std::chrono_literals::operator""ms;
using testing::AllOf;
using testing::Contains;
using testing::IsEmpty;
using testing::Not;

/// Somebody who looks at units.
class Collector : public Contender {
 public:
  explicit Collector(OnlineGame& game, Draws drawing = Draws::ForPictures, PixelSize size = {1280, 720})
      : Contender(game, drawing, {}, size) {
    Client.Use();
    library_ = GetDocument<EntityLibrary>();
  }

  const Entity& Blueprint(const std::string& id) const { return *library_->Get(id); }
  std::vector<std::string> UnitIds() const {
    std::vector<std::string> ids;
    size_t position = 0;
    while (const Entity* entity = library_->Next(&position)) {
      if (GetDeployAmount(entity) > 0) ids.push_back(entity->UID());
    }
    return ids;
  }

  void Give(const std::string& id, int32_t copies) {
    Edit([&](server::Account& account) { server::AddCopies(account, Blueprint(id), copies); });
  }
  void Inspect(const std::string& id) {
    Client.Use();
    const Shared<Entity> unit(library_, library_->Get(id));
    FlowRuntime& flow = MainLayer().Runtime();
    flow.PushLayer(flow.CreateLayer("unit", std::make_shared<DataChannel>(DataChannel{{UNIT_DATA, unit}})))
        ->Activate("Input");
    Player().WaitFor("Panel/Identity");
    Player().WaitUntil("the model is there", [&] {
      const auto displays = Application.GetScene().FindComponents<UnitInspectModelDisplay>();
      return !displays.empty() && !displays[0]->Owner().Children().empty();
    });
  }
  void Leave() {
    Player().PressBack();
    Player().WaitUntilGone("Panel/Identity");
  }

 private:
  std::shared_ptr<const EntityLibrary> library_;
};

TEST(UnitScreen, EveryUnitTellsWhatItDoesInEveryLanguage) {
  const bool takesPictures = std::getenv("UNIT_PICTURES") != nullptr;
  OnlineGame game;
  Collector player(game, takesPictures ? Draws::ForPictures : Draws::Never);
  // What any unit has says nothing about its effect.
  const std::set<std::string> common = {"unitinspector_stat_deploys_label", "unitinspector_stat_cooldown_label",
                                        "unitinspector_stat_health",        "unitinspector_stat_armor",
                                        "unitinspector_stat_speed",         "unitinspector_stat_attacktarget",
                                        "unitinspector_stat_attacktype"};
  const std::vector<std::string> ids = player.UnitIds();
  EXPECT_THAT(ids, Not(IsEmpty()));
  for (const bool isOwned : {false, true}) {
    if (isOwned) {
      player.Edit([&](server::Account& account) {
        for (const std::string& id : ids) server::AddCopies(account, player.Blueprint(id), 12);
        server::AddCurrency(account, {.Gold = 5000});
      });
    }
    for (const std::string& id : ids) {
      for (const char* language : {"German", "English"}) {
        SCOPED_TRACE(id + " in " + language);
        player.Application.GetTranslations().SetCurrentLanguage(language);
        player.Inspect(id);
        player.Player().Wait(0.5);
        std::vector<std::string> effects;
        for (const auto& row : player.Application.GetScene().FindComponents<ComponentStatDisplay>()) {
          const std::string name = std::visit([](const auto& stat) { return stat.NameTerm; }, row->Data());
          if (!common.contains(name)) effects.push_back(name);
        }
        EXPECT_THAT(effects, Not(IsEmpty()));
        EXPECT_THAT(FindTextProblems(player.Application), IsEmpty());
        if (takesPictures) {
          player.Client.Use().ScreenApp::TakePicture(
              fmt::format("unit_{}_{}_{}", isOwned ? "own" : "new", id, language));
        }
        player.Leave();
      }
    }
  }
}

TEST(UnitScreen, FitsWindowsOfAnyShape) {
  for (const PixelSize size : {PixelSize(1280, 960), PixelSize(1560, 720)}) {
    OnlineGame game;
    Collector player(game, Draws::ForPictures, size);
    player.Give("pyromancer", 12);
    for (const char* id : {"pyromancer", "rift"}) {
      player.Inspect(id);
      player.TakePicture(fmt::format("unit_{}_{}x{}", id, size.x, size.y));
      player.Tap("Story");
      player.Player().WaitFor("Sheet");
      player.TakePicture(fmt::format("unit_story_{}_{}x{}", id, size.x, size.y));
      player.Player().PressBack();
      player.Player().WaitUntilUsable("Story");  // who leaves earlier has the menu in the next picture
      player.Leave();
    }
  }
}

TEST(UnitScreen, ExplainsItsNumbersAndPowers) {
  OnlineGame game;
  Collector player(game);
  player.Inspect("berserker");
  player.Tap(OnScreen("stat").At(2));
  player.Player().WaitFor(OnScreen::Text("How much damage each one can take."));
  player.TakePicture("unit_stat_help");
  player.Player().Tap("Panel/Power");
  player.Player().WaitFor("power_tooltip");
  player.TakePicture("unit_power_help");
  player.Tap(OnScreen("power_tooltip/stat").At(1));
  player.Expect("How many metres around it are affected.");
  player.Tap("ShowHelp");
  player.Player().WaitFor("Body/Texts");
  player.TakePicture("unit_help");
}

TEST(UnitScreen, AFingerTurnsTheModelUnlessItIsOnThePanel) {
  OnlineGame game;
  Collector player(game, Draws::Never);
  player.Inspect("raiders");
  const Transform& model =
      player.Application.GetScene().FindComponents<UnitInspectModelDisplay>().at(0)->GetTransform();
  const auto drag = [&](Vector2 from) {
    const float before = model.EulerAngles().y;
    player.Player().Drag(from, from - Vector2(200, 0));
    player.Player().Wait(1);
    return std::abs(model.EulerAngles().y - before);
  };
  EXPECT_GT(drag({350, 400}), 20);
  EXPECT_LT(drag({1100, 400}), 1);
}

TEST(UnitScreen, ShowsAllThatARankUpChangesAtOnce) {
  OnlineGame game;
  Collector player(game);
  const core::RankUpRequirement& price = *GetRankUpRequirementForRank(&player.Blueprint("berserker"), 0);
  player.Edit([&](server::Account& account) {
    server::AddCurrency(account, {.Gold = 20'000 - account.wallet().soft_currency()});
    server::AddCopies(account, player.Blueprint("berserker"), 16);
    server::AddCopies(account, player.Blueprint(price.scatalysttype()), price.scatalystcount());
    server::FindUnit(account, "berserker")->set_level(price.sunitlevel());
  });
  player.Inspect("berserker");
  const std::string catalysts = std::to_string(price.scatalystcount());
  EXPECT_THAT(player.Player().ReadScreen(),
              AllOf(Contains("Rank up"), Contains("2,400"), Contains(catalysts + "/" + catalysts), Contains("Fury"),
                    Contains("1,660"), Contains("+110"), Contains("Ready for the next rank")));
  player.TakePicture("unit_before_rank_up");

  int ranksUp = 0;
  std::vector<std::string> texts;
  player.Data().UnitsUpgraded.Subscribe(&player, [&](const auto&) {
    ++ranksUp;
    texts = player.Player().ReadScreen();
  });
  player.Tap("Upgrade");
  player.Player().WaitUntil("the rank is there", [&] { return ranksUp > 0; });
  EXPECT_THAT(texts,
              AllOf(Contains("Level up"), Contains("10,000"), Contains("Frenzy"), Contains("3"), Contains("4"),
                    Not(Contains("Fury")), Not(Contains("Rank up")), Not(Contains(catalysts + "/" + catalysts))));
  player.TakePicture("unit_ranks_up");
  player.Player().Wait(1);
  EXPECT_THAT(player.Player().ReadScreen(), AllOf(Contains("1,770"), Contains("17,600")));
  player.TakePicture("unit_after_rank_up");
  EXPECT_EQ(ranksUp, 1);
}

TEST(UnitScreen, IsReachedFromTheArmyWhichThenShowsTheNewLevel) {
  OnlineGame game;
  Collector player(game);
  player.Edit([&](server::Account& account) {
    server::AddCopies(account, player.Blueprint("raiders"), 12);
    account.mutable_wallet()->set_soft_currency(50);  // just what the upgrade costs
  });
  ArmyBuilder armies(player);
  armies.Open();
  player.TakePicture("unit_way_1_army");
  player.Player().Tap(armies.Card("raiders"));
  player.Tap("Upgrade/Text");
  player.Player().WaitFor(OnScreen::Text("Level up"));
  player.Player().WaitUntil("the level is there",
                            [&] { return player.Data().Data().GetUnit("raiders")->level() == 2; });
  player.TakePicture("unit_way_2_upgraded");
  player.Leave();
  player.TakePicture("unit_way_3_army");
  EXPECT_TRUE(player.Player().Sees(OnScreen::Text("2").Inside("Library")));
}

TEST(UnitScreen, SaysWhatIsMissingForAnUpgradeAndSellsTheGold) {
  OnlineGame game;
  Collector player(game);
  player.Edit([](server::Account& account) { server::AddCurrency(account, {.Gold = 1000}); });
  player.Inspect("raiders");
  player.Player().WaitUntilUsable("Panel/Upgrade");
  player.Player().TurnWheel("Panel/Upgrade", {0, 1});
  player.Tap("Upgrade");
  player.Player().WaitFor("tooltip_body/Texts/Text");
  EXPECT_THAT(player.Player().ReadScreen(), Contains(testing::HasSubstr("Copies missing")));
  player.TakePicture("unit_too_few_copies");
  EXPECT_TRUE(player.Player().Find("Upgrade")->GetComponent<Animator>()->IsInState("Dark", "Look"))
      << "the mouse has passed over it";
  player.Player().PressBack();
  player.Player().WaitUntilGone("Panel/Identity");

  player.Edit([&](server::Account& account) {
    server::AddCopies(account, player.Blueprint("raiders"), 10);
    server::AddCurrency(account, {.Gold = 20 - account.wallet().soft_currency()});
  });
  player.Inspect("raiders");
  player.Tap("Upgrade");
  player.Player().WaitFor(OnScreen::Text("Not enough gold"));
  player.TakePicture("unit_too_little_gold");
  player.Tap("Buttons/Buy");
  player.Player().WaitUntil("the upgrade has gone on",
                            [&] { return server::FindUnit(player.Account(), "raiders")->level() == 2; });
  EXPECT_EQ(player.Account().wallet().soft_currency(), 0);
}

TEST(UnitScreen, GoesOnWithAnUpgradeAfterThePlayerHasBoughtTheGold) {
  OnlineGame game;
  Collector player(game, Draws::Never);
  player.Edit([&](server::Account& account) {
    server::AddCopies(account, player.Blueprint("raiders"), 10);
    server::AddCurrency(account, {.Gold = 20 - account.wallet().soft_currency()});
  });
  player.Inspect("raiders");
  const auto end = [&](PurchaseResult result) {
    player.Client.Use();
    player.MainLayer().Runtime().Layers().front()->ActivateNode(
        "Inspector", UpgradeUnitDisplay::CONTINUE_UPGRADE_INPUT,
        std::make_shared<DataChannel>(DataChannel{{PURCHASE_RESULT_PARAMETER, result}}));
    player.Player().Wait(1);
    return player.Data().Data().GetUnit("raiders")->level();
  };
  game.Server.Game().EditAccount(player.Id,
                                 [](server::Account& account) { server::AddCurrency(account, {.Gold = 30}); });
  EXPECT_EQ(end(PurchaseResult::Canceled), 1);
  EXPECT_EQ(end(PurchaseResult::Success), 2);
}

TEST(UnitScreen, PaysForEachUpgradeOnceHoweverBadTheLink) {
  for (uint64_t seed = 1; seed <= 4; ++seed) {
    SCOPED_TRACE(seed);
    OnlineGame game(seed);
    Collector player(game, Draws::Never);
    int32_t price = 0;
    for (const auto& cost : GetCategory(game.Server.Data().Data().game.unitupgrades(), core::Common)->costs()) {
      price += cost.costcurrency();
    }
    player.Edit([&](server::Account& account) {
      server::AddCopies(account, player.Blueprint("raiders"), 1500);
      server::AddCurrency(account, {.Gold = price + 400 - account.wallet().soft_currency()});
    });
    player.Inspect("raiders");
    game.Server.Network().Faults = {.MaxDelay = 400ms, .SplitsWrites = true, .StallChance = 0.1, .CutChance = 0.1};
    // An impatient player taps whenever nothing is in the way.
    const auto level = [&] { return player.Data().Data().GetUnit("raiders")->level(); };
    for (int i = 0; i < 600 && level() < 5; ++i) {
      player.Player().Wait(0.2);
      try {
        player.Player().Tap("Upgrade/Text");
      } catch (const ScriptedPlayerError&) {
      }
    }
    game.Server.Network().Faults = {};
    game.RunFor(10);
    const server::Account account = player.Account();
    EXPECT_EQ(level(), 5);
    EXPECT_EQ(account.wallet().soft_currency(), 400);
    EXPECT_EQ(player.Data().Data().Wallet()->soft_currency(), account.wallet().soft_currency());
  }
}

TEST(UnitScreen, AnUpgradeJustBeforeASiegeCountsInItAndSoDoesTheWin) {
  OnlineGame game;
  Collector player(game, Draws::Never);
  player.Edit([&](server::Account& account) {
    for (const std::string& id : player.UnitIds()) {
      if (server::FindUnit(account, id)) server::AddCopies(account, player.Blueprint(id), 100);
    }
  });
  const int32_t gold = player.Account().wallet().soft_currency();
  player.Inspect("raiders");
  game.Server.Network().Faults = {.MinDelay = 7000ms, .MaxDelay = 7000ms};
  player.Tap("Upgrade/Text");
  player.Leave();
  player.Tap("MainMenu/Campaign");
  player.Siege.WaitForCards();
  EXPECT_THAT(player.Match()->HumanPlayer().PlayerData().army().ShortDebugString(),
              testing::HasSubstr(R"("raiders" level: 2)"));
  player.Siege.PlayOneMove();
  game.Server.Network().Faults = {};
  player.Siege.PlayToTheEnd();
  player.WaitForRewards();
  EXPECT_TRUE(player.Player().Sees(OnScreen::Text("Victory!")));
  EXPECT_GT(player.Account().wallet().soft_currency(), gold);
}

TEST(UnitScreen, TheStoryOpensWithTheLevelsAndIsMarkedUntilItWasRead) {
  OnlineGame game;
  Collector player(game);
  player.Edit([&](server::Account& account) { server::FindUnit(account, "berserker")->set_level(3); });
  player.Inspect("berserker");
  player.Player().WaitFor("Story/News");
  EXPECT_TRUE(player.Player().Sees(OnScreen::Text("2/3").Inside("Story")));
  player.Tap("Story");
  player.Player().WaitFor("Sheet");
  player.Expect("He carries the last spark of a great fire on his head.");
  player.TakePictures("unit_story");
  player.Player().PressBack();
  player.Player().WaitFor("Panel/Identity");
  player.Player().Wait(0.5);
  EXPECT_FALSE(player.Player().Sees("Story/News"));
}

TEST(UnitScreen, OnlyAUnitThatThePlayerHasCountsAsSeen) {
  OnlineGame game;
  Collector player(game, Draws::Never);
  for (const bool isOwned : {false, true}) {
    player.Inspect("warden");
    player.Leave();
    EXPECT_EQ(player.Data().Data().IsNewUnit("warden"), !isOwned);
    player.Give("warden", 1);
  }
}

}  // namespace
}  // namespace game
