//     LocalizedStringDisplay: {target: Caption}   # without a target, the first DynamicLocalize on or below its object
#pragma once

#include "client/toolkit/object_display.h"
#include "master_data/localized_string.h"

namespace game {

class DynamicLocalize;

class LocalizedStringDisplay final : public BaseObjectDisplay<LocalizedString> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;

  Ref<DynamicLocalize> target_;
};

}  // namespace game
