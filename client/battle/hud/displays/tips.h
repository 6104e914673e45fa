// The tips for a siege, from content/tutorial.yaml.
#pragma once

#include <string>
#include <vector>

#include "client/battle/hud/hud_component.h"

namespace game {

class Image;
class Sprite;

/// Beside a `CanvasGroup`: shows the `Button` there, or below it, if there is a tip for the siege. A click sends the
/// tip.
///
///     HUDTipButton: {}
class HUDTipButton final : public HudComponent, public IEventSender {
 public:
  static constexpr const char* TIP_OUTPUT = "InspectionTip";

 private:
  void OnCreated() override { SetVisible(false); }
  void OnMatchFound() override;
  void SetVisible(bool visible);
  void OpenTip() { SendEvent(TIP_OUTPUT, tip_); }

  EventData tip_;
};

/// Beside an `IngameTipsPopup`: fills it with the tip for the siege, and shows the panel. Without a tip that stays
/// hidden.
///
///     SiegeTip: {panel: Advice}
class SiegeTip final : public HudComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnCreated() override;
  void OnMatchFound() override;

  Ref<SceneObject> panel_;
};

/// On the root of a tip's picture.
///
///     Image: {preserveAspect: true}
///     IngameTipsImage: {}
class IngameTipsImage final : public SceneComponent {
 public:
  Ref<Image> GetTipImage() const;
};

/// Makes a label for each text of the tip that its node gets, and a picture for each image. They fill their root,
/// unless it has a layout group. Without a root for images there are none.
///
///     IngameTipsPopup: {textsRoot: Texts, textTemplate: text.yaml, imagesRoot: Images, imageTemplate: image.yaml}
class IngameTipsPopup final : public SceneComponent, public IInputReceiver {
 public:
  void Describe(Fields& fields) override;
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;

 private:
  void AddTiptexts(const std::vector<std::string>& texts);
  void AddTipImages(const std::vector<std::string>& images);
  void OnTipImageLoaded(const Ref<Sprite>& sprite);

  Ref<SceneObject> textsRoot_;
  Ref<SceneObject> textTemplate_;
  Ref<SceneObject> imagesRoot_;
  Ref<SceneObject> imageTemplate_;
};

}  // namespace game
