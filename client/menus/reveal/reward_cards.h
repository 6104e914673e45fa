// What the reveal of a key shows, one at a time. The templates are in content/assets/menus/reveal/.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "client/toolkit/displays/compound_display.h"
#include "engine/canvas/sprite.h"
#include "engine/math/vectors.h"
#include "schemas/protocol/inventory.pb.h"

namespace game {

class AnimatedProgressBar;
class CountingNumber;
class Entity;
class GainText;
class Image;
class UnitInspectModelDisplay;
class UnitProgressionDisplay;

/// Gold or gems. The pile grows with the amount.
///
///     GachaCurrencyReward:
///       amount: Amount                          # a CountingNumber
///       pile: Pile                              # an Image
///       piles: [{sprite: coins.svg}, {from: 100, sprite: chest.svg}]
class GachaCurrencyReward final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;
  void Show(int32_t amount);

 private:
  struct Pile {
    void Describe(Fields& fields);

    int32_t From = 0;
    Ref<game::Sprite> Sprite;
  };

  Ref<CountingNumber> amount_;
  Ref<Image> pile_;
  std::vector<Pile> piles_;
};

/// A unit or a catalyst with the number received, and a bar that fills from the count before to the count after. It
/// needs an animator beside it, which presents the card in the state "Present", and a compound display, which gets the
/// unit.
class GachaRewardCard : public SceneComponent {
 public:
  static constexpr char REWARD_SEQUENCE_NAME[] = "Present";

  void Describe(Fields& fields) override;

  /// `unit` already includes the copies received. Without any, the card shows no number.
  virtual void Init(const dtos::inventory::Unit& unit, int32_t rewardAmount);

 protected:
  using ProgressCallback = std::function<void(float count)>;

  /// Shows the count before the reward now, and after a moment counts to the one after it.
  void SetupProgress(const dtos::inventory::Unit& unit, int32_t rewardAmount, ProgressCallback progressCallback);

 private:
  static constexpr float PROGRESS_DELAY = 0.5f;
  static constexpr float PROGRESS_DURATION = 0.7f;

  Ref<GainText> rewardLabel_;
  RoutineHandle filling_;
};

///     GachaUnitRewardCard: {rewardLabel: Gain, progression: Copies}
class GachaUnitRewardCard final : public GachaRewardCard {
 public:
  void Describe(Fields& fields) override;
  void Init(const dtos::inventory::Unit& unit, int32_t rewardAmount) override;

 private:
  Ref<UnitProgressionDisplay> progression_;
};

///     GachaCatalystRewardCard: {rewardLabel: Gain, progressBar: Copies}
class GachaCatalystRewardCard final : public GachaRewardCard {
 public:
  void Describe(Fields& fields) override;
  void Init(const dtos::inventory::Unit& unit, int32_t rewardAmount) override;

 private:
  Ref<AnimatedProgressBar> progressBar_;
};

/// Stands on the card of a unit that the player had none of: shows its model as well, which plays its discover
/// animation. It hands the unit to all displays below it.
///
///     GachaNewUnitReward: {modelOffset: [0.3, 0, 0]}    # moves the model aside; see `UnitInspectModelDisplay`
class GachaNewUnitReward final : public CompoundObjectDisplay<Shared<Entity>> {
 public:
  void Describe(Fields& fields) override;
  void SetNewUnitReward(Shared<Entity> unit, UnitInspectModelDisplay& modelDisplay);

 private:
  Vector3 modelOffset_{0};
};

}  // namespace game
