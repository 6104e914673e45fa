/*
 * Checks the lookups in the campaign library: battles by uid or by position, titles, rewards, the
 * order of arenas, starts of events and maps that vary by player. Library builds one small library
 * with deliberate traps, such as two campaigns with the same id, steps without a battle, a uid
 * used twice and arenas with equal ratings, and most of the tests on campaigns read from it.
 * Results are often compared by address, so the functions have to return pointers into the library
 * and not to copies.
 */
#include "master_data/campaigns.h"

#include <gmock/gmock.h>

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::ThrowsMessage;

// Adds entries one by one in the given order and lets an id come twice, which the tests on order
// and duplicates need.
void AddRewards(google::protobuf::RepeatedPtrField<core::RewardData::Entry>* table,
                std::initializer_list<std::pair<const char*, float>> entries) {
  for (const auto& [id, value] : entries) {
    auto* entry = table->Add();
    entry->set_key(id);
    entry->set_value(value);
  }
}

core::CampaignZoziz Step(const char* uid) {
  core::CampaignZoziz step;
  step.mutable_gamedata()->set_uid(uid);
  return step;
}

/// A story with two difficulties, an event, and arenas for players with ratings from 0, 100, 100 and 200.
core::CampaignLibrary Library() {
  core::CampaignLibrary library;
  core::Campaign* story = library.add_pvecampaigns();
  story->set_id(3);
  // This step has no game data, so the list of all battles has a null pointer in its place.
  story->add_difficulties()->add_sieges();  // without a battle
  core::CampaignDifficulty* hard = story->add_difficulties();
  for (const char* uid : {"bridge", "harbour", "castle"}) *hard->add_sieges() = Step(uid);
  AddRewards(hard->mutable_sieges(0)->mutable_firsttimerewards()->mutable_srewardkeytable(), {{"p", 1}, {"q", 1}});
  AddRewards(hard->mutable_sieges(1)->mutable_firsttimerewards()->mutable_srewardkeytable(),
             {{"q", 1}, {"", 1}, {"r", 1}});
  AddRewards(hard->mutable_sieges(1)->mutable_rewards()->mutable_srewardkeytable(), {{"s", 1}});
  AddRewards(hard->mutable_sieges(0)->mutable_rewards()->mutable_srewardunittable(), {{"knight", 1}});
  AddRewards(hard->mutable_sieges(2)->mutable_firsttimerewards()->mutable_srewardunittable(),
             {{"archer", 1}, {"knight", 1}});
  // Has the same id as the story, but a single difficulty. Lookups by id have to stop at the first
  // one, or GetZoziz with difficulty 1 would find nothing.
  library.add_pvecampaigns()->set_id(3);
  library.mutable_pvecampaigns(1)->add_difficulties()->add_sieges();

  core::PveEvent* event = library.add_pveevents();
  event->set_id(7);
  *event->add_difficulties()->add_sieges() = Step("tournament");
  for (const int32_t rating : {0, 100, 100, 200}) {
    core::Arena* arena = library.add_pvparenas();
    // The arena is already added when the size is read, so the ids run from 1 to 4 and are one
    // more than the positions.
    arena->set_id(library.pvparenas_size());
    arena->set_minimumplayerrating(rating);
  }
  library.mutable_pvparenas(2)->add_sieges()->set_uid("duel");
  // The event has a battle with this uid too, which shows where GetZozizData looks first.
  library.mutable_pvparenas(2)->add_sieges()->set_uid("tournament");
  AddRewards(library.mutable_pvparenas(2)->mutable_rewards()->mutable_srewardunittable(), {{"knight", 1}});
  return library;
}

