#pragma once

#include "simulation/entities/component.h"
#include "simulation/match/recordable.h"
#include "simulation/math/fixed.h"

namespace game {

/// A goal or a losing condition for one faction.
class IObjective {
 public:
  /// May be raised repeatedly while the condition holds.
  Event<IObjective*> Completed;

  // Whether completing the objective makes the faction win or lose.
  virtual bool InstantWin() const = 0;
  virtual bool InstantLose() const = 0;

  virtual bool IsCompleted() const = 0;
  /// From 0 to 1, except where the objective says otherwise.
  virtual Fixed PercentageCompleted() const = 0;

  virtual void PackInto(google::protobuf::Any* packed) const = 0;
};

/// The base of the objectives, with the fields that their messages share. Each objective is updated once a frame.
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
