#pragma once

#include <functional>
#include <vector>

#include "client/toolkit/tooltips/tooltip_data.h"
#include "engine/scene/scene_component.h"

namespace game {

/// A part of a tooltip's body that fills itself from the data.
class ITooltipComponent {
 public:
  virtual void SetTooltipData(const TooltipData& data) = 0;
  /// The tooltip stays out of sight until all its parts are ready.
  virtual bool IsContentReady() const { return true; }

 protected:
  ~ITooltipComponent() = default;
};

/// Every tooltip's body has one. It fills the active parts on and below its object.
///
///     TooltipContent: {}
class TooltipContent final : public SceneComponent {
 public:
  /// Calls back once when all parts are ready, which may be inside this call.
  void SetTooltipData(const TooltipData& data, std::function<void()> onContentReadyCallback);
  bool IsContentReady() const;

 private:
  Routine CheckContent();
  void ContentReady();

  std::function<void()> onContentReady_;
  std::vector<Ref<ITooltipComponent>> tooltipComponents_;
};

}  // namespace game
