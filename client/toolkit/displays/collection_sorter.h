// Filters and sorters are components on the object of a collection display, or the display itself. They count even
// when they are disabled. The first sorter decides, and later ones break its ties.
//
//     UnitList: {elementTemplate: card.yaml}
//     SortByLevel: {invert: true}
//     SortByName: {}
#pragma once

#include "engine/assets/codecs.h"
#include "engine/scene/scene_component.h"

namespace game {

template <class T>
class IFilter {
 public:
  /// Whether the element is shown.
  virtual bool IsValid(const T& element) const = 0;

 protected:
  ~IFilter() = default;
};

template <class T>
class IComparer {
 public:
  /// Negative if `a` comes first, positive if `b` does, and otherwise 0.
  virtual int Compare(const T& a, const T& b) const = 0;

 protected:
  ~IComparer() = default;
};

/// The answer of a comparer that sorts from the smallest value to the largest.
template <class Value>
int CompareValues(const Value& a, const Value& b) {
  return (b < a) - (a < b);
}

template <class T>
class BaseCollectionSorter : public SceneComponent, public IComparer<T> {
 public:
  void Describe(Fields& fields) override { fields.Add("invert", Invert); }

  int Compare(const T& a, const T& b) const final {
    const int order = CompareValues(CompareElements(a, b), 0);
    return Invert ? -order : order;
  }

  bool Invert = false;

 protected:
  virtual int CompareElements(const T& a, const T& b) const = 0;
};

}  // namespace game
