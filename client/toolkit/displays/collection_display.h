// Shows a list, as one copy of a template for each element. A layout group on the same object arranges them.
//
//     UnitList:                        # class UnitList final : public BaseObjectCollectionDisplay<Shared<Unit>> {};
//       elementTemplate: card.yaml     # its root has a display of one element
//       maxElements: 3                 # the first three that pass the filters; they are sorted afterwards
//
// See collection_sorter.h for filters and sorters.
#pragma once

#include <algorithm>
#include <vector>

#include "base/log.h"
#include "client/toolkit/displays/collection_sorter.h"
#include "client/toolkit/object_display.h"
#include "engine/core/signal.h"
#include "engine/scene/instantiate.h"
#include "engine/scene/scene_object.h"

namespace game {

/// A sequence as displays and data channels hold it.
template <class T>
using List = Shared<std::vector<T>>;

template <class T>
List<T> MakeList(std::vector<T> elements) {
  return std::make_shared<const std::vector<T>>(std::move(elements));
}

/// Each new list destroys all elements and makes new ones, except for those that it can keep. `TDisplay` is the
/// component that it looks for on them.
template <class TData, class TDisplay = IObjectDisplay<TData>>
class BaseObjectCollectionDisplay : public BaseObjectDisplay<List<TData>> {
 public:
  void Describe(Fields& fields) override {
    BaseObjectDisplay<List<TData>>::Describe(fields);
    fields.Add("elementTemplate", elementTemplate_);
    fields.Add("maxElements", maxElements_);
    fields.Add("ForceRebuild", &BaseObjectCollectionDisplay::ForceRebuild);
  }

  const Ref<SceneObject>& ElementTemplate() const { return elementTemplate_; }
  void SetElementTemplate(const Ref<SceneObject>& elementTemplate) {
    if (std::exchange(elementTemplate_, elementTemplate) == elementTemplate || !this->data_) return;
    Clear();
    ForceRebuild();
  }

  /// The data after filtering, capping and sorting.
  const std::vector<TData>& ProcessedData() const { return processedData_; }
  /// In the order in which they are shown.
  const std::vector<Ref<TDisplay>>& ElementDisplays() const { return displays_; }
  int NumberOfElements() const { return static_cast<int>(displays_.size()); }
  /// Throws std::out_of_range.
  Ref<TDisplay> GetElementDisplayAt(int index) const { return displays_.at(static_cast<size_t>(index)); }

  /// For when the list's contents, or the settings of a filter or sorter, have changed.
  void ForceRebuild() {
    const std::vector<TData> data = ProcessData(this->data_);
    const std::vector<Ref<TDisplay>> kept = KeepElements(data);
    processedData_ = data;
    const int generation = generation_;
    size_t i = 0;
    // An element or a subscriber may set other data, which is a whole rebuild of its own.
    for (; generation == generation_ && i < data.size(); ++i) {
      if (kept[i]) {
        PlaceLast(kept[i], data[i]);
      } else if (!AddElement(data[i])) {
        break;
      }
    }
    for (; i < kept.size(); ++i) Remove(kept[i]);
    if (generation == generation_) OnRebuilt();
  }

  /// Keeps the elements, and updates one after the other, each with its own animation. The new list must give as many
  /// elements as the old one.
  Routine UpdateData(List<TData> updatedData) override {
    if (!this->data_) co_return this->SetData(std::move(updatedData));
    std::vector<TData> processed = ProcessData(updatedData);
    if (processed.size() != processedData_.size()) {
      co_return Log::Error("Updating object collection display with different number of entries...");
    }
    this->data_ = std::move(updatedData);
    processedData_ = std::move(processed);

    const int generation = ++generation_;
    isUpdating_ = true;
    for (size_t i = 0; generation == generation_ && i < displays_.size(); ++i) {
      const RoutineHandle update = StartElementUpdate(i);
      while (update.IsRunning()) co_await NextFrame();
    }
    if (generation == generation_) isUpdating_ = false;
  }

  /// With each new element and its index, right after it has got its datum.
  Signal<TDisplay&, int> ElementDisplayCreated;

