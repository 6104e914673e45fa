/*
 * Keeps one dot per page as a child of its object, and none for a single page. In each late frame,
 * it reads the position of the scroll view and tells the animated properties of each dot how far
 * its page is from there, from 0 for the page itself to 1.
 */
#include "client/toolkit/lists/page_dots.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/toolkit/effects/evaluated_properties.h"
#include "client/toolkit/lists/scroll_rect_paginator.h"
#include "engine/assets/codecs.h"
#include "engine/math/scalars.h"
#include "engine/scene/instantiate.h"
#include "engine/scene/scene_object.h"

namespace game {

void PageDots::Describe(Fields& fields) { fields.Add("dotTemplate", dotTemplate_); }

void PageDots::OnLateFrame() {
  const Ref<ScrollRectPaginator> paginator = GetComponentInParents<ScrollRectPaginator>();
  const int pages = paginator->NumberOfPages(), wanted = pages > 1 ? pages : 0;
  const float position = Clamp01(paginator->GetComponent<ScrollView>()->NormalizedPosition(HORIZONTAL));
  // With 4 pages, a position of 0.5 gives page 1.5: the two dots in the middle get 0.5, and the
  // outer ones 1.
  const float page = position * static_cast<float>(pages - 1);
  // This is the live list, which the loops below watch as it shrinks and grows. Dots therefore
  // have to be destroyed immediately, or the first loop wouldn't end.
  const std::vector<SceneObject*>& dots = Owner().Children();
  if (std::exchange(shownPage_, page) == page && std::ssize(dots) == wanted) return;

  while (std::ssize(dots) > wanted) dots.back()->DestroyImmediate();
  while (std::ssize(dots) < wanted) Instantiate(*dotTemplate_, &Owner());
  for (float dotPage = 0; const SceneObject* dot : dots) {
    const float distance = std::min(std::abs(dotPage++ - page), 1.0f);
    for (const auto& property : dot->GetComponentsInChildren<IAnimatedProperty>(Inactive::Include)) {
      property->SetValue(distance);
    }
  }
}

}  // namespace game
