#pragma once

#include <vector>

#include "client/flow/screen_parts.h"
#include "client/menus/campaign/campaign_asset.h"
#include "engine/canvas/raw_image.h"
#include "engine/graphics/render_target.h"

namespace game {

class DynamicLocalize;
class RichTextTypeWriter;

/// Tells the story of the on-going campaign or event like a film, one line after each tap. A tap on a line that is
/// still being written shows all of it. The lines are the terms "campaign_1_story_1" and so on, or "event_1_story_1".
/// Each has its own scene in the `CampaignAsset`, which also names the template of its `StoryMusicPlayer` and
/// `StoryNarrativeVoicePlayer`.
///
///     StoryScreen: {text: Text, typeWriter: Text, picture: Picture, isEvent: true}
class StoryScreen final : public SceneComponent, public IEventSender {
 public:
  static constexpr char DONE_EVENT[] = "Done";
  /// By then the first picture has come up, and its line is being read.
  static constexpr double TIME_BEFORE_PREPARING = 2.5;

  void Describe(Fields& fields) override;

 private:
  void OnStart() override;
  void ShowNextLine();
  void ShowScene(const std::string& name);
  Routine PlaySound(int line);
  Routine PrepareMap(std::string map);

  Ref<DynamicLocalize> text_;
  Ref<RichTextTypeWriter> typeWriter_;
  Ref<RawImage> picture_;
  bool isEvent_ = false;

  std::string termPrefix_;
  std::vector<std::string> scenes_;
  size_t shownLines_ = 0;
  Ref<SceneObject> sound_;
  Owned<RenderTarget> photograph_;
};

}  // namespace game
