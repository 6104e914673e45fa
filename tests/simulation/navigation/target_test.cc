/*
 * These tests pin down how a stored list of requirements decides whether one entity is a target
 * for another, and which text term a target finder shows for what it looks for. Two small builders
 * make the stored requirements that both tests feed in. The first test sets up one candidate with
 * components of different origin and runs a table of requirement lists against it. The second
 * builds a fresh finder per row and reads the single stat of its description.
 */
#include "simulation/navigation/target.h"

#include <gmock/gmock.h>

#include "simulation/abilities/capabilities.h"
#include "simulation/entities/blueprint_components.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"
#include "simulation/navigation/target_finder_components.h"
#include "tests/components.h"

namespace game {
namespace {

class Effect final : public TestComponent<Effect>, public ISourceEntityObserver {};

core::TargetRequirement Has(const std::string& type, bool excludeAddedByMe = false) {
  core::TargetRequirement requirement;
  requirement.set_scomponenttype(type);
  requirement.set_excludeaddedbyme(excludeAddedByMe);
  return requirement;
}

core::TargetRequirement Lacks(const std::string& type, bool excludeAddedByMe = false) {
  core::TargetRequirement requirement = Has(type, excludeAddedByMe);
  requirement.set_invert(true);
  return requirement;
}

TEST(Target, MatchesWhoMeetsAllRequirements) {
  RegisterTestComponent<Effect>();
  core::EntityLibrary stored;
  *stored.add_sentities() = StoredEntity("tower", core::LevelComponent());
  // Built after the tower is added and declared before the candidate, so it outlives the entity
  // that holds a pointer to it.
  EntityLibrary library(stored);
  Entity candidate(StoredEntity("candidate", InstanceOf("tower")));
  candidate.SetEntityLibrary(&library);
  GiveTaunt(&candidate, 1);
  Entity self("self");
  // The source is the same entity that is later passed to Match as the one searching, so the rows
  // with excludeAddedByMe have something to discount.
  candidate.AddComponent<Effect>([&](Effect* effect) { effect->SetSourceEntity(&self); });

  const std::string taunt = "Game.Core.TauntComponent";
  const std::string effect = "Game.Core.ISourceEntityObserver";
  const std::string missing = "Game.Core.NonTargetableComponent";
  // All requirements of a row must hold, and an empty list accepts the candidate. An unheard type
  // fails both as Has and as Lacks, so inversion does not turn an unknown name into a match. With
  // excludeAddedByMe the effect from self counts as absent, while the taunt still counts.
  const struct {
    std::vector<core::TargetRequirement> requirements;
    bool matches;
  } cases[] = {
      {{}, true},
      {{Has(taunt)}, true},
      {{Lacks(taunt)}, false},
      {{Has(missing)}, false},
      {{Lacks(missing)}, true},
      {{Has(taunt), Lacks(missing)}, true},
      {{Has(taunt), Has(missing)}, false},
      {{Has("Game.Core.IAreaEffect")}, true},
      {{Has("Game.Core.LevelComponent")}, true},  // inherited from the blueprint
      {{Has("Game.Core.Unheard")}, false},
      {{Lacks("Game.Core.Unheard")}, false},
      {{Lacks("")}, false},
      {{Has(effect)}, true},
      {{Has(effect, true)}, false},
      {{Lacks(effect, true)}, true},
      {{Has(taunt, true)}, true},
  };
  for (const auto& [requirements, matches] : cases) {
    core::Target target;
    target.mutable_requirements()->Assign(requirements.begin(), requirements.end());
    EXPECT_EQ(Target(target).Match(&candidate, &self), matches) << target.ShortDebugString();
  }

  core::Target marked;
  *marked.add_requirements() = Has(effect, true);
  // A second effect from another source makes the requirement hold, although the one from self is
  // still there: one component that isn't excluded is enough.
  candidate.AddComponent<Effect>([&](Effect* other) { other->SetSourceEntity(&candidate); });
  EXPECT_TRUE(Target(marked).Match(&candidate, &self));
}

TEST(TargetFinder, TellsPlayersWhomItLooksFor) {
  // The same type gives different terms for enemies and friendlies. The last row shows the
  // fallback: a type without a term of its own gets the ground term even for friendlies.
  const struct {
    std::string type;
    core::TargetFinderType side;
    std::string term;
  } cases[] = {
      {"Game.Core.IUnit", core::Enemies, "unitinspector_stat_attacktarget_ground"},
      {"Game.Core.IUnit", core::Friendlies, "unitinspector_stat_attacktarget_friendly_units"},
      {"Game.Core.TechComponent", core::Enemies, "unitinspector_stat_attacktarget_mechanical"},
      {"Game.Core.TechComponent", core::Friendlies, "unitinspector_stat_attacktarget_friendly_mechanical"},
      {"Game.Core.QuantumGateComponent", core::Friendlies, "unitinspector_stat_attacktarget_gate"},
      {"Game.Core.LevelComponent", core::Friendlies, "unitinspector_stat_attacktarget_ground"},
  };
  for (const auto& [type, side, term] : cases) {
    RangedUnitTargetFinderComponent finder;
    finder.MutableStored()->set_factiontype(side);
    // The first target stays without requirements, so the description has to look past it to the
    // second one to find the type.
    finder.MutableStored()->add_stargets();
    *finder.MutableStored()->add_stargets()->add_requirements() = Has(type);
    const auto stats = finder.GetDescription(1, -1).ComponentStats;
    // This must be an ASSERT, because the next line reads the first element.
    ASSERT_EQ(stats.size(), 1);
    EXPECT_EQ(std::get<ComponentStatText>(stats[0]).Value, term) << type;
  }
}

}  // namespace
}  // namespace game