TEST(Campaigns, FindBattlesByTheirUids) {
  const core::CampaignLibrary library = Library();
  // The index holds positions, not ids: the castle is in campaign 0, whose id is 3, in difficulty
  // 1 as step 2.
  EXPECT_EQ(IsPve(library, "castle"), (CampaignIndex{0, 1, 2}));
  EXPECT_EQ(IsPve(library, "duel"), std::nullopt);
  EXPECT_EQ(IsPve(library, ""), std::nullopt);
  EXPECT_EQ(IsPveEvent(library, "tournament"), (CampaignIndex{0, 0, 0}));
  // This is the position of the arena as well; its id is 3.
  EXPECT_EQ(IsPvp(library, "tournament"), 2);
  EXPECT_EQ(IsPvp(library, "castle"), std::nullopt);

  EXPECT_EQ(GetZozizData(library, "castle"), &library.pvecampaigns(0).difficulties(1).sieges(2).gamedata());
  // The arena's battle comes before the event's here. GetPveEventZoziz on the next line gets to
  // the event's own.
  EXPECT_EQ(GetZozizData(library, "tournament"), &library.pvparenas(2).sieges(1));
  EXPECT_EQ(GetPveEventZoziz(library, "tournament"), &library.pveevents(0).difficulties(0).sieges(0).gamedata());
  EXPECT_EQ(GetZozizData(library, "moon"), nullptr);
  std::vector<std::string> uids;
  for (const core::ZozizData* zoziz : GetSieges(library)) uids.push_back(zoziz ? zoziz->uid() : "none");
  // Stories come first, then events, then arenas, each in stored order. The uid that is used twice
  // is listed twice.
  EXPECT_THAT(uids, ElementsAre("none", "bridge", "harbour", "castle", "none", "tournament", "duel", "tournament"));

  // The campaign is given by its id, but difficulty and battle by their positions.
  EXPECT_EQ(GetZoziz(library, 3, 1, 0), &library.pvecampaigns(0).difficulties(1).sieges(0));
  struct Case {
    int32_t campaign, difficulty, zoziz;
  };
  // In turn: an unknown id, a third difficulty where there are two, a fourth battle where there
  // are three, two negative positions, and the id of an event, which isn't searched for here.
  for (const auto& [campaign, difficulty, zoziz] :
       {Case{4, 0, 0}, Case{3, 2, 0}, Case{3, 1, 3}, Case{3, -1, 0}, Case{3, 1, -1}, Case{7, 0, 0}}) {
    EXPECT_EQ(GetZoziz(library, campaign, difficulty, zoziz), nullptr);
  }
}

TEST(Campaigns, AreStoriesAndEvents) {
  const core::CampaignLibrary library = Library();
  EXPECT_EQ(GetPveCampaign(library, CampaignType::PVECampaign, 3)->Title(), "campaign_3_title");
  EXPECT_EQ(GetPveCampaign(library, CampaignType::PVEEventCampaign, 7)->NotificationTitle(),
            "event_7_notification_title");
  EXPECT_FALSE(GetPveCampaign(library, CampaignType::PVEEventCampaign, 3));
  // There is an arena with id 3, but arenas aren't campaigns of this kind.
  EXPECT_FALSE(GetPveCampaign(library, CampaignType::PVPArena, 3));
  EXPECT_EQ(GetDescription(library.pvparenas(0)), "arena_1_description");
  EXPECT_EQ(GetDifficultyName(2), "difficulty_2_name");
}

TEST(Campaigns, ListWhatCanBeWon) {
  const core::CampaignLibrary library = Library();
  // The second "q" is dropped. "s" is missing because it is among the rewards that can be won
  // again, and for keys only the first-time rewards count.
  EXPECT_THAT(GetRewardKeyIds(library.pvecampaigns(0).difficulties(1)), ElementsAre("p", "q", "r"));
  // For units both kinds of rewards count: the knight comes from the bridge's repeatable rewards,
  // the archer from the castle's first-time ones, and the castle's knight is a duplicate.
  EXPECT_THAT(GetUnlockableUnitIds(*GetCampaign(library, 3)), ElementsAre("knight", "archer"));
  EXPECT_THAT(GetUnlockableUnitIds(library.pvparenas(2)), ElementsAre("knight"));
  EXPECT_THAT(GetRewardKeyIds(library.pvparenas(0)), IsEmpty());
  // Across the whole library duplicates stay: the bridge gives a knight, the castle an archer and
  // a knight, the third arena a knight.
  EXPECT_THAT(GetUnlockUnits(library), ElementsAre("knight", "archer", "knight", "knight"));
  // A battle without rewards still gives a pointer that can be followed, to an empty message.
  EXPECT_EQ(GetAllRewards(core::CampaignZoziz())[1]->ByteSizeLong(), 0);
}

