#include "protocol/rewards.h"

#include <algorithm>

namespace game {
namespace {

int32_t Add(int32_t a, int32_t b) { return static_cast<int32_t>(int64_t{a} + b); }

}  // namespace

dtos::inventory::GachaReward CreateMerged(std::span<const dtos::inventory::GachaReward> rewards) {
  using dtos::inventory::UnitReward;
  dtos::inventory::GachaReward merged;
  for (const dtos::inventory::GachaReward& reward : rewards) {
    merged.set_hardcurrency(Add(merged.hardcurrency(), reward.hardcurrency()));
    merged.set_softcurrency(Add(merged.softcurrency(), reward.softcurrency()));
    if (merged.keyid().empty()) merged.set_keyid(reward.keyid());
    for (const UnitReward& unit : reward.units()) {
      const auto known = std::ranges::find(*merged.mutable_units(), unit.unitid(), &UnitReward::unitid);
      if (known != merged.mutable_units()->end()) {
        known->set_count(Add(known->count(), unit.count()));
      } else {
        *merged.add_units() = unit;
      }
    }
  }
  return merged;
}

}  // namespace game
