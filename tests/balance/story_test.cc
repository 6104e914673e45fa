// What players meet in the real game data.
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <filesystem>
#include <map>
#include <set>
#include <tuple>

#include "balance/career.h"
#include "balance/played_career.h"
#include "balance/trials.h"
#include "base/files.h"
#include "engine/localization/translations.h"
#include "master_data/campaigns.h"
#include "master_data/event_schedule.h"
#include "master_data/reward_keys.h"
#include "master_data/yaml_reader.h"
#include "schemas/client/tutorial.pb.h"
#include "server/inventory.h"
#include "simulation/entities/entity_extensions.h"
#include "tests/balance/real_data.h"
#include "tests/project_folders.h"

namespace game {
namespace {

const core::CampaignLibrary& RealCampaigns() { return RealData().Data().campaigns; }

TEST(StoryTest, EveryUnitAndCatalystCanBeWon) {
  Career career(RealData(), 1);
  for (const core::CampaignZoziz* step : GetStoryOrder(RealCampaigns())) career.Win(step->firsttimerewards());
  for (const core::Arena& arena : RealCampaigns().pvparenas()) {
    for (int wins = 0; wins < 1000; ++wins) career.Win(arena.rewards());
  }
  for (const Entity* blueprint : RealData().Blueprints()) {
    if (GetDeployAmount(blueprint) == 0 && !IsCatalyst(blueprint)) continue;
    const dtos::inventory::Unit* owned = server::FindUnit(career.Account(), blueprint->UID());
    EXPECT_TRUE(owned && owned->xp() > 1)  // more than the copy that a new account has
        << blueprint->UID() << " has to be in an sRewardUnitTable of a siege or an arena (content/campaigns.yaml).";
  }
}

TEST(StoryTest, HeroesCanReachTheirNextRankBeforeTheBlackKeep) {
  for (int32_t luck = 0; luck < 20; ++luck) {
    Career career(RealData(), luck);
    for (const core::CampaignZoziz* step : GetStoryOrder(RealCampaigns())) {
      if (step->gamedata().uid() == "blight_4") break;
      career.Win(step->firsttimerewards());
    }
    for (const char* hero : {"berserker", "pyromancer", "windwalker"}) {
      const core::RankUpRequirement& rankUp = GetRankUpRequirements(RealData().Blueprints().Get(hero))->at(0);
      const dtos::inventory::Unit* held = server::FindUnit(career.Account(), rankUp.scatalysttype());
      EXPECT_TRUE(held && held->xp() >= rankUp.scatalystcount()) << hero;
    }
  }
}

// The server tells of a reward's units only among the contents of a key.
TEST(StoryTest, UnitsComeWithAKeyThatOpensAtOnce) {
  for (const core::CampaignZoziz* step : GetStoryOrder(RealCampaigns())) {
    for (const core::RewardData* rewards : GetAllRewards(*step)) {
      if (rewards->maxunitscount() == 0) continue;
      ASSERT_EQ(rewards->srewardkeytable_size(), 1) << step->gamedata().uid();
      const core::RewardData::Entry& entry = rewards->srewardkeytable(0);
      EXPECT_TRUE(entry.value() >= 1 && GetKey(RealData().Data().keys, entry.key())->forgetime() == 0) << entry.key();
    }
  }
}

int32_t CountCopies(const Career& career, const std::string& unitId) {
  const dtos::inventory::Unit* owned = server::FindUnit(career.Account(), unitId);
  return owned ? owned->xp() : 0;
}

// The screen of an event's rewards shows all its units with the keys of each difficulty, and praises the whole house.
TEST(EventTest, EachDifficultyGivesAllUnitsOfTheEventsHouse) {
  for (const core::PveEvent& event : RealCampaigns().pveevents()) {
    const std::vector<std::string> units = GetUnlockableUnitIds(Campaign(event));
    const core::House house = GetHouse(RealData().Blueprints().Get(units.at(0)));
    for (const Entity* blueprint : RealData().Blueprints()) {
      const bool isOfHouse = GetHouse(blueprint) == house && !IsCatalyst(blueprint);
      EXPECT_EQ(std::ranges::count(units, blueprint->UID()), isOfHouse)
          << "The sRewardUnitTable of " << event.sasset() << " (content/campaigns.yaml) has to name all units of "
          << core::House_Name(house) << " once, and no others. Look at " << blueprint->UID() << ".";
    }
    for (const core::CampaignDifficulty& difficulty : event.difficulties()) {
      Career career(RealData(), 1);
      std::map<std::string, int32_t> before;
      for (const std::string& unit : units) before[unit] = CountCopies(career, unit);
      for (int run = 0; run < 100; ++run) {
        for (const core::CampaignZoziz& step : difficulty.sieges()) career.Win(step.firsttimerewards());
      }
      for (const std::string& unit : units) EXPECT_GT(CountCopies(career, unit), before[unit]) << unit;
    }
  }
}

TEST(EventTest, OneRunsAtAnyTimeOfTenYears) {
  const core::ScheduledEvents& schedule = RealData().Data().scheduledEvents;
  std::set<std::string> ids;
  std::chrono::sys_seconds end = GetRun(schedule.events(0))->Start;
  EXPECT_LE(end, std::chrono::sys_days(std::chrono::year(2026) / 12 / 27));
  for (const core::ScheduledEvent& event : schedule.events()) {
    const EventRun run = GetRun(event).value();
    EXPECT_EQ(run.Start, end) << run.Id;
    EXPECT_TRUE(ids.insert(run.Id).second) << run.Id;
    EXPECT_TRUE(GetEventCampaign(RealCampaigns(), run.EventId)) << run.Id;
    end = run.End;
  }
  EXPECT_GE(end, std::chrono::sys_days(std::chrono::year(2036) / 12 / 24));
}

std::set<std::string> GetStoryTerms() {
  std::set<std::string> terms;
  const auto addCampaign = [&](const Campaign& campaign, std::string_view kind) {
    terms.insert({campaign.Title(), campaign.Description(), campaign.Lore()});
    for (int i = 0; i < campaign.Difficulties().size(); ++i) {
      terms.insert(GetDifficultyName(i));
      const bool hasMap = kind == "event" || campaign.Id() > 0;
      for (int siege = 1; hasMap && siege <= campaign.Difficulties()[i].sieges_size(); ++siege) {
        const std::string name = fmt::format("{}_{}_zoziz_{}", kind, campaign.Id(), siege);
        terms.insert({name + "_title", name + "_description"});
      }
    }
  };
  for (const core::Campaign& campaign : RealCampaigns().pvecampaigns()) addCampaign(Campaign(campaign), "campaign");
  for (const core::PveEvent& event : RealCampaigns().pveevents()) addCampaign(Campaign(event), "event");
  for (const core::Arena& arena : RealCampaigns().pvparenas()) terms.insert({GetTitle(arena), GetDescription(arena)});
  client::TutorialData tutorial;
  ReadYaml(SourceFolder() / "content/tutorial.yaml", &tutorial);
  for (const auto* tips : {&tutorial.ingametips(), &tutorial.inspectionphasetips()}) {
    for (const auto& tip : *tips) {
      terms.insert(tip.stipheader());
      terms.insert(tip.stiptexts().begin(), tip.stiptexts().end());
    }
  }
  return terms;
}

TEST(StoryTest, HasAllItsTexts) {
  Translations translations;
  for (const auto& file : std::filesystem::directory_iterator(SourceFolder() / "content/translations")) {
    translations.ImportCsv(ReadFile(file.path()), file.path().filename().string());
  }
  for (const std::string& term : GetStoryTerms()) EXPECT_TRUE(translations.HasTerm(term)) << term;
}

// These play few matches, and only catch a large shift. `play_bots` gives the real figures.

TEST(StoryTest, TheSlowestBotWinsTheFirstSieges) {
  for (const size_t position : {0u, 1u}) {
    const std::string& siege = GetStoryOrder(RealCampaigns())[position]->gamedata().uid();
    EXPECT_EQ(TrySiege(RealData(), siege, position, {.Matches = 4, .Threads = 1, .Skill = 0}).Levels[0].Wins, 4);
  }
}

TEST(StoryTest, TheLastSiegeTakesUpgrades) {
  const std::vector<const core::CampaignZoziz*> story = GetStoryOrder(RealCampaigns());
  const SiegeTrial trial =
      TrySiege(RealData(), story.back()->gamedata().uid(), story.size() - 1, {.Matches = 10, .Threads = 1});
  EXPECT_EQ(trial.Levels[0].Wins, 0);
  EXPECT_GT(trial.Levels.back().Wins, 0);
}

TEST(PlayedCareerTest, GetsThroughAFirstDayAndRepeatsExactly) {
  const auto play = [] { return PlayCareer(RealData().Data(), {.Days = 1}).back(); };
  const CareerDay day = play();
  EXPECT_GT(day.Sieges, 6);
  EXPECT_GT(day.ArmyLevel, 2);
  EXPECT_GT(day.RankedMatches, 0);
  EXPECT_EQ(day.SpareCopies, 0);
  const CareerDay again = play();
  EXPECT_EQ(std::tie(again.Sieges, again.Owned.Gold, again.Copies, again.Rating, again.Hours),
            std::tie(day.Sieges, day.Owned.Gold, day.Copies, day.Rating, day.Hours));
}

TEST(TrialThreads, GiveTheSameFiguresAsOneThread) {
  const core::Arena& arena = RealCampaigns().pvparenas(0);
  const auto play = [&](int32_t threads) {
    return TryArena(RealData(), arena, arena.sieges(0).uid(), {.Matches = 2, .Threads = threads});
  };
  const ArenaTrial alone = play(1);
  const ArenaTrial together = play(3);
  EXPECT_EQ(alone.FirstSide.Seconds, together.FirstSide.Seconds);
  double score = 0;
  for (const auto& [house, tally] : alone.Houses) {
    EXPECT_EQ(tally.Matches, 6);  // against three others, on both sides
    EXPECT_EQ(tally.Seconds, together.Houses.at(house).Seconds);
    score += tally.Score();
  }
  EXPECT_DOUBLE_EQ(score, 2);  // each win is another house's loss
}

}  // namespace
}  // namespace game
