#pragma once

#include "client/menus/campaign/zoziz_node.h"
#include "client/menus/keys/key_displays.h"
#include "client/units/unit_text_displays.h"

namespace game {

/// One of the things that a win can bring.
///
///     SiegePrize: {picture: Picture, amount: Amount}     # the amount is a DynamicLocalize with {NUM}
class SiegePrize final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;
  /// The server draws a number between the two.
  void Show(int32_t least, int32_t most);
  /// One thing, which comes with a chance from 0 to 1.
  void Show(const Ref<Sprite>& sprite, float chance);

 private:
  Ref<Image> picture_;
  Ref<DynamicLocalize> amount_;
};

/// About the siege that comes next: what awaits the player, how strong its fortress is, and what a win brings.
/// menus/campaign/siege.yaml shows its fields.
class SiegePanel final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;
  void Show(const ZozizNodeDisplay& siege, const core::RewardData& rewards);

 private:
  /// Does what a tap on the siege does.
  void Attack();
  void ShowUnits(const core::RewardData& rewards);
  void ShowKey(const core::RewardData& rewards);

  Ref<DynamicLocalize> name_, description_, level_;
  Ref<SiegePrize> gold_, gems_, units_, key_;
  Ref<CompoundEntityDisplay> unit_;  // its picture, if all units are of one kind
  Ref<SceneObject> anyUnits_;        // otherwise
  Ref<KeyStyleLibrary> keyStyles_;
  int siege_ = 0;
};

}  // namespace game
