#include "client/menus/campaign/campaign_map.h"

#include <algorithm>

#include "base/log.h"
#include "client/menus/campaign/map_land.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/rect_transform.h"
#include "engine/core/clock.h"
#include "engine/widgets/scroll_view.h"

namespace game {

void CampaignMap::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("land", land_);
  fields.Add("focus", focus_);
}

void CampaignMap::OnCreated() {
  for (const SceneObject* child : Owner().FindChild("Sieges")->Children()) {
    zozizNodeDisplays_.push_back(child->GetComponent<ZozizNodeDisplay>());
  }
  for (const SceneObject* child : Owner().FindChild("Paths")->Children()) {
    paths_.push_back(child->GetComponent<ZozizMapPath>());
  }
  scrollRect_ = GetComponentInParents<ScrollView>();
  scrollRect_->SetContent(&GetRectTransform(*this));
}

const ZozizNodeDisplay* CampaignMap::GetNode(int32_t siege) const {
  const auto index = static_cast<size_t>(siege);
  return index < zozizNodeDisplays_.size() ? zozizNodeDisplays_[index].Get() : nullptr;
}

ZozizNodeData CampaignMap::MakeNode(int32_t siege) const {
  using enum ZozizNodeData::State;
  using enum ZozizNodeData::RewardLevel;
  ZozizNodeData node{data_.Campaign, siege, CLOSED, data_.Difficulty, data_.Type, NORMAL};
  if (siege == data_.Current || !data_.FollowCampaignProgress) {
    node.Is = CURRENT;
  } else if (siege < data_.Current) {
    node.Is = COMPLETED;
  }
  if (siege == data_.Sieges - 1) {
    node.Rewards = VERYGOOD;
  } else if (data_.SiegesWithGoodRewards.contains(siege)) {
    node.Rewards = GOOD;
  }
  return node;
}

void CampaignMap::OnDataChanged() {
  for (int32_t i = 0; i < std::min(data_.Sieges, static_cast<int32_t>(zozizNodeDisplays_.size())); ++i) {
    const ZozizNodeData node = MakeNode(i);
    zozizNodeDisplays_[static_cast<size_t>(i)]->SetData(node);
    if (static_cast<size_t>(i) < paths_.size()) {
      paths_[static_cast<size_t>(i)]->SetNodeStates(node.Is == ZozizNodeData::State::COMPLETED);
    }
  }
  if (land_) land_->Show(data_.Current);
  scrollRect_->SetNormalizedPosition(GetScrollRectPosition(GetPlace(data_.Current)));
}

/// The centre of the map if there is no such siege.
Vector2 CampaignMap::GetPlace(int32_t siege) const {
  const ZozizNodeDisplay* node = GetNode(siege);
  return node ? Vector2(GetTransform().InverseTransformPoint(node->GetTransform().Position())) : Vector2(0);
}

Vector2 CampaignMap::GetScrollRectPosition(Vector2 point) const {
  const Rect map = GetRectTransform(*this).GetRect();
  const Vector2 view = scrollRect_->Viewport().Size();
  const Vector2 room = map.Size() - view;
  const Vector2 offset = point - focus_ - map.Min() - view * 0.5f;
  return glm::clamp(offset / glm::max(room, Vector2(1)), Vector2(0), Vector2(1));
}

Routine CampaignMap::MoveScrollRect(Vector2 target, float seconds) {
  const Vector2 start = scrollRect_->NormalizedPosition();
  for (float time = 0; time < seconds; time += Time().DeltaTime()) {
    const float share = glm::smoothstep(0.0f, 1.0f, time / seconds);
    scrollRect_->SetNormalizedPosition(glm::mix(start, target, share));
    co_await NextFrame();
  }
  scrollRect_->SetNormalizedPosition(target);
}

Routine CampaignMap::UpdateData(ZozizMapData data) {
  if (data.Sieges != data_.Sieges) {
    co_return Log::Error("{} trying to update data with different number of elements", Owner().Name());
  }
  const int32_t before = std::exchange(data_, std::move(data)).Current;
  if (!data_.FollowCampaignProgress || data_.Current <= before) co_return;
  RoutineHandle change;
  if (land_) change = Start(land_->Change(data_.Current));
  for (int32_t i = std::max(before, 0); i <= data_.Current && GetNode(i); ++i) {
    const auto index = static_cast<size_t>(i);
    Routine update = zozizNodeDisplays_[index]->UpdateData(MakeNode(i));
    co_await update;
    if (i == data_.Current || !GetNode(i + 1)) continue;
    Start(MoveScrollRect(GetScrollRectPosition(GetPlace(i + 1)), 1));
    if (index >= paths_.size()) continue;
    Routine open = paths_[index]->UpdateState(true);
    co_await open;
  }
  while (change.IsRunning()) co_await NextFrame();
}

}  // namespace game
