// Stats that grow while a unit is in battle.
#pragma once

#include "schemas/abilities.pb.h"
#include "simulation/abilities/capabilities.h"
#include "simulation/entities/component.h"
#include "simulation/match/recordable.h"
#include "simulation/units/level_component.h"

namespace game {

/// Gains one tier every TimePerBoost, measured in the unit's scaled time.
class BaseDynamoComponent : public Component,
                            public ILevelable,
                            public IObservable,
                            public IRecordable,
                            public IViewComponent {
 public:
  int32_t BoostTier() const { return boostTier_; }
  virtual int32_t MaxBoostTier() const = 0;
  virtual Fixed TimePerBoost() const = 0;

  void Update() override;
  /// Returns to the lowest tier.
  void Reset();

 protected:
  using Component::Component;

  void CopyBase(const BaseDynamoComponent& from);
  static void CheckTimePerBoost(DataCheck* check, const google::protobuf::RepeatedPtrField<core::SFixed>& times);

 private:
  int32_t boostTier_ = 0;
  Fixed elapsedTime_;
};

/// The base of the dynamos, which differ only in the stat that they boost.
template <class Class, class Message>
class DynamoOf : public ComponentOf<Class, Message, BaseDynamoComponent> {
 public:
  int32_t MaxBoostTier() const override { return this->Stored().smaxboosttier(); }
  Fixed TimePerBoost() const override {
    return LevelComponent::GetValueForLevel(this->Stored().stimeperboost(), this->Level());
  }
  Fixed ModifierPerBoost() const {
    return LevelComponent::GetValueForLevel(this->Stored().smodifierperboost(), this->Level());
  }
  void Check(DataCheck* check) const override { this->CheckTimePerBoost(check, this->Stored().stimeperboost()); }
  Fixed BoostAmount() const { return this->BoostTier() * ModifierPerBoost(); }

 protected:
  Fixed Boost(Fixed value) const { return value * (1 + BoostAmount()); }
};

class DpsDynamoComponent final : public DynamoOf<DpsDynamoComponent, core::DpsDynamoComponent>, public IDamageModifier {
 public:
  Fixed ModifyDamage(Entity*, Fixed damage) const override { return Boost(damage); }
};

class ArmorDynamoComponent final : public DynamoOf<ArmorDynamoComponent, core::ArmorDynamoComponent>,
                                   public IArmorModifier {
 public:
  Fixed ModifyArmor(Entity*, Fixed armor) const override { return Boost(armor); }
};

class ArmorPiercingDynamoComponent final
    : public DynamoOf<ArmorPiercingDynamoComponent, core::ArmorPiercingDynamoComponent>,
      public IArmorPiercingModifier {
 public:
  Fixed ModifyArmorPiercing(Entity*, Fixed armorPiercing) const override { return Boost(armorPiercing); }
};

}  // namespace game
