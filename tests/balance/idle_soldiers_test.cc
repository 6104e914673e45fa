// Soldiers who stand around look broken, and mostly a map makes them do it.
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <algorithm>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "balance/bot_match.h"
#include "master_data/campaigns.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/game_model.h"
#include "simulation/navigation/brain_components.h"
#include "simulation/navigation/navigation_agent_component.h"
#include "simulation/navigation/target_finder_components.h"
#include "tests/balance/real_data.h"
#include "tests/seeds.h"

namespace game {
namespace {

/// Follows the soldiers of one match, and notes each who has a target, but neither attacks nor gets anywhere.
class IdleWatch {
 public:
  void Look(GameModel& model) {
    if (model.CurrentFrame() % 8 != 0) return;
    for (Entity* soldier : model.ActiveEntities()->Members()) {
      if (soldier->HasComponent<NavigationAgentComponent>() && soldier->HasComponent<BaseTargetFinder>()) {
        Look(soldier, model);
      }
    }
  }
  const std::vector<std::string>& Idlers() const { return idlers_; }

 private:
  static constexpr int PATIENCE = 20;                    // seconds
  static constexpr Fixed PROGRESS = 2;                   // metres
  static constexpr Fixed CROWD_DISTANCE = Fixed(7) / 2;  // a little more than they need

  struct Stop {
    Fixed3 Place;
    Fixed Since;
    bool IsNoted = false;
  };

  void Look(const Entity* soldier, GameModel& model) {
    const Fixed3 place = GetPosition(soldier);
    const Fixed now = model.CurrentTime();
    Stop& stop = stops_.try_emplace(soldier, Stop{place, now}).first->second;
    if ((place - stop.Place).Magnitude() > PROGRESS || IsBusy(soldier) || IsInCrowd(soldier, model)) {
      stop = {place, now};
    } else if (now - stop.Since >= PATIENCE && !std::exchange(stop.IsNoted, true)) {
      const Entity* target = soldier->TryGetComponent<BaseTargetFinder>()->CurrentTarget();
      idlers_.push_back(fmt::format("{} at ({}, {}) after {} s wants {} at ({}, {})", GetOriginalEntityUID(soldier),
                                    place.X.ToString("0.#"), place.Z.ToString("0.#"), now.ToString("0"),
                                    GetOriginalEntityUID(target), GetPosition(target).X.ToString("0.#"),
                                    GetPosition(target).Z.ToString("0.#")));
    }
  }

  static bool IsBusy(const Entity* soldier) {
    const Entity* target = soldier->TryGetComponent<BaseTargetFinder>()->CurrentTarget();
    // Healers walk along with their friends, and wait until one is wounded.
    if (!target || (IsSupportUnit(soldier) && !IsDamaged(target))) return true;
    return soldier->TryGetComponent<ICombatBrainComponent>()->IsAttacking() || IsStunned(soldier);
  }

  /// Whoever is last at a gate has to wait, and an archer who stands in a narrow place holds up those behind.
  static bool IsInCrowd(const Entity* soldier, GameModel& model) {
    return std::ranges::any_of(model.ActiveEntities()->Members(), [&](const Entity* other) {
      return other != soldier && IsFlockMember(other) &&
             (GetPosition(other) - GetPosition(soldier)).Magnitude() < CROWD_DISTANCE;
    });
  }

  std::unordered_map<const Entity*, Stop> stops_;
  std::vector<std::string> idlers_;
};

TEST(SoldiersTest, NeverStandIdleBeforeATarget) {
  for (const core::ZozizData* battle : GetSieges(RealData().Data().campaigns)) {
    for (const unsigned seed : GetSeeds("IDLE_SEEDS", 2)) {
      RNG random(static_cast<int32_t>(seed));
      const int32_t rating = static_cast<int32_t>(seed % 5) * 300;
      GeneratedBot bot = BotGeneration::GenerateBot(random, RealData().Blueprints(), rating, 3,
                                                    RealData().Data().game.botsettings(), "A");
      bot.Player.set_playerid("0");  // the side that attacks
      IdleWatch watch;
      RecordBotMatch(RealData(), battle->uid(), static_cast<int32_t>(seed), {std::move(bot)},
                     [&](GameModel& model) { watch.Look(model); });
      EXPECT_THAT(watch.Idlers(), testing::IsEmpty()) << battle->uid() << ", seed " << seed;
    }
  }
}

}  // namespace
}  // namespace game
