#pragma once

#include <cstdint>
#include <optional>

#include "client/toolkit/object_display.h"
#include "engine/canvas/sprite.h"
#include "protocol/wealth.h"

namespace game {

class Image;
class Label;

using Price = Wealth;

/// Each part is optional, and only shown if it applies. An amount that the player can't pay is red, on a grey button.
///
///     PriceDisplay:
///       softCurrencyDisplay: {root: Gold, amountLabel: Gold/Amount}
///       hardCurrencyDisplay: {root: Gems, amountLabel: Gems/Amount}
///       freeDisplay: Free
///       button: .
///       unaffordableButton: ui/button_dark.svg
class PriceDisplay final : public BaseObjectDisplay<Price> {
 public:
  void Describe(Fields& fields) override;

 private:
  struct CurrencyDisplay {
    void Describe(Fields& fields);
    /// Returns whether the player can pay it.
    bool Draw(int32_t price, int32_t owned);

    Ref<SceneObject> Root;
    Ref<Label> AmountLabel;
    std::optional<Color> OriginalColor;
  };

  void OnDataChanged() override;

  CurrencyDisplay hardCurrencyDisplay_;
  CurrencyDisplay softCurrencyDisplay_;
  Ref<SceneObject> freeDisplay_;
  Ref<Image> button_;
  Ref<Sprite> affordableButton_, unaffordableButton_;
  bool followsWallet_ = false;
};

}  // namespace game
