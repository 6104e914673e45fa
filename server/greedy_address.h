// Who has to make room when something that all clients share is used up.
#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <optional>

namespace game::server {

/// Many phones can share one address, so it may have this part of everything, and all of it while nobody else needs it.
inline constexpr size_t SHARE_OF_ONE_ADDRESS = 8;  // an eighth

/// The address that holds the most of `total`, or nullopt if even that isn't more than its share. `getAddress` and
/// `getAmount` are called for each holder.
template <class Holders, class GetAddress, class GetAmount>
auto FindGreedyAddress(const Holders& holders, size_t total, GetAddress getAddress, GetAmount getAmount) {
  using Address = std::decay_t<std::invoke_result_t<GetAddress, decltype(*holders.begin())>>;
  std::map<Address, size_t> amounts;
  for (const auto& holder : holders) amounts[std::invoke(getAddress, holder)] += std::invoke(getAmount, holder);
  const auto most = std::ranges::max_element(amounts, {}, &std::pair<const Address, size_t>::second);
  const bool isGreedy = most != amounts.end() && most->second > total / SHARE_OF_ONE_ADDRESS;
  return isGreedy ? std::optional<Address>(most->first) : std::nullopt;
}

}  // namespace game::server
