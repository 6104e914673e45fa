#include "client/player/unused/support_initializer.h"

#include "client/player/support/support_service.h"
#include "engine/app/services.h"

namespace game {

void SupportInitializer::OnCreated() { Services::Get<SupportService>(); }

}  // namespace game
