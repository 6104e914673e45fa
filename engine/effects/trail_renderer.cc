#include "engine/effects/trail_renderer.h"

#include <algorithm>

#include "engine/assets/codecs.h"
#include "engine/core/clock.h"
#include "engine/math/scalars.h"

namespace game {

void TrailRenderer::Describe(Fields& fields) {
  RibbonRenderer::Describe(fields);
  fields.Add("time", lifetime_);
  fields.Add("minDistance", minDistance_);
  fields.Add("Clear", &TrailRenderer::Clear);
}

void TrailRenderer::Clear() {
  path_.clear();
  MarkChanged();
}

void TrailRenderer::OnDisabled() {
  RibbonRenderer::OnDisabled();
  Clear();
}

void TrailRenderer::AddDrawCalls(DrawList& list) {
  // Another component may have moved the object after this one's late frame.
  if (!path_.empty() && path_.back().Position != GetTransform().Position()) Follow();
  RibbonRenderer::AddDrawCalls(list);
}

void TrailRenderer::Follow() {
  const Footprint now{GetTransform().Position(), Time().GameTime()};
  if (path_.empty() || path_.back().Position != now.Position) {
    // The newest point moves with the object until it is far enough from the one before.
    if (path_.size() >= 2 && glm::distance(path_.back().Position, path_.end()[-2].Position) < minDistance_) {
      path_.pop_back();
    }
    path_.push_back(now);
  }
  if (path_.size() >= 2) {
    MarkChanged();
    ForgetBefore(now.Time - lifetime_);
  }
  if (path_.size() == 1) path_[0].Time = now.Time;  // at rest: the next trail starts from here and now
}

void TrailRenderer::ForgetBefore(double time) {
  const auto kept = std::ranges::upper_bound(path_, time, {}, &Footprint::Time);
  if (kept == path_.begin()) return;
  // The last expired point slides towards the next, so that the end moves smoothly.
  Footprint& end = kept[-1];
  if (kept != path_.end()) {
    end.Position = glm::mix(end.Position, kept->Position, (time - end.Time) / (kept->Time - end.Time));
    end.Time = time;
  }
  path_.erase(path_.begin(), kept - 1);
}

void TrailRenderer::ListKnots(std::vector<Knot>* knots) const {
  // A trail that hasn't reached its full length yet already tapers to its end.
  const double now = Time().GameTime();
  for (auto footprint = path_.rbegin(); footprint != path_.rend(); ++footprint) {
    const double along = (now - footprint->Time) / (now - path_.front().Time);
    knots->push_back({footprint->Position, Clamp01(static_cast<float>(along))});
  }
}

}  // namespace game
