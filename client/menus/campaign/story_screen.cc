#include "client/menus/campaign/story_screen.h"

#include <fmt/format.h>

#include "client/content/documents.h"
#include "client/menus/campaign/map_land.h"
#include "client/menus/campaign/scene_photograph.h"
#include "client/platform/audio/story_audio.h"
#include "client/player/data/player_data_service.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/text/type_writers.h"
#include "engine/animation/animator.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/canvas.h"
#include "engine/scene/instantiate.h"

namespace game {

void StoryScreen::Describe(Fields& fields) {
  fields.Add("text", text_);
  fields.Add("typeWriter", typeWriter_);
  fields.Add("picture", picture_);
  fields.Add("isEvent", isEvent_);
  fields.Add("ShowNextLine", &StoryScreen::ShowNextLine);
}

void StoryScreen::OnStart() {
  const LocalPlayerData& player = Services::Get<PlayerDataService>().Data();
  const auto library = GetDocument<core::CampaignLibrary>();
  std::optional<Campaign> campaign;
  if (isEvent_ && player.OnGoingEvent()) campaign = GetEventCampaign(*library, player.OnGoingEvent()->campaignid());
  if (!isEvent_ && player.OnGoingCampaign()) campaign = GetCampaign(*library, player.OnGoingCampaign()->id());
  if (campaign) {
    termPrefix_ = fmt::format("{}_{}_story_", isEvent_ ? "event" : "campaign", campaign->Id());
    if (const auto asset = CampaignAsset::Load(*campaign)) {
      scenes_ = asset->StoryScenes;
      if (!asset->MapAsset.empty()) Start(PrepareMap(asset->MapAsset));
      if (const auto sound = App::Current().GetAssets().Load<SceneObject>(asset->StorySound)) {
        sound_ = Instantiate(*sound, &Owner());
      }
    }
  }
  ShowNextLine();
}

void StoryScreen::ShowNextLine() {
  if (shownLines_ > 0 && !typeWriter_->IsAllShown()) return typeWriter_->SkipToEnd();
  if (shownLines_ >= scenes_.size()) return SendEvent(DONE_EVENT);
  const size_t line = shownLines_++;
  if (line == 0 || scenes_[line] != scenes_[line - 1]) ShowScene(scenes_[line]);
  text_->SetTerm(termPrefix_ + std::to_string(line + 1));
  typeWriter_->Rewind();
  typeWriter_->Play();
  if (sound_) Start(PlaySound(static_cast<int>(line)));
}

/// The map comes next, and its land takes a moment. Here hardly anything moves that could stumble.
Routine StoryScreen::PrepareMap(std::string map) {
  co_await Seconds(TIME_BEFORE_PREPARING);
  Routine preparation = MapLand::TakePictureAhead(std::move(map), 0, FindCanvas(*this)->ScaleFactor());
  co_await preparation;
}

Routine StoryScreen::PlaySound(int line) {
  co_await NextFrame();  // its players start with the first frame
  sound_->GetComponent<StoryMusicPlayer>()->PlayStoryMusic(line);
  sound_->GetComponent<StoryNarrativeVoicePlayer>()->PlayNarrativeVoiceOver(line);
}

void StoryScreen::ShowScene(const std::string& name) {
  const auto scene = App::Current().GetAssets().Load<SceneObject>(name);
  const Ref<SceneObject> instance = Instantiate(*scene);
  Owned<RenderTarget> photograph = PhotographScene(*instance, GetRectTransform(*picture_));
  instance->DestroyImmediate();
  picture_->SetTexture(photograph.get());
  photograph_ = std::move(photograph);
  if (const auto animator = picture_->GetComponent<Animator>()) animator->SetTrigger("Show");
}

}  // namespace game
