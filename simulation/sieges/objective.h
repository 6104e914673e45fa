#pragma once

#include "simulation/entities/component.h"
#include "simulation/match/recordable.h"
#include "simulation/math/fixed.h"

namespace game {

/// A goal of one faction, or a way in which it fails.
class IObjective {
 public:
  /// May be raised again and again once the condition holds.
  Event<IObjective*> Completed;

  // What completing it does to the faction.
  virtual bool InstantWin() const = 0;
  virtual bool InstantLose() const = 0;

  virtual bool IsCompleted() const = 0;
  /// From 0 to 1, except where the objective says otherwise.
  virtual Fixed PercentageCompleted() const = 0;

  virtual void PackInto(google::protobuf::Any* packed) const = 0;
};

/// The base of the objectives: what their messages have in common. Each looks at the match once in every frame.
template <class Class, class Message>
class ObjectiveOf : public ComponentOf<Class, Message>, public IObjective, public IRecordable, public IViewComponent {
 public:
  bool InstantWin() const override { return this->Stored().instantwin(); }
  bool InstantLose() const override { return this->Stored().instantlose(); }
  bool IsCompleted() const override { return this->Stored().iscompleted(); }
  void PackInto(google::protobuf::Any* packed) const override { ObjectiveOf::ComponentOf::PackInto(packed); }

 protected:
  void Complete() {
    this->MutableStored()->set_iscompleted(true);
    Completed.Raise(this);
  }
};

}  // namespace game
