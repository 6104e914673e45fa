#pragma once

#include <vector>

#include "client/menus/keys/key_styles.h"
#include "client/toolkit/object_display.h"
#include "schemas/login_rewards.pb.h"

namespace game {

class DynamicLocalize;
class Image;

/// One day of the calendar, with its reward. Its animator has the bools "IsCurrent", "IsClaimable", "IsClaiming" and
/// "WasClaimed". menus/daily_rewards/day.yaml shows its fields.
class LoginRewardDisplay final : public BaseObjectDisplay<client::LoginReward> {
 public:
  enum class State { Upcoming, CurrentUnclaimable, CurrentClaimable, CurrentClaiming, Claimed };

  void Describe(Fields& fields) override;

  /// After how many days their numbers start again. 0 for never.
  void SetDisplayCycle(int32_t days);
  void SetCurrentState(State state);

  /// The player wants the reward of a day that is claimable.
  WiredEvent<> Clicked;

 private:
  /// A small, a larger and a large picture of a currency.
  struct CurrencyDisplay {
    void Describe(Fields& fields);
    void Show(int32_t amount, int32_t tier) const;

    Ref<SceneObject> DisplayRoot;
    Ref<game::Image> Image;
    std::vector<Ref<Sprite>> Tiers;
  };
  struct KeyDisplay {
    void Describe(Fields& fields);
    void Show(core::KeyType type) const;

    Ref<SceneObject> DisplayRoot;
    Ref<DynamicLocalize> NameLabel;
    Ref<game::Image> Image;
    Ref<KeyStyleLibrary> StyleDefinitions;
  };

  void OnCreated() override;
  void OnDataChanged() override;

  Ref<DynamicLocalize> dayLabel_;
  CurrencyDisplay softCurrencyDisplay_;
  CurrencyDisplay hardCurrencyDisplay_;
  KeyDisplay keyDisplay_;
  int32_t displayCycle_ = 0;
};

}  // namespace game
