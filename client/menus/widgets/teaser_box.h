#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "client/flow/screen_parts.h"
#include "engine/input/event_handlers.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Shows one banner after another, and lets the player swipe between them. The `Animator` on its object slides the next
/// one in at the trigger "fromLeft" or "fromRight", and then calls `OnTransitionComplete`.
///
///     TeaserBox: {banners: [news.yaml, offer.yaml], currentBannerTransform: Current, nextBannerTransform: Next}
///     # bannerSwapTime: 10, dragDistance: 40
class TeaserBox final : public SceneComponent,
                        public IEventSender,
                        public IBeginDragHandler,
                        public IDragHandler,
                        public IEndDragHandler {
 public:
  void Describe(Fields& fields) override;

  void AddBanner(Ref<SceneObject> banner) { banners_.push_back(std::move(banner)); }

  int CurrentIndex() const { return currentIndex_; }
  void NextBanner() { SetCurrentBanner(currentIndex_ + 1); }
  void PrevBanner() { SetCurrentBanner(currentIndex_ - 1); }
  /// An index outside the list wraps around.
  void SetCurrentBanner(int index);
  void OnTransitionComplete();

  void OnBeginDrag(PointerEventData& event) override;
  void OnDrag(PointerEventData& event) override;
  void OnEndDrag(PointerEventData& event) override;

 private:
  void OnStart() override;
  void OnFrame() override;
  void SpawnBanner(SceneObject& parent);

  std::vector<Ref<SceneObject>> banners_;
  float bannerSwapTime_ = 10;
  Ref<SceneObject> currentBannerTransform_;
  Ref<SceneObject> nextBannerTransform_;
  float dragDistance_ = 40;

  int currentIndex_ = 0;
  double swapTime_ = 0;           // in real time
  std::optional<int> pointerId_;  // of the finger that is swiping
  float dragStart_ = 0;
  bool blockInput_ = false;
};

}  // namespace game
