#pragma once

#include <vector>

#include "client/connection/server_request.h"
#include "client/developer/menu/debug_subscreen.h"
#include "client/flow/screen_parts.h"

namespace game {

/// Buttons that can be locked together while the server has to answer.
class LockableButtons {
 public:
  void Add(const Ref<Button>& button);
  void Clear() { buttons_.clear(); }
  bool AreAvailable() const { return isAvailable_; }
  void SetAvailable(bool isAvailable);

 private:
  std::vector<Ref<Button>> buttons_;
  bool isAvailable_ = true;
};

/// Changes the player's rating in ranked matches. One change waits for the one before.
class DebugScreenCheatGivePvPRating final : public DebugSubscreen {
 public:
  std::string ElementName() const override { return "Give PvP PlayerRating"; }
  void Activate(SceneObject& parent) override;
  void DeActivate() override;

 private:
  void CreateSteps(const char* header, const std::vector<int32_t>& steps);
  void AddPlayerRating(int32_t delta);
  void OnRatingUpdated() { buttons_.SetAvailable(true); }

  LockableButtons buttons_;
};

/// Chooses the next daily reward. The client starts over once the server has the choice, because only a login applies
/// it.
class DebugScreenCheatLoginReward final : public DebugSubscreen {
 public:
  DebugScreenCheatLoginReward();
  std::string ElementName() const override { return "Login Rewards"; }
  void Activate(SceneObject& parent) override;
  void DeActivate() override;

 private:
  void CreateStep(int32_t step, SceneObject& row);
  void SetCounter(int32_t value);
  void OnCounterTyped(const std::string& text);
  void Send();

  LockableButtons buttons_;
  Ref<InputField> counterInput_;
  int32_t parsedCounter_ = 1;
  ServerRequest request_;
};

/// Ends or renews the store's offer of units.
class DebugScreenCheatStore final : public DebugSubscreen {
 public:
  std::string ElementName() const override { return "Store"; }
  void Activate(SceneObject& parent) override;
};

/// Switches the tutorials off, or skips them.
class DebugScreenCheatTutorials final : public DebugSubscreen, public IEventSender {
 public:
  std::string ElementName() const override { return "Tutorials"; }
  void Activate(SceneObject& parent) override;
};

}  // namespace game
