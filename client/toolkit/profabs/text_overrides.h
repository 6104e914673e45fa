#pragma once

#include <string>

#include "client/flow/screen_parts.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Writes a term from the flow's data, if that has one, into a `TextProfabSetting` of the holder beside it.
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

}  // namespace game
