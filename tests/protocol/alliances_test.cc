/*
 * Tries the alliance rules on small hand-made alliances: who may act on whom, which texts members
 * may write, and how player names are encoded. MakeConfig sets tight limits so that short texts
 * reach them. ListActions squeezes five checks into one string, which lets a table row state
 * everything a player may do to a target.
 */
#include "protocol/alliances.h"

#include <gtest/gtest.h>

#include <map>
#include <string>

namespace game {
namespace {

core::AllianceConfig MakeConfig() {
  core::AllianceConfig config;
  // With a limit of one, a single co-leader in the alliance is enough to block the next promotion.
  config.set_maxcoleaders(1);
  config.set_nameminlength(3);
  config.set_namemaxlength(10);
  config.set_descriptionmaxlength(20);
  config.set_chatmessagemaxlength(5);
  return config;
}

AllianceInfo MakeAlliance(const std::map<std::string, AllianceMemberRole>& members) {
  AllianceInfo alliance;
  // The map yields members sorted by ID, not in the order a test writes them.
  for (const auto& [id, role] : members) {
    AllianceMember* member = alliance.add_members();
    member->set_id(id);
    member->set_role(role);
  }
  return alliance;
}

/// A letter for each action, from kicking to taking back an invitation.
std::string ListActions(const AllianceInfo& alliance, const std::string& player, const std::string& target) {
  // A tooltip that isn't listed makes at() throw below, so a new reason can't go unnoticed.
  const std::map<std::string_view, char> reasons = {{"Alliance/alliance_action_tooltip_nopermission", 'N'},
                                                    {"Alliance/alliance_action_tooltip_demotemember", 'D'},
                                                    {"Alliance/alliance_action_tooltip_maxcoleaders", 'C'},
                                                    {"Alliance/alliance_action_tooltip_promotecoleader", 'P'}};
  std::string letters;
  for (const auto action : {AllianceAction::Kick, AllianceAction::Demote, AllianceAction::Promote,
                            AllianceAction::Invite, AllianceAction::CancelInvite}) {
    // The target called "invited" counts as having an open invitation; every other one doesn't.
    const AllianceActionCheck check =
        CheckAllianceAction(alliance, player, target, action, target == "invited", MakeConfig());
    // '+' is allowed, '-' is refused without a tooltip, and a letter is refused with that reason.
    letters += check.IsAllowed() ? '+' : check.Tooltip.empty() ? '-' : reasons.at(check.Tooltip);
  }
  return letters;
}

// Read "++C+-" for leader and elder as: may kick and demote, can't promote because the one
// co-leader place is taken, may invite, has no invitation to cancel. Elders and co-leaders are
// told N when the target's rank is equal or higher, while a plain member or a stranger gets no
// reason at all.
TEST(AllianceRules, SayWhoMayDoWhatToWhom) {
  using namespace dtos::alliance;
  const AllianceInfo alliance =
      MakeAlliance({{"leader", LEADER}, {"co", CO_LEADER}, {"elder", ELDER}, {"elder2", ELDER}, {"member", MEMBER}});
  const struct {
    const char* Player;
    const char* Target;
    const char* Actions;
  } cases[] = {
      {"leader", "co", "++P+-"},      {"leader", "elder", "++C+-"},    {"leader", "member", "+D++-"},
      {"leader", "invited", "----+"}, {"leader", "stranger", "---+-"}, {"leader", "leader", "NNNNN"},
      {"co", "elder", "++C+-"},       {"co", "leader", "NNNNN"},       {"elder", "elder2", "NNNNN"},
      {"elder", "member", "+D++-"},   {"elder", "stranger", "---+-"},  {"member", "stranger", "-----"},
      {"member", "leader", "-----"},  {"stranger", "member", "-----"},
  };
  for (const auto& [player, target, actions] : cases) {
    EXPECT_EQ(ListActions(alliance, player, target), actions) << player << " " << target;
  }
  // Without a co-leader the place is free, so the same promotion is allowed.
  EXPECT_EQ(ListActions(MakeAlliance({{"leader", LEADER}, {"elder", ELDER}}), "leader", "elder"), "++++-");
}

TEST(AllianceRules, LimitWhatMembersWrite) {
  const core::AllianceConfig config = MakeConfig();
  for (const char* name : {"Die Zwölf", "\u57CE\u57CE\u57CE"}) EXPECT_TRUE(IsValidAllianceName(name, config)) << name;
  // In order: too short, too long, a leading space, a line break, a swear word spaced out, and
  // combining accents with no letter to sit on.
  for (const char* name : {"ab", "far too long", " abc", "a\nb", "s h i t", "\u0301\u0301\u0301"}) {
    EXPECT_FALSE(IsValidAllianceName(name, config)) << name;
  }
  // Unlike a name, a description may be empty and may hold line breaks; 20 characters just fit.
  for (const char* text : {"", "We pass hither.\n ", "12345678901234567890"}) {
    EXPECT_TRUE(IsValidAllianceDescription(text, config)) << text;
  }
  for (const char* text : {"123456789012345678901", "Shit happens", "a\tb", "a\u202Eb"}) {
    EXPECT_FALSE(IsValidAllianceDescription(text, config)) << text;
  }
  // Each emoji takes two UTF-16 units, so this is 2 + 2 + 1 = 5, exactly the limit.
  EXPECT_TRUE(IsValidChatLine("\U0001F600\U0001F600!", config));
  EXPECT_FALSE(IsValidChatLine("\U0001F600\U0001F600\U0001F600", config));  // six UTF-16 units
  // These lines either show nothing, being blank or invisible, or would break into two.
  for (const char* line : {"  ", "\u200C\u200C", "\u3164", "\u2800", "\x01", "\u0301", "a\nb", "a\u2028b"}) {
    EXPECT_FALSE(IsValidChatLine(line, config)) << line;
  }
}

TEST(AllianceRules, EncodedNamesComeBackWhole) {
  // The UTF-8 bytes 5A 6F C3 AB in base64.
  EXPECT_EQ(EncodePlayerName("Zoë"), "Wm/Dqw==");
  EXPECT_EQ(DecodePlayerName("Wm/Dqw=="), "Zoë");
  // Not base64, too short for a single byte, and the byte FF, which is not UTF-8.
  for (const char* damaged : {"Zoë", "W", "/w=="}) EXPECT_EQ(DecodePlayerName(damaged), std::nullopt) << damaged;
}

}  // namespace
}  // namespace game
