#pragma once

#include <any>

#include "engine/assets/described_object.h"

namespace game {

/// A call of an operation that a template has wired to an event.
struct WiredCall {
  Ref<DescribedObject> Target;
  const Fields::Operation* Operation = nullptr;
  std::any Constant;  // if the template gives the argument

  /// Does nothing if the target was destroyed.
  void Call(const std::any& eventArgument) const {
    if (Target) Operation->Call(Target.Get(), Constant.has_value() ? Constant : eventArgument);
  }

  void VisitRefs(const RefVisitor& visit) {
    visit(Target);
    if (Constant.has_value()) Operation->Argument->Type->VisitRefs(Operation->Argument->Open(Constant), visit);
  }
};

}  // namespace game
