#pragma once

#include <memory>

#include "engine/input/event_handlers.h"

namespace game {

class Entity;

/// Tells the objects above a widget that the player has chosen the entity which it shows:
///
///     SendEventUpwards(&Owner(), &SelectEntityEvent::IHandler::OnEntitySelected, event);
struct SelectEntityEvent : BaseEventData {
  class IHandler {
   public:
    virtual void OnEntitySelected(SelectEntityEvent& event) = 0;

   protected:
    ~IHandler() = default;
  };

  std::shared_ptr<const Entity> SelectedEntity;
};

}  // namespace game
