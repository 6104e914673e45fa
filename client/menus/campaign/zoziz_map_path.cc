#include "client/menus/campaign/zoziz_map_path.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "engine/animation/animator.h"
#include "engine/audio/audio_source.h"
#include "engine/canvas/rect_transform.h"
#include "engine/core/clock.h"
#include "engine/scene/instantiate.h"

namespace game {

void ZozizMapPathNode::OnDataChanged() {
  GetComponent<Animator>()->SetBool("Open", data_);
  GetComponent<Animator>()->Play(data_ ? "Open" : "Closed", 0, 1);
}

Routine ZozizMapPathNode::UpdateData(bool open) {
  const Ref<Animator> animator = GetComponent<Animator>();
  if (!open || animator->GetBool("Open")) co_return;
  animator->SetBool("Open", true);
  while (!animator->IsInState("Open")) co_await NextFrame();
}

void ZozizMapPath::Describe(Fields& fields) {
  fields.Add("pathNode", pathNode_);
  fields.Add("spacing", spacing_);
  fields.Add("p1", p1_);
  fields.Add("p2", p2_);
  fields.Add("c1", c1_);
  fields.Add("c2", c2_);
}

void ZozizMapPath::OnCreated() {
  const Bezier2D curve{p1_, c1_, c2_, p2_};
  const int count = spacing_ > 0 ? static_cast<int>(curve.AproxLenght(100) / spacing_) : 0;
  for (int i = 0; i < count; ++i) {
    const Ref<ZozizMapPathNode> node = nodes_.emplace_back(Instantiate(*pathNode_, &Owner()));
    node->Owner().SetName("path_node_" + std::to_string(i));
    GetRectTransform(*node).SetAnchoredPosition(curve.Sample(curve.AproxT(static_cast<float>(i) * spacing_)));
  }
}

void ZozizMapPath::SetNodeStates(bool open) {
  for (const auto& node : nodes_) node->SetData(open);
}

Routine ZozizMapPath::UpdateState(bool open) {
  if (!open) co_return;
  std::vector<RoutineHandle> updates;
  const double start = Time().GameTime();
  for (const auto& node : nodes_) {
    if (const auto sound = node->GetComponent<AudioSource>()) {
      sound->SetPitch(std::exp2(static_cast<float>(updates.size()) / static_cast<float>(nodes_.size())));
      sound->Play();
    }
    updates.push_back(node->Start(node->UpdateData(open)));
    // Counted from the start. Each wait lasts to the end of a frame, and on a slow device they would add up.
    const double due = start + static_cast<double>(updates.size()) / static_cast<double>(nodes_.size());
    co_await Seconds(due - Time().GameTime());
  }
  while (std::ranges::any_of(updates, &RoutineHandle::IsRunning)) co_await NextFrame();
}

}  // namespace game
