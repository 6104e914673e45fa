#pragma once

#include <string>

#include "client/toolkit/profabs/profab_setting.h"
#include "client/toolkit/sequence_action.h"
#include "engine/localization/term.h"
#include "engine/text/text_layout.h"
#include "schemas/client/profab_settings.pb.h"

namespace game {

class ProfabHolder;

/// Sets the alignment of the `Label` on its object.
class TextAlignProfabSetting final : public ProfabSettingBase<client::TextAlignProfabSettingData> {
 private:
  void CaptureDefault() override;
  void Apply(const client::TextAlignProfabSettingData& data) override;
  void ApplyDefault() override;

  TextAlignment defaultAlignment_ = TextAlignment::Center;
};

/// Writes a term into a `TextProfabSetting` of the holder's instance.
///
///     UpdateProfabTextOverride: {profabHolder: Hint, textOverrideId: Text, textValue: tutorial_deploy}
class UpdateProfabTextOverride final : public SceneComponent, public ISequenceAction {
 public:
  void Describe(Fields& fields) override;
  /// Does nothing if there is no such setting.
  void Execute() override;

 private:
  Ref<ProfabHolder> profabHolder_;
  std::string textOverrideId_;
  Term textValue_;
};

}  // namespace game
