#pragma once

#include <functional>
#include <utility>

#include "client/flow/data_channel.h"
#include "engine/core/object.h"

namespace game {

/// `Canceled` also says that somebody else has to agree first, such as a parent. The goods then come later.
enum class PurchaseResult { Success = 0, Failed = 1, Canceled = 2 };

/// What every popup of the store closes with.
inline constexpr DataKey<PurchaseResult> PURCHASE_RESULT_PARAMETER{"PurchaseResult"};

/// Called once with the end of a purchase, unless its owner is gone by then.
///
///     store.PurchaseUnit(product, 2, {this, [this](PurchaseResult result) { EndPurchase(result); }});
class PurchaseResultHandler {
 public:
  PurchaseResultHandler() = default;
  PurchaseResultHandler(Object* owner, std::function<void(PurchaseResult)> call)
      : owner_(owner), call_(std::move(call)) {}

  void operator()(PurchaseResult result) const {
    if (owner_) call_(result);
  }

 private:
  Ref<Object> owner_;
  std::function<void(PurchaseResult)> call_;
};

}  // namespace game
