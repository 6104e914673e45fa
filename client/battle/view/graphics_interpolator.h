#pragma once

#include <string>
#include <vector>

#include "client/battle/view/base_interpolator.h"
#include "engine/scene/scene_object.h"
#include "simulation/units/name_components.h"

namespace game {

class IGraphicsDestructionObserver;
class IGraphicsDestructor;
class TransformInterpolator;

/// Places a copy of the template that the entity names under its anchor, and removes it when the entity is gone.
class GraphicsInterpolator final : public BaseInterpolator<GraphicComponent> {
 public:
  GraphicsInterpolator(GameView& view, GameViewItem& viewItem);

  /// Raised whenever a graphic has been placed, after its components got the item.
  Signal<GraphicsInterpolator&> GraphicLoaded;

  /// Empty before it is loaded, and after it is destroyed.
  const Ref<SceneObject>& Graphic() const { return graphic_; }

  int Priority() const override { return 20; }
  /// True once a graphic has been placed, or if the entity names none that exists.
  bool Initialized() const override;
  void PreviewCommand(const GameCommand& command) override;
  void Dispose() override;

 private:
  void SetValue(const GraphicComponent& value) override;
  void OnDeactivate() override { Destroy(); }
  void OnLoaded(const SceneObject& original);
  void Destroy();
  void DestroyImmediate();

  TransformInterpolator& transformInterpolator_;
  std::string graphicUID_;
  Ref<SceneObject> graphic_;
  bool initialized_ = false;
  // Found when the destruction began.
  Ref<IGraphicsDestructor> destructor_;
  std::vector<Ref<IGraphicsDestructionObserver>> destructionObservers_;
};

}  // namespace game
