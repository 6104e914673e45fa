#include "protocol/rewards.h"

#include <map>
#include <string_view>

#include "protocol/wealth.h"

namespace game {
namespace {

int32_t Add(int32_t a, int32_t b) { return static_cast<int32_t>(int64_t{a} + b); }

}  // namespace

dtos::inventory::GachaReward CreateMerged(std::span<const dtos::inventory::GachaReward> rewards) {
  using dtos::inventory::UnitReward;
  dtos::inventory::GachaReward merged;
  std::map<std::string_view, UnitReward*> mergedUnits;
  for (const dtos::inventory::GachaReward& reward : rewards) {
    SetWealth(&merged, GetWealth(merged) + GetWealth(reward));
    if (merged.keyid().empty()) merged.set_keyid(reward.keyid());
    for (const UnitReward& unit : reward.units()) {
      UnitReward*& known = mergedUnits[unit.unitid()];
      if (known) {
        known->set_count(Add(known->count(), unit.count()));
      } else {
        known = merged.add_units();
        *known = unit;
      }
    }
  }
  return merged;
}

}  // namespace game
