// What stays on an entity for a limited time.
#pragma once

#include <optional>

#include "simulation/abilities/capabilities.h"
#include "simulation/entities/component.h"
#include "simulation/entities/description_writer.h"
#include "simulation/match/recordable.h"
#include "simulation/units/level_component.h"

namespace game {

/// Starts at its first update and removes itself when its time is over.
class ExpiringComponent : public Component, public IRecordable, public IProgressComponent {
 public:
  /// In seconds of the match.
  virtual Fixed Duration() const = 0;

  /// All of it before the start.
  Fixed GetTimeRemaining(Fixed currentTime) const;
  Fixed GetProgress(Fixed currentTime) const override;
  void Update() override;

 protected:
  using Component::Component;

  /// Called at the end, but not if the component is removed earlier.
  virtual void OnExpired() {}

  void CopyStart(const ExpiringComponent& from) { startTime_ = from.startTime_; }

 private:
  std::optional<Fixed> startTime_;
};

/// What one entity does to another for a time. A new effect takes the place of the older one of its kind.
class BaseStatusEffect : public ExpiringComponent,
                         public IHideableComponent,
                         public ILevelable,
                         public ISourceEntityObserver,
                         public IViewComponent {
 public:
  void Update() override;

 protected:
  using ExpiringComponent::ExpiringComponent;

  /// A clone goes on with the countdown.
  void CopyBase(const BaseStatusEffect& from);

 private:
  bool hasReplacedOlder_ = false;
};

/// The usual status effect: its message has the duration for each level, and whether the view leaves it out.
template <class Class, class Message, class Base = BaseStatusEffect>
class StatusEffectOf : public ComponentOf<Class, Message, Base> {
 public:
  Fixed Duration() const override {
    return LevelComponent::GetValueForLevel(this->Stored().sduration(), this->Level());
  }
  bool ShouldBeHidden() const override { return this->Stored().hide(); }

 protected:
  /// The inspector of units shows the duration first, under the first bit.
  void DescribeDuration(DescriptionWriter* writer) const {
    writer->AddNumber(1, "Components/stat_duration", this->Stored().sduration(), "0.#", "Components/statunit_time");
  }
};

/// Changes a stat, for a time or for good. An entity can have any number of them, and all of them count.
class BaseStatModifier : public ExpiringComponent, public IHideableComponent, public ILevelable, public IViewComponent {
 protected:
  using ExpiringComponent::ExpiringComponent;

  /// A clone has its whole time before it.
  void CopyBase(const BaseStatModifier& from) { SetLevel(from.Level()); }
};

}  // namespace game
