#include "client/menus/widgets/teaser_box.h"

#include <cmath>

#include "base/log.h"
#include "engine/animation/animator.h"
#include "engine/assets/codecs.h"
#include "engine/core/chance.h"
#include "engine/core/clock.h"
#include "engine/scene/hierarchy.h"
#include "engine/scene/instantiate.h"

namespace game {

void TeaserBox::Describe(Fields& fields) {
  fields.Add("banners", banners_);
  fields.Add("bannerSwapTime", bannerSwapTime_);
  fields.Add("currentBannerTransform", currentBannerTransform_);
  fields.Add("nextBannerTransform", nextBannerTransform_);
  fields.Add("dragDistance", dragDistance_);
  fields.Add("NextBanner", &TeaserBox::NextBanner);
  fields.Add("PrevBanner", &TeaserBox::PrevBanner);
  fields.Add("OnTransitionComplete", &TeaserBox::OnTransitionComplete);
}

void TeaserBox::OnStart() {
  if (banners_.empty()) {
    Log::Warning("[TeaserBox] Banner list is empty");
    return SetEnabled(false);
  }
  currentIndex_ = static_cast<int>(Random().Index(banners_.size()));
  SpawnBanner(*currentBannerTransform_);
}

void TeaserBox::OnFrame() {
  if (Time().RealTime() >= swapTime_) NextBanner();
}

void TeaserBox::SetCurrentBanner(int index) {
  if (index == currentIndex_ || banners_.empty()) return;
  if (blockInput_) OnTransitionComplete();  // or two banners would slide in together
  blockInput_ = true;
  const char* trigger = index < currentIndex_ ? "fromLeft" : "fromRight";
  const int count = static_cast<int>(banners_.size());
  currentIndex_ = (index % count + count) % count;
  SpawnBanner(*nextBannerTransform_);
  GetComponent<Animator>()->SetTrigger(trigger);
}

void TeaserBox::SpawnBanner(SceneObject& parent) {
  swapTime_ = Time().RealTime() + bannerSwapTime_;
  const Ref<SceneObject> banner = Instantiate(*banners_[static_cast<size_t>(currentIndex_)], &parent);
  for (const Ref<IEventSender>& sender : banner->GetComponentsInChildren<IEventSender>(Inactive::Include)) {
    sender->RegisterEventChannel(eventChannel_);
  }
}

void TeaserBox::OnTransitionComplete() {
  blockInput_ = false;
  if (nextBannerTransform_->Children().empty()) return;
  DestroyChildren(*currentBannerTransform_);
  nextBannerTransform_->Children().front()->SetParent(currentBannerTransform_.Get());
}

void TeaserBox::OnBeginDrag(PointerEventData& event) {
  if (blockInput_ || pointerId_) return;
  pointerId_ = event.PointerId;
  dragStart_ = event.Position.x;
}

void TeaserBox::OnDrag(PointerEventData& event) {
  const float distance = event.Position.x - dragStart_;
  if (blockInput_ || pointerId_ != event.PointerId || std::abs(distance) < dragDistance_) return;
  pointerId_.reset();
  distance > 0 ? PrevBanner() : NextBanner();
}

void TeaserBox::OnEndDrag(PointerEventData& event) {
  if (!event.IsCancelled) OnDrag(event);
  if (pointerId_ == event.PointerId) pointerId_.reset();
}

}  // namespace game