TEST(Campaigns, OrderArenasByRating) {
  const core::CampaignLibrary library = Library();
  const auto after = [&](int index) {
    const core::Arena* next = GetArenaAfter(library, library.pvparenas(index));
    return next ? next->id() : 0;
  };
  // The next arena needs a higher rating, not just a later place. From the second one, with 100,
  // the way leads past the third, also with 100, to the fourth with 200. The 0 stands for no next
  // arena.
  EXPECT_THAT((std::vector{after(0), after(1), after(2), after(3)}), ElementsAre(2, 4, 4, 0));
}

TEST(ScheduledEvents, StartInUniversalTime) {
  const auto start = [](const std::string& text) {
    core::ScheduledEvent event;
    event.set_start_datetime(text);
    const auto time = GetStartTime(event);
    return time ? time->time_since_epoch().count() : -1;
  };
  EXPECT_EQ(start("2019-06-01 18:00:00"), 1559412000);
  // The offset at the end doesn't shift the time. If it did, the result would be 7200 seconds
  // less.
  EXPECT_EQ(start("2019-06-01 18:00:00+02:00"), 1559412000);
  // Seconds and the space between date and time are required, and the calendar counts: 2019 has no
  // 29 February, and a day ends before 24:00.
  for (const char* text :
       {"", "2019-06-01 18:00", "2019-06-01T18:00:00", "2019-02-29 18:00:00", "2019-06-01 24:00:00"}) {
    EXPECT_EQ(start(text), -1) << text;
  }
}

TEST(ZozizData, HasOtherMapsForSomePlayers) {
  core::ZozizData zoziz;
  zoziz.set_szozizid("usual");
  (*zoziz.mutable_szozizvariations())[""] = "never";
  (*zoziz.mutable_szozizvariations())["b"] = "hard";
  (*zoziz.mutable_szozizvariations())["a"] = "easy";
  EXPECT_EQ(GetZozizID(zoziz), "usual");
  // The order of the player's list decides. "c" has no map, so "b" is taken, although "a" has one
  // too.
  EXPECT_EQ(GetZozizID(zoziz, GetMatchingZozizVariation(zoziz, {"c", "b", "a"})), "hard");
  EXPECT_EQ(GetZozizID(zoziz, GetMatchingZozizVariation(zoziz, {"c"})), "usual");
  // A variation asked for by name has to be there. Only the matching before it falls back to the
  // usual map.
  EXPECT_THAT([&] { GetZozizID(zoziz, "c"); }, ThrowsMessage<std::out_of_range>("Zoziz variation 'c' not found."));
}

TEST(RewardData, KeepsTheOrderOfItsTables) {
  core::RewardData rewards;
  AddRewards(rewards.mutable_srewardkeytable(), {{"z", -1}, {"x", 0}, {"y", -1}, {"x", -1}});
  // The ids come in the order of their first entries, whatever their values are. The second "x" is
  // dropped.
  EXPECT_THAT(GetKeyIds(rewards), ElementsAre("z", "x", "y"));
  EXPECT_EQ(GetMaxRewardElements(rewards), 0);
  AddRewards(rewards.mutable_srewardunittable(), {{"knight", 0}});
  // The unit counts although its value is 0.
  EXPECT_EQ(GetMaxRewardElements(rewards), 1);
  rewards.set_maxsoftcurrency(10);
  rewards.set_maxhardcurrency(5);
  // Each currency adds one element, however large its amount: 1 + 1 + 1.
  EXPECT_EQ(GetMaxRewardElements(rewards), 3);
}

}  // namespace
}  // namespace game
