// The story of a unit, in chapters that open with its rank or level.
#pragma once

#include "client/flow/screen_parts.h"
#include "client/toolkit/displays/compound_display.h"
#include "client/units/upgradeable_unit_display.h"

namespace game {

class DynamicLocalize;
class Label;

/// On the button that leads to the story. It hides the button if the unit has no story, counts the open chapters, and
/// marks new ones.
///
///     LoreDisplay: {loreUnread: News, chapters: Chapters, loreSummaryText: Summary}
class LoreDisplay final : public UpgradeableUnitDisplay {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;

  Ref<SceneObject> loreUnread_;
  Ref<Label> chapters_;  // such as "1/3". Hidden for a story of one chapter
  Ref<DynamicLocalize> loreSummaryText_;
};

/// Hands the flow's unit to all displays below it, and counts the open chapters as read.
///
///     UnitLoreScreen: {}
class UnitLoreScreen final : public CompoundObjectDisplay<Shared<Entity>>, public IDataInteractor {
 public:
  void RegisterDataChannel(std::shared_ptr<DataChannel> dataChannel) override;
};

/// Writes the story's title into the `DynamicLocalize` beside it.
class LoreTitleDisplay final : public BaseObjectDisplay<Shared<Entity>> {
  void OnDataChanged() override;
};

/// Writes the story in a sentence into the `DynamicLocalize` beside it, or hides it if there is none.
class LoreSummaryDisplay final : public BaseObjectDisplay<Shared<Entity>> {
  void OnDataChanged() override;
};

/// Makes a section for each chapter, below its object.
///
///     LorePageCreator: {loreSectionTemplate: chapter.yaml}     # has a LoreTextDisplay
class LorePageCreator final : public BaseObjectDisplay<Shared<Entity>> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;

  Ref<SceneObject> loreSectionTemplate_;
};

/// One chapter.
///
///     LoreTextDisplay:
///       line: Line            # between this chapter and the one before
///       header: Header        # hidden if the chapter has no title
///       loreText: Text
///       locked: Locked        # in place of the text until the chapter opens
///       unlockText: Locked/When
class LoreTextDisplay final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;
  void ShowChapter(const Entity& unit, int32_t index);

 private:
  Ref<SceneObject> line_;
  Ref<DynamicLocalize> header_;
  Ref<DynamicLocalize> loreText_;
  Ref<SceneObject> locked_;
  Ref<DynamicLocalize> unlockText_;
};

}  // namespace game
