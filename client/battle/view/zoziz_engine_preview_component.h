#pragma once

#include "simulation/entities/component.h"

namespace game {

class ZozizEngineComponent;

/// On the local player's preview of a siege engine. Only the view has it.
class ZozizEnginePreviewComponent final : public UnstoredComponent<ZozizEnginePreviewComponent>, public IViewComponent {
 public:
  /// Registers the class with the simulation's types, once in a process.
  static void Register();

  explicit ZozizEnginePreviewComponent(const ZozizEngineComponent& zozizEngineData)
      : ZozizEngineData(zozizEngineData) {}

  std::unique_ptr<Component> Clone() const override {
    return std::make_unique<ZozizEnginePreviewComponent>(ZozizEngineData);
  }

  /// The blueprint's component.
  const ZozizEngineComponent& ZozizEngineData;
};

}  // namespace game
