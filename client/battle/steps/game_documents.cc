#include "client/battle/steps/game_documents.h"

#include "client/content/documents.h"

namespace game {

GameData CopyGameDocuments() {
  GameData data;
  data.game = *GetDocument<core::GameConfig>();
  data.entities = *GetDocument<core::EntityLibrary>();
  data.sieges = *GetDocument<core::ZozizLibrary>();
  data.objectives = *GetDocument<core::ObjectiveLibrary>();
  data.campaigns = *GetDocument<core::CampaignLibrary>();
  return data;
}

}  // namespace game
