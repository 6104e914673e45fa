/*
 * Shows a unit's story on the button that leads to it and on the screen behind it. Texts are found
 * by term: the unit's lore path plus an ending such as "title" or "summary". UnitLoreScreen passes
 * the unit on to the displays below it, where LorePageCreator makes one LoreTextDisplay per
 * chapter. The button and the screen share the player's count of read chapters: the screen sets it
 * and the button compares against it.
 */
#include "client/menus/unit/lore_displays.h"

#include <fmt/format.h>

#include "client/player/units/unit_lookups.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/text/number_text.h"
#include "client/units/unit_data_key.h"
#include "engine/app/app.h"
#include "engine/localization/translations.h"
#include "engine/scene/hierarchy.h"
#include "engine/scene/instantiate.h"
#include "engine/text/label.h"
#include "simulation/entities/entity.h"

namespace game {

namespace {

// Whether a summary exists is decided by the translations, not by the unit.
void ShowSummary(const Entity& unit, DynamicLocalize& text) {
  const std::string term = GetLorePath(&unit).value_or("") + "summary";
  const bool hasSummary = App::Current().GetTranslations().HasTerm(term);
  text.Owner().SetActive(hasSummary);
  if (hasSummary) text.SetTerm(term);
}

}  // namespace

void LoreDisplay::Describe(Fields& fields) {
  UpgradeableUnitDisplay::Describe(fields);
  fields.Add("loreUnread", loreUnread_);
  fields.Add("chapters", chapters_);
  fields.Add("loreSummaryText", loreSummaryText_);
}

void LoreDisplay::OnDataChanged() {
  const int32_t chapters = GetLoreChaptersCount(data_.get()), unlocked = GetLoreChaptersUnlocked(data_.get());
  Owner().SetActive(chapters > 0);
  chapters_->Owner().SetActive(chapters > 1);
  ShowNumbers(*chapters_, "{}/{}", {unlocked, chapters});
  ShowSummary(*data_, *loreSummaryText_);
  const LocalPlayerData& player = Services::Get<PlayerDataService>().Data();
  // Null for a unit that the player doesn't own, which then gets no mark for news.
  const Shared<dtos::inventory::Unit> owned = player.GetUnit(data_->UID());
  // The first chapter is no news.
  loreUnread_->SetActive(owned && unlocked > 1 && player.GetUnitReadLoreChapters(owned.get()) < unlocked);
}

void UnitLoreScreen::RegisterDataChannel(std::shared_ptr<DataChannel> dataChannel) {
  const Shared<Entity> unit = dataChannel->Get(UNIT_DATA);
  if (!unit) return;
  SetData(unit);
  PlayerDataService& player = Services::Get<PlayerDataService>();
  // Stores the number of open chapters as read. With 3 open and 3 read the button's mark stays
  // off, until a fourth opens.
  player.SetUnitReadLoreChapters(player.Data().GetUnit(unit->UID()).get(), GetLoreChaptersUnlocked(unit.get()));
}

void LoreTitleDisplay::OnDataChanged() {
  GetComponent<DynamicLocalize>()->SetTerm(GetLorePath(data_.get()).value_or("") + "title");
}

void LoreSummaryDisplay::OnDataChanged() { ShowSummary(*data_, *GetComponent<DynamicLocalize>()); }

void LorePageCreator::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("loreSectionTemplate", loreSectionTemplate_);
}

void LorePageCreator::OnDataChanged() {
  // Sections of the unit shown before have to go first, or the new chapters would be added below
  // them.
  DestroyChildrenImmediate(Owner());
  for (int32_t i = 0; i < GetLoreChaptersCount(data_.get()); ++i) {
    Instantiate(*loreSectionTemplate_, &Owner())->GetComponent<LoreTextDisplay>()->ShowChapter(*data_, i);
  }
}

void LoreTextDisplay::Describe(Fields& fields) {
  fields.Add("line", line_);
  fields.Add("header", header_);
  fields.Add("loreText", loreText_);
  fields.Add("locked", locked_);
  fields.Add("unlockText", unlockText_);
}

// Chapters count from zero. Index 2 looks for terms ending in "2_header" and "2_text", and is open
// once at least 3 chapters are unlocked.
void LoreTextDisplay::ShowChapter(const Entity& unit, int32_t index) {
  const std::string path = fmt::format("{}{}_", GetLorePath(&unit).value_or(""), index);
  const bool isUnlocked = index < GetLoreChaptersUnlocked(&unit);
  const bool hasHeader = App::Current().GetTranslations().HasTerm(path + "header");
  line_->SetActive(index > 0);
  header_->Owner().SetActive(hasHeader);
  // A title shows even while its chapter is locked; only the text waits.
  if (hasHeader) header_->SetTerm(path + "header");
  loreText_->Owner().SetActive(isUnlocked);
  if (isUnlocked) loreText_->SetTerm(path + "text");
  locked_->SetActive(!isUnlocked);
  unlockText_->SetVariable("NUM", GetLoreChapterLevel(&unit, index));
}

}  // namespace game
