#include "client/battle/unused/override_zoziz_flow_behavior.h"

#include "client/battle/steps/battle_data_keys.h"

namespace game {

void OverrideZozizFlowBehavior::Initialize() { dataChannel_->Set(ZOZIZ_DATA_ID, settings_.zozizdataid()); }

void OverrideZozizFlowBehavior::Dispose() { dataChannel_->Unset(ZOZIZ_DATA_ID); }

}  // namespace game
