/*
 * Builds the testers' menu from the debug elements and switches between the list of their buttons
 * and the screen of one of them. OnStart hides everything and then creates the elements. A click
 * goes through OnClickElement to the element's Activate, and the back button leads to its
 * DeActivate. OnFrame polls keys and touches and updates elements, whether the menu is open or
 * not. The element whose screen is open is kept in activeElement_, and closing the menu leaves it
 * there.
 */
#include "client/developer/menu/debug_menu.h"

#include <algorithm>

#include "client/developer/menu/debug_element_list.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/layout_element.h"
#include "engine/core/clock.h"
#include "engine/core/guard.h"
#include "engine/input/input.h"
#include "engine/scene/instantiate.h"
#include "engine/text/label.h"
#include "engine/widgets/button.h"

namespace game {
namespace {

constexpr float SPACE_BETWEEN_GROUPS = 16;
constexpr Color OFF{0.8f, 0.8f, 0.8f, 1};

}  // namespace

void DebugMenu::Describe(Fields& fields) {
  fields.Add("debugMenuScreen", debugMenuScreen_);
  fields.Add("overviewParent", overviewParent_);
  fields.Add("overviewList", overviewList_);
  fields.Add("overviewButton", overviewButton_);
  fields.Add("elementsParent", elementsParent_);
  fields.Add("debugElementsParent", debugElementsParent_);
  fields.Add("scrollView", scrollView_);
  fields.Add("debugElementsScrollParent", debugElementsScrollParent_);
  fields.Add("permanentVisibleParent", permanentVisibleParent_);
  fields.Add("progressBar", progressBar_);
  fields.Add("backButton", backButton_);
  fields.Add("closeButton", closeButton_);
}

bool DebugMenu::DebugMenuActive() const { return debugMenuScreen_->IsActiveSelf(); }

void DebugMenu::SetDebugMenuActive(bool isActive) { debugMenuScreen_->SetActive(isActive); }

void DebugMenu::OnStart() {
  SetProgress(0);
  SetDebugMenuActive(false);
  ShowElement(false);
  backButton_->Clicked.Subscribe<&DebugMenu::OnBackPressed>(this);
  closeButton_->Clicked.Subscribe(this, [this] { SetDebugMenuActive(false); });
  CreateDebugElements();
}

// The channels are registered in a pass of their own, before any element gets its permanent
// parent, because an element may need them there, as DebugOverlay does to pass on its data
// channel.
void DebugMenu::CreateDebugElements() {
  debugElements_ = game::CreateDebugElements();
  for (const Owned<IDebugElement>& element : debugElements_) {
    if (auto* sender = dynamic_cast<IEventSender*>(element.get())) sender->RegisterEventChannel(eventChannel_);
    if (auto* interactor = dynamic_cast<IDataInteractor*>(element.get())) interactor->RegisterDataChannel(dataChannel_);
  }
  // Starting with the priority of the first element keeps a spacer away from the top of the list.
  int group = debugElements_.empty() ? 0 : debugElements_.front()->Priority();
  for (const Owned<IDebugElement>& element : debugElements_) {
    if (auto* updatable = dynamic_cast<IUpdatableDebugElement*>(element.get())) updatableElements_.push_back(updatable);
    element->SetPermanentParent(*permanentVisibleParent_);

    // The elements are sorted, so each change of priority begins a new group: 0, 0, 1, 2 gives two
    // spacers. An element without a button counts here too.
    if (element->Priority() != group) {
      group = element->Priority();
      const Ref<SceneObject> spacer = SceneObject::Create<RectTransform>("Spacer", overviewList_.Get());
      spacer->AddComponent<LayoutElement>()->SetMin({-1, SPACE_BETWEEN_GROUPS});
    }
    if (element->HasButton()) AddToOverview(*element);
  }
}

void DebugMenu::AddToOverview(IDebugElement& element) {
  const Ref<Button> button = Instantiate(*overviewButton_, overviewList_.Get())->GetComponent<Button>();
  ShowState(element, *button);
  // The handler keeps a reference to the element, which stays valid because debugElements_ owns it
  // and is filled only once.
  button->Clicked.Subscribe(this, [this, &element, button] { OnClickElement(element, *button); });
}

void DebugMenu::OnClickElement(IDebugElement& element, Button& button) {
  const Ref<SceneObject> parent = element.AutoScroll() ? debugElementsScrollParent_ : debugElementsParent_;
  if (element.HasScreen()) {
    // Only an element with a screen becomes the active one. A plain command or switch leaves the
    // overview in place, and there is nothing to go back from.
    activeElement_ = &element;
    ShowElement(true);
    debugElementsParent_->SetActive(!element.AutoScroll());
    scrollView_->SetActive(element.AutoScroll());
  }
  element.Activate(*parent);
  // The click may have flipped a switch, so its name and colour are read again after Activate.
  ShowState(element, button);
}

void DebugMenu::ShowState(const IDebugElement& element, Button& button) {
  Selectable::Colors colors = button.GetColors();
  colors.Normal = colors.Hovered = element.IsActivated() ? WHITE : OFF;
  button.SetColors(colors);
  // The menu is already hidden when OnStart makes the buttons, so the search includes inactive
  // objects.
  button.GetComponentInChildren<Label>(Inactive::Include)->SetText(element.ElementName());
}

void DebugMenu::ShowElement(bool isShown) {
  elementsParent_->SetActive(isShown);
  backButton_->Owner().SetActive(isShown);
  overviewParent_->SetActive(!isShown);
}

void DebugMenu::OnBackPressed() {
  if (activeElement_) activeElement_->DeActivate();
  activeElement_ = nullptr;
  ShowElement(false);
}

void DebugMenu::OnFrame() {
  // Scenes that fill the screen, such as a unit's, hide all other screens.
  GetComponent<Canvas>()->SetEnabled(true);
  const Input& input = Input::Current();
  if (input.WasKeyReleased(Key::BackQuote) || input.WasKeyReleased(Key::Quote)) SetDebugMenuActive(!DebugMenuActive());
  HandleInputTouches();
  for (IUpdatableDebugElement* element : updatableElements_) {
    Guard(this, "Update", [&] { element->Update(); });
  }
}

// Measures how long exactly three fingers rest. Each frame with another number moves lastInterval_
// up to now, so the time counts from the last such frame. If that was at 10.0 s, the bar is half
// full at 10.25 s, and the menu opens in the first frame after 10.5 s.
void DebugMenu::HandleInputTouches() {
  if (DebugMenuActive()) return;
  const double now = Time().RealTime();
  const auto fingers =
      std::ranges::count_if(Input::Current().Touches(), [](const Touch& touch) { return !touch.IsLifted(); });
  if (fingers != 3) {
    lastInterval_ = now;
    SetProgress(0);
  } else if (now > lastInterval_ + FINGER_HOLD_TIME) {
    lastInterval_ = now;
    SetProgress(0);
    SetDebugMenuActive(true);
  } else {
    SetProgress((now - lastInterval_) / FINGER_HOLD_TIME);
  }
}

void DebugMenu::SetProgress(double progress) {
  progressBar_->SetFillAmount(static_cast<float>(progress));
  progressBar_->SetEnabled(progress > 0);
}

// Every element is told, even if its screen was never opened or has been left already. DeActivate
// therefore has to cope with having nothing to remove.
void DebugMenu::OnDestroyed() {
  for (const Owned<IDebugElement>& element : debugElements_) {
    Guard(this, "DeActivate", [&] { element->DeActivate(); });
  }
}

}  // namespace game