 protected:
  void OnDataChanged() override { ForceRebuild(); }
  /// After all new elements are made.
  virtual void OnRebuilt() {}
  /// Whether the element that shows the first datum stays, and shows the second from now on.
  virtual bool CanKeepElement(const TData& /*shown*/, const TData& /*next*/) const { return false; }

  /// Completes an update that was cut short when its object was deactivated. A class that overrides it calls it too.
  void OnEnabled() override {
    if (!std::exchange(isUpdating_, false)) return;
    const int generation = ++generation_;
    for (size_t i = 0; generation == generation_ && i < displays_.size(); ++i) {
      if (displays_[i]) displays_[i]->SetData(processedData_[i]);
    }
  }

  void Clear() { KeepElements({}); }

  std::vector<Ref<TDisplay>> displays_;

 private:
  std::vector<TData> ProcessData(const List<TData>& data) const {
    std::vector<TData> kept;
    if (!data) return kept;
    const auto filters = this->template GetComponents<IFilter<TData>>();
    for (const TData& element : *data) {
      if (static_cast<int>(kept.size()) == maxElements_) break;
      const auto accepts = [&](const auto& filter) { return filter->IsValid(element); };
      if (std::all_of(filters.begin(), filters.end(), accepts)) kept.push_back(element);
    }

    const auto sorters = this->template GetComponents<IComparer<TData>>();
    std::stable_sort(kept.begin(), kept.end(), [&](const TData& a, const TData& b) {
      for (const auto& sorter : sorters) {
        if (const int order = sorter->Compare(a, b); order != 0) return order < 0;
      }
      return false;
    });
    return kept;
  }

  /// Takes all elements off the list, and removes those that no new datum can use. The others come in the order of the
  /// data.
  std::vector<Ref<TDisplay>> KeepElements(const std::vector<TData>& data) {
    ++generation_;
    isUpdating_ = false;
    std::vector<Ref<TDisplay>> kept(data.size());
    for (const Ref<TDisplay>& display : std::exchange(displays_, {})) {
      size_t i = 0;
      while (display && i < data.size() && (kept[i] || !CanKeepElement(display->Data(), data[i]))) ++i;
      if (i < data.size()) {
        kept[i] = display;
      } else {
        Remove(display);
      }
    }
    return kept;
  }

  static void Remove(const Ref<TDisplay>& display) {
    if (!display) return;
    // Otherwise it would be laid out and drawn beside the new elements for one more frame.
    display->Root().SetActive(false);
    display->Root().Destroy();
  }

  /// Puts an element back on the list, and moves its object only if it stands before the previous one.
  void PlaceLast(const Ref<TDisplay>& display, TData datum) {
    SceneObject& object = display->Root();
    const size_t previous = displays_.empty() || !displays_.back() ? 0 : displays_.back()->Root().SiblingIndex();
    if (object.SiblingIndex() < previous) object.SetSiblingIndex(previous);
    displays_.push_back(display);
    display->SetData(std::move(datum));
  }

  bool AddElement(TData datum) {
    const Ref<SceneObject> element = Instantiate(*elementTemplate_, &this->Owner());
    const Ref<TDisplay> display = element->GetComponent<TDisplay>();
    if (!display) {
      element->DestroyImmediate();
      Log::Error("[BaseObjectCollectionDisplay] Display template {} does not contain a component of type {}",
                 elementTemplate_->Name(), GetClassName(typeid(TDisplay)));
      return false;
    }
    // It is listed first, so that the next rebuild removes it even if it throws.
    const int index = NumberOfElements();
    displays_.push_back(display);
    display->SetData(std::move(datum));
    ElementDisplayCreated.Raise(*display, index);
    return true;
  }

  RoutineHandle StartElementUpdate(size_t index) {
    const Ref<TDisplay> display = displays_[index];
    if (!display) return {};
    if (this->Owner().IsActive()) return this->Start(display->UpdateData(processedData_[index]));
    display->SetData(processedData_[index]);
    return {};
  }

  Ref<SceneObject> elementTemplate_;
  int maxElements_ = -1;
  std::vector<TData> processedData_;
  bool isUpdating_ = false;
  int generation_ = 0;  // counts rebuilds and updates, so that one that is under way notices a newer one
};

}  // namespace game
