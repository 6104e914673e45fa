#include "client/menus/reveal/key_contents.h"

#include <algorithm>
#include <map>
#include <string>
#include <string_view>
#include <tuple>

#include "base/log.h"
#include "client/content/documents.h"
#include "client/player/data/local_player_data.h"
#include "client/player/units/unit_lookups.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"
#include "simulation/units/collection_components.h"

namespace game {
namespace {

using Counts = std::map<std::string_view, int32_t>;

int32_t Find(const Counts& counts, std::string_view id) {
  const auto found = counts.find(id);
  return found != counts.end() ? found->second : 0;
}

/// Without those that the player has no use for. They have become gold.
void AddCopies(const KeyContents::Reward& key, Counts& counts) {
  for (const auto& unit : key.units()) counts[unit.unitid()] += unit.count() - unit.overflow();
}

auto GetPlaceInReveal(const RevealedUnit& unit) {
  return std::tuple(IsCatalyst(unit.Blueprint.get()), !unit.IsNew, GetRarityType(unit.Blueprint.get()));
}

}  // namespace

Shared<Entity> GetCatalystOwner(const Shared<Entity>& catalyst) {
  const auto* component = catalyst->TryGetComponent<CatalystComponent>();
  if (!component) return nullptr;
  const auto library = GetDocument<EntityLibrary>();
  return {library, library->Get(component->CatalystOwner())};
}

KeyContents::KeyContents(const LocalPlayerData& player, const Reward& reward, const std::vector<Reward>& laterRewards) {
  Counts later;
  for (const Reward& key : laterRewards) AddCopies(key, later);
  Counts given;
  AddCopies(reward, given);

  const auto library = GetDocument<EntityLibrary>();
  for (const auto& record : player.Units()) {
    const Shared<Entity> blueprint(library, library->Get(record->id()));
    if (!blueprint) continue;
    const int32_t count = Find(given, record->id());
    given.erase(record->id());
    const int32_t copiesAfter = std::max(0, record->xp() - Find(later, record->id()));
    // Upgrades use copies up, and ranks use up catalysts.
    const bool wasOwned = record->level() > 1 || copiesAfter > count;
    const bool isCatalyst = IsCatalyst(blueprint.get());
    if (wasOwned && !isCatalyst) HousesBefore.insert(GetHouse(blueprint.get()));
    if (count <= 0) continue;
    const Shared<Entity> hero = GetCatalystOwner(blueprint);
    RevealedUnit& unit = Units.emplace_back(blueprint, GetHouse(hero ? hero.get() : blueprint.get()), *record, count,
                                            !wasOwned && !isCatalyst);
    unit.Owned.set_xp(copiesAfter);
  }
  for (const auto& [id, count] : given) Log::Error("[GachaRewardScreen] The player has no unit '{}' to show", id);
  std::ranges::stable_sort(Units, {}, GetPlaceInReveal);
}

}  // namespace game
