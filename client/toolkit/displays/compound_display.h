// Hands its datum on to the other displays of that type on its object and below it. A nested compound display gets the
// datum, and looks after its own part of the tree.
//
//     UnitCompound:                      # classes.Register<CompoundObjectDisplay<Shared<Unit>>>("UnitCompound");
//       mode: IncludeActiveChildren      # or OwnSceneObjectOnly; by default IncludeAllChildren
#pragma once

#include "client/toolkit/object_display.h"
#include "engine/assets/codecs.h"
#include "engine/scene/managed_components.h"

namespace game {

enum class CompoundMode { OwnSceneObjectOnly, IncludeActiveChildren, IncludeAllChildren };
constexpr const char* EnumNames(CompoundMode) { return "OwnSceneObjectOnly IncludeActiveChildren IncludeAllChildren"; }

template <class T>
class CompoundObjectDisplay : public BaseObjectDisplay<T> {
 public:
  void Describe(Fields& fields) override {
    BaseObjectDisplay<T>::Describe(fields);
    fields.Add("mode", mode_);
  }

 protected:
  void OnDataChanged() override {
    for (const Ref<IObjectDisplay<T>>& display : FindReceivers()) {
      if (display && display.Target() != this) display->SetData(this->data_);
    }
  }

 private:
  std::vector<Ref<IObjectDisplay<T>>> FindReceivers() const {
    if (mode_ == CompoundMode::OwnSceneObjectOnly) return this->template GetComponents<IObjectDisplay<T>>();
    const Inactive inactive = mode_ == CompoundMode::IncludeActiveChildren ? Inactive::Skip : Inactive::Include;
    return GetManagedComponentsInChildren<IObjectDisplay<T>, CompoundObjectDisplay>(*this, inactive);
  }

  CompoundMode mode_ = CompoundMode::IncludeAllChildren;
};

}  // namespace game
