// Components that write a term into a `TextProfabSetting` of a holder's instance.
#pragma once

#include <string>

#include "client/flow/screen_parts.h"
#include "client/toolkit/sequence_action.h"
#include "engine/localization/term.h"
#include "engine/scene/scene_component.h"

namespace game {

class ProfabHolder;

/// Takes the term from the flow's data, if that has one. It sits beside the holder.
///
///     TextProfabSettingOverrideFromData: {dataKey: CONFIRM, profabSettingID: Text}
class TextProfabSettingOverrideFromData final : public SceneComponent, public IInputReceiver, public IDataInteractor {
 public:
  void Describe(Fields& fields) override;

  void RegisterDataChannel(std::shared_ptr<DataChannel> dataChannel) override { Apply(*dataChannel); }
  void ReceiveInput(const std::string&, const EventData& eventData) override { Apply(*eventData); }

  std::string ProfabSettingID;

 private:
  void Apply(const DataChannel& data);

  std::string dataKey_;
};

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
