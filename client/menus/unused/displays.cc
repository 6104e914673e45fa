#include "client/menus/unused/displays.h"

#include "engine/assets/codecs.h"

namespace game {

void KeymakerUnlockedPopup::Describe(Fields& fields) { fields.Add("keyCollectionDisplay", keyCollectionDisplay_); }

void KeymakerUnlockedPopup::OnStart() {
  keyCollectionDisplay_->SetData(MakeList(std::vector{core::Alpha, core::Beta, core::Gamma, core::Delta, core::Omega}));
}

}  // namespace game
