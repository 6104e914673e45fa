#pragma once

#include "client/toolkit/displays/selection_popup.h"
#include "master_data/localized_string.h"

namespace game {

/// Lets the player choose one of several texts. kit/selection_popup.yaml has one.
class TextSelectionPopup final : public SelectionPopup<LocalizedString> {};

}  // namespace game
