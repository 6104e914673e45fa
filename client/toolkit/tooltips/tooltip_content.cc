/*
 * Hands the data to the parts and reports once when all of them are ready, either at once or from
 * a routine that asks again each frame. A new call replaces the parts, the callback and the wait
 * of the one before.
 */
#include "client/toolkit/tooltips/tooltip_content.h"

#include <algorithm>
#include <utility>

namespace game {

void TooltipContent::SetTooltipData(const TooltipData& data, std::function<void()> onContentReadyCallback) {
  // Ends an earlier wait, whose callback is then dropped without being called.
  StopAllRoutines();
  onContentReady_ = std::move(onContentReadyCallback);
  tooltipComponents_ = GetComponentsInChildren<ITooltipComponent>();
  for (const Ref<ITooltipComponent>& part : tooltipComponents_) {
    if (part) part->SetTooltipData(data);
  }
  if (IsContentReady()) return ContentReady();
  Start(CheckContent());
}

bool TooltipContent::IsContentReady() const {
  // A part that is gone counts as ready, so it can't hold up the tooltip for ever. With no parts
  // the answer is true.
  return std::ranges::all_of(tooltipComponents_, [](const auto& part) { return !part || part->IsContentReady(); });
}

Routine TooltipContent::CheckContent() {
  while (!IsContentReady()) co_await NextFrame();
  ContentReady();
}

void TooltipContent::ContentReady() {
  // The member is emptied before the call, so the callback may itself call SetTooltipData and
  // store a new one.
  if (const std::function<void()> callback = std::exchange(onContentReady_, nullptr)) callback();
}

}  // namespace game
