#pragma once

#include <cstdint>

namespace game {

/// An amount of each currency: what somebody owns, pays or gets. Write `{.Gold = 100}`, so that nobody mixes them up.
///
/// All that treats the currencies alike goes through `OfEach`. Messages call gold the soft currency (sc), and gems the
/// hard one (hc).
struct Wealth {
  int32_t Gold = 0;
  int32_t Gems = 0;

  /// What the function makes of the amounts of gold, and then of the amounts of gems.
  template <class Function, class... Amounts>
  static Wealth OfEach(Function function, const Amounts&... amounts) {
    return {.Gold = function(amounts.Gold...), .Gems = function(amounts.Gems...)};
  }

  bool operator==(const Wealth&) const = default;
  // What doesn't fit wraps around, because messages may hold any number.
  friend Wealth operator+(const Wealth& a, const Wealth& b) {
    return OfEach([](int32_t x, int32_t y) { return static_cast<int32_t>(int64_t{x} + y); }, a, b);
  }
  friend Wealth operator-(const Wealth& a, const Wealth& b) {
    return OfEach([](int32_t x, int32_t y) { return static_cast<int32_t>(int64_t{x} - y); }, a, b);
  }
};

/// What a message says of both currencies.
template <class Message>
Wealth GetWealth(const Message& message) {
  if constexpr (requires { message.soft_currency(); }) {
    return {.Gold = message.soft_currency(), .Gems = message.hard_currency()};
  } else if constexpr (requires { message.sc(); }) {
    return {.Gold = message.sc(), .Gems = message.hc()};
  } else {
    return {.Gold = message.softcurrency(), .Gems = message.hardcurrency()};
  }
}

template <class Message>
void SetWealth(Message* message, const Wealth& wealth) {
  if constexpr (requires { message->soft_currency(); }) {
    message->set_soft_currency(wealth.Gold);
    message->set_hard_currency(wealth.Gems);
  } else if constexpr (requires { message->sc(); }) {
    message->set_sc(wealth.Gold);
    message->set_hc(wealth.Gems);
  } else {
    message->set_softcurrency(wealth.Gold);
    message->set_hardcurrency(wealth.Gems);
  }
}

/// What a reward can bring. The server draws each amount between the two.
struct WealthRange {
  Wealth Least;
  Wealth Most;
};

template <class Reward>
WealthRange GetWealthRange(const Reward& reward) {
  if constexpr (requires { reward.minsoftcurrency(); }) {
    return {.Least = {.Gold = reward.minsoftcurrency(), .Gems = reward.minhardcurrency()},
            .Most = {.Gold = reward.maxsoftcurrency(), .Gems = reward.maxhardcurrency()}};
  } else {
    return {.Least = {.Gold = reward.minsoftcurrencyreward(), .Gems = reward.minhardcurrencyreward()},
            .Most = {.Gold = reward.maxsoftcurrencyreward(), .Gems = reward.maxhardcurrencyreward()}};
  }
}

}  // namespace game
