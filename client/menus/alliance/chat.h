#pragma once

#include "client/menus/alliance/alliance_screen.h"
#include "client/toolkit/displays/collection_display.h"
#include "client/toolkit/effects/transition_listener.h"

namespace game {

class AlertManager;
class AllianceRoleDisplay;
class DynamicLocalize;
class Image;
class InputField;
class Label;
class ScrollView;
class TimestampDisplay;

/// One entry of an alliance's feed: what a member wrote, in a bubble that stands on the right if it is the player's
/// own, or what has happened, as one line. `ShowPlayer` opens the profile of who wrote or did it.
///
///     AllianceChatEntryDisplay:
///       bubble: Bubble                   # an Image
///       localPlayerColor: "#2458C8"
///       otherPlayerColor: "#4C4488"
///       writer: Writer                   # a Label
///       role: Role                       # an AllianceRoleDisplay
///       message: Message                 # a Label
///       chatTimestamp: Bubble/Time
///       notice: Notice
///       noticeText: Text                 # a DynamicLocalize
///       noticeTimestamp: Notice/Time
class AllianceChatEntryDisplay final : public BaseObjectDisplay<AllianceFeed::Entry> {
 public:
  void Describe(Fields& fields) override;
  /// Lets a new entry grow out of its lower corner.
  void Appear();
  /// For when a name or a role has changed.
  void ShowPlayers();

 private:
  void OnDataChanged() override;
  bool IsChat() const;
  void ShowWriter();
  void ShowNotice();
  void ShowPlayer();

  Ref<Image> bubble_;
  Color localPlayerColor_ = WHITE;
  Color otherPlayerColor_ = WHITE;
  Ref<Label> writer_;
  Ref<AllianceRoleDisplay> role_;
  Ref<Label> message_;
  Ref<TimestampDisplay> chatTimestamp_;
  Ref<SceneObject> notice_;
  Ref<DynamicLocalize> noticeText_;
  Ref<TimestampDisplay> noticeTimestamp_;
};

///     AllianceChatDisplay: {elementTemplate: entry.yaml}
class AllianceChatDisplay final : public BaseObjectCollectionDisplay<AllianceFeed::Entry, AllianceChatEntryDisplay> {
 private:
  void OnCreated() override;
  void OnRebuilt() override { isFilled_ = true; }
  bool CanKeepElement(const AllianceFeed::Entry& shown, const AllianceFeed::Entry& next) const override;

  bool isFilled_ = false;
};

/// The feed of the player's alliance, and the field to write into it. All of it counts as read once the player leaves.
///
///     AllianceChatTabScreen: {chatLog: Items, scrollRect: Feed, inputField: Write, emptyNote: Nothing, alerts: Alerts}
class AllianceChatTabScreen final : public BaseAllianceScreen, public IUITransitionListener {
 public:
  void Describe(Fields& fields) override;
  void SendChatMessage();
  void OnTransitionStateChanged(OpenState state) override;

 private:
  void OnStart() override;
  void OnDisabled() override { MarkAsRead(); }
  static void MarkAsRead();
  void ShowFeed(const AllianceFeed::Entries& entries);
  /// Gives the line back, before what the player has begun to write since.
  void TakeBack(const std::string& line);

  Ref<AllianceChatDisplay> chatLog_;
  Ref<ScrollView> scrollRect_;
  Ref<InputField> inputField_;
  Ref<SceneObject> emptyNote_;
  Ref<AlertManager> alerts_;
  std::string takenBack_;  // the lines that the field begins with because they came back
};

}  // namespace game
