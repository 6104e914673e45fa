#pragma once

#include "schemas/weapons.pb.h"
#include "simulation/combat/animated_attack.h"
#include "simulation/entities/component.h"
#include "simulation/entities/component_description.h"
#include "simulation/entities/data_check.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/recorder.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/units/unit_markers.h"

namespace game {

/// Adds clones of all of a blueprint's components to the target, with the giver's level and the giver as their source.
/// Does nothing if the target is null.
void AddComponentsOfBlueprint(const std::string& blueprintId, const IReadOnlyEntitySet& library, Entity* giver,
                              Entity* target);

/// An attack that adds components to its target instead of dealing damage.
template <class Class, class Message>
class ComponentGiverOf : public ComponentOf<Class, Message>,
                         public AnimatedAttacker,
                         public IComponentDescription,
                         public IEntityLibraryObserver,
                         public IUnit {
 public:
  Fixed Range() const override { return ToFixed(this->Stored().srange()); }

  Attack CreateAttack(Entity* target) override {
    if (!target) {
      throw std::invalid_argument("[" + Message::descriptor()->name() +
                                  "] Unable to get verticalBlend: Target is null!");
    }
    AnimatedAttack attack = ChooseAttack(this->Owner(), target, this->Stored().attackanimations());
    attack.VerticalBlend = GetVerticalBlend(GetAimTarget(target) - GetAimTarget(this->Owner()));
    return Prepare(attack);
  }

  void Dispose() override { StopAttacking(); }

  void Check(DataCheck* check) const override {
    CheckAnimations(check, this->Stored().attackanimations());
    check->RequireBlueprint("sComponentSource", this->Stored().scomponentsource());
  }

 protected:
  /// Runs after the other actions that are scheduled for the moment of the hit.
  virtual void Give(Entity* target) {
    if (this->Stored().scomponentsource().empty()) {
      throw std::runtime_error("[" + Message::descriptor()->name() + "] No component source specified for (" +
                               this->Owner()->UID() + ")");
    }
    AddComponentsOfBlueprint(this->Stored().scomponentsource(), *EntityLibrary(), this->Owner(), target);
  }

 private:
  void OnHit() final {
    Recorder()->Record(Recorder()->CurrentTime(), [this] { Give(CurrentAttack().Target); });
  }
};

class AddComponentsAttackComponent final
    : public ComponentGiverOf<AddComponentsAttackComponent, core::AddComponentsAttackComponent> {
 public:
  struct ComponentStats {
    enum : int32_t { ComponentValue = 1 };
  };

  void Describe(DescriptionWriter* writer) const override;
};

}  // namespace game
