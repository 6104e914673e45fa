#pragma once

#include "client/toolkit/object_display.h"
#include "simulation/entities/entity.h"

namespace game {

/// Shows one component of an entity or of its blueprint.
template <class T>
class BaseUnitComponentDisplay : public BaseObjectDisplay<Shared<Entity>> {
 public:
  void Describe(Fields& fields) override {
    BaseObjectDisplay::Describe(fields);
    fields.Add("hideIfUnavailable", hideIfUnavailable_);
  }

 protected:
  /// Returns whether the component could be shown.
  virtual bool TryDisplayData(const T& component) = 0;

  void OnDataChanged() override {
    const T* component = data_ ? data_->template TryGetComponent<T>() : nullptr;
    const bool isShown = component && TryDisplayData(*component);
    Root().SetActive(isShown || !hideIfUnavailable_);
  }

 private:
  bool hideIfUnavailable_ = false;
};

}  // namespace game
