#pragma once

#include "client/flow/screen_parts.h"
#include "client/player/data/player_data_service.h"
#include "client/toolkit/displays/compound_display.h"
#include "client/units/unit_data_key.h"
#include "engine/math/vectors.h"

namespace game {

/// Hands the flow's unit to all displays below it, and tells the `IUpgradeDisplay`s among them of its upgrades. It
/// stands on the inspector and on the stage behind it, where it also chooses the model.
///
///     UnitInspectionScreen: {modelOffset: [0.6, 0, 0]}    # see `UnitInspectModelDisplay::ModelDisplayData`
class UnitInspectionScreen final : public CompoundObjectDisplay<Shared<Entity>>,
                                   public IDataInteractor,
                                   public IInputReceiver {
 public:
  void Describe(Fields& fields) override;
  void RegisterDataChannel(std::shared_ptr<DataChannel> dataChannel) override { ReceiveUnit(*dataChannel); }
  void ReceiveInput(const std::string&, const EventData& eventData) override { ReceiveUnit(*eventData); }

 private:
  void OnCreated() override;
  void OnDataChanged() override;
  void ReceiveUnit(const DataChannel& data);
  void OnUnitsUpgraded(const LocalPlayerData::UnitList& units);

  Vector3 modelOffset_{0};
  int32_t displayedUnitRank_ = 0;
};

}  // namespace game
