#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>

#include "engine/core/routine_scheduler.h"
#include "engine/core/signal.h"

namespace game {

/// Something that is loaded, now or later. Requests live in `shared_ptr`s, and one that is loading keeps itself alive.
/// One that fails throws or logs its error, and never finishes.
class BaseLoadRequest : public std::enable_shared_from_this<BaseLoadRequest> {
 public:
  enum class StateEnum { Unloaded, Downloading, Loading, InMemory };

  explicit BaseLoadRequest(std::string assetName) : assetName_(std::move(assetName)) {}
  virtual ~BaseLoadRequest() = default;

  const std::string& AssetName() const { return assetName_; }
  StateEnum State() const { return state_; }
  bool IsBusy() const { return state_ == StateEnum::Downloading || state_ == StateEnum::Loading; }
  bool IsFinished() const { return state_ == StateEnum::InMemory; }

  /// Does nothing unless it is unloaded.
  void Load();
  /// Drops the result, or stops the work. Those who wait for it go on waiting for the next `Load`.
  virtual void Unload();

 protected:
  virtual void DoLoad() = 0;

  void SetState(StateEnum state) { state_ = state; }
  /// For work that takes frames.
  void Run(Routine work);
  [[noreturn]] void ThrowMissingResult() const;

 private:
  std::string assetName_;
  StateEnum state_ = StateEnum::Unloaded;
  RoutineHandle work_;
};

/// `T` is a pointer of some kind, such as a `Ref` or a `shared_ptr`.
template <class T>
class LoadRequest : public BaseLoadRequest {
 public:
  using BaseLoadRequest::BaseLoadRequest;

  /// Empty until it is finished.
  const T& GetAsset() const { return asset_; }
  /// Calls back once with the result: now if it is there, and otherwise when it comes, if the owner still lives.
  void Finished(Object* owner, std::function<void(const T&)> callback) {
    IsFinished() ? callback(asset_) : loaded_->Subscribe(owner, std::move(callback));
  }

  void Unload() override {
    asset_ = {};
    BaseLoadRequest::Unload();
  }

 protected:
  void SetResult(T asset, bool allowNull = false) {
    if (!asset && !allowNull) ThrowMissingResult();
    asset_ = asset;
    SetState(StateEnum::InMemory);
    std::exchange(loaded_, std::make_unique<Signal<const T&>>())->Raise(asset);
  }

 private:
  T asset_{};
  std::unique_ptr<Signal<const T&>> loaded_ = std::make_unique<Signal<const T&>>();
};

/// A request for something that is at hand already. It is finished from the start, and stays so.
template <class T>
class DummyRequest final : public LoadRequest<T> {
 public:
  explicit DummyRequest(T asset) : LoadRequest<T>("") { this->SetResult(std::move(asset), true); }

  void Unload() override {}

 private:
  void DoLoad() override {}
};

}  // namespace game
