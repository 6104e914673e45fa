// Base classes for components that last a limited time.
#pragma once

#include <optional>

#include "simulation/abilities/capabilities.h"
#include "simulation/entities/component.h"
#include "simulation/entities/description_writer.h"
#include "simulation/match/recordable.h"
#include "simulation/units/level_component.h"

namespace game {

/// Starts counting down at its first update, and removes itself when the time is up.
class ExpiringComponent : public Component, public IRecordable, public IProgressComponent {
 public:
  /// In seconds of match time, unaffected by the unit's time scale.
  virtual Fixed Duration() const = 0;

  /// Returns the full duration before the first update.
  Fixed GetTimeRemaining(Fixed currentTime) const;
  Fixed GetProgress(Fixed currentTime) const override;
  void Update() override;
  /// For a snapshot, which gets no updates: starts the countdown, unless it is running.
  void StartAt(Fixed time) { startTime_ = startTime_.value_or(time); }

 protected:
  using Component::Component;

  /// Called on expiry, but not if the component is removed earlier.
  virtual void OnExpired() {}

  void CopyStart(const ExpiringComponent& from) { startTime_ = from.startTime_; }

 private:
  std::optional<Fixed> startTime_;
};

/// A temporary effect that one entity applies to another. A new effect replaces an older one of the same class.
class BaseStatusEffect : public ExpiringComponent,
                         public IHideableComponent,
                         public ILevelable,
                         public ISourceEntityObserver,
                         public IViewComponent {
 public:
  void Update() override;

 protected:
  using ExpiringComponent::ExpiringComponent;

  /// A clone continues the countdown.
  void CopyBase(const BaseStatusEffect& from);

 private:
  bool hasReplacedOlder_ = false;
};

/// The base for status effects whose message has a duration for each level and a `hide` flag.
template <class Class, class Message, class Base = BaseStatusEffect>
class StatusEffectOf : public ComponentOf<Class, Message, Base> {
 public:
  Fixed Duration() const override {
    return LevelComponent::GetValueForLevel(this->Stored().sduration(), this->Level());
  }
  bool ShouldBeHidden() const override { return this->Stored().hide(); }

 protected:
  /// The duration is always the first stat in the unit inspector, with the value 1 in `ComponentStats`.
  void DescribeDuration(DescriptionWriter* writer) const {
    writer->AddNumber(1, "Components/stat_duration", this->Stored().sduration(), "0.#", "Components/statunit_time");
  }
};

/// Changes a stat, temporarily or permanently. An entity can have any number of modifiers, and they stack.
class BaseStatModifier : public ExpiringComponent, public IHideableComponent, public ILevelable, public IViewComponent {
 protected:
  using ExpiringComponent::ExpiringComponent;

  /// A clone starts again with the full duration.
  void CopyBase(const BaseStatModifier& from) { SetLevel(from.Level()); }
};

}  // namespace game
