#pragma once

#include <string_view>
#include <utility>
#include <vector>

#include "client/developer/menu/debug_element.h"

namespace game {

/// The elements of a menu. `Add` takes the name of the class too, because the menu is in its order.
///
///     elements.Add<DebugScreenUtilsFonts>("DebugScreenUtilsFonts");
class DebugElementList {
 public:
  template <class Element, class... Args>
  void Add(std::string_view className, Args&&... args) {
    elements_.push_back({className, MakeOwned<Element>(std::forward<Args>(args)...)});
  }

  /// Ordered by priority, and then by the name of the class.
  std::vector<Owned<IDebugElement>> TakeSorted();

 private:
  struct Entry {
    std::string_view ClassName;
    Owned<IDebugElement> Element;
  };

  std::vector<Entry> elements_;
};

/// Makes one of each element that there is.
std::vector<Owned<IDebugElement>> CreateDebugElements();

}  // namespace game
