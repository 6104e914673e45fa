#pragma once

#include "engine/core/object.h"
#include "simulation/match/game_command.h"

// What a component on an entity's graphic can derive from. The `GraphicsInterpolator` finds them.

namespace game {

class GameViewItem;

/// Gets the entity's item after `OnCreated` and before `OnStart`, also on an inactive object.
class IViewItemInteractor {
 public:
  const Ref<GameViewItem>& ViewItem() const { return viewItem_; }
  virtual void SetViewItem(const Ref<GameViewItem>& viewItem) { viewItem_ = viewItem; }

 protected:
  ~IViewItemInteractor() = default;

 private:
  Ref<GameViewItem> viewItem_;
};

/// Gets the local player's commands for the entity, before the simulation runs them.
class ICommandPreviewer {
 public:
  virtual void PreviewCommand(const GameCommand& command) = 0;

 protected:
  ~ICommandPreviewer() = default;
};

/// Is told before the graphic goes.
class IGraphicsDestructionObserver {
 public:
  /// The destruction begins, and may take a while.
  virtual void BeforeDestroy() = 0;
  virtual void BeforeDestroyImmediate() = 0;

 protected:
  ~IGraphicsDestructionObserver() = default;
};

/// Takes over the removal of the graphic, to play something first.
class IGraphicsDestructor {
 public:
  virtual void DestroyGraphic() = 0;
  /// Cuts it short.
  virtual void DestroyGraphicImmediate() = 0;

 protected:
  ~IGraphicsDestructor() = default;
};

}  // namespace game
