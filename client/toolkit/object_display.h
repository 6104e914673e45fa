#pragma once

#include <functional>
#include <memory>
#include <utility>

#include "engine/assets/codecs.h"
#include "engine/assets/wired_event.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace game {

/// Data that displays share with its owner, and only read.
template <class T>
using Shared = std::shared_ptr<const T>;

/// Shared data is the same if it is the very same object. Plain values always count as new.
template <class T>
bool IsSameDatum(const T&, const T&) {
  return false;
}
template <class T>
bool IsSameDatum(const Shared<T>& a, const Shared<T>& b) {
  return a == b;
}

template <class T>
class IDataProvider {
 public:
  virtual const T& Data() const = 0;

 protected:
  ~IDataProvider() = default;
};

/// Shows one datum.
template <class T>
class IObjectDisplay : public IDataProvider<T> {
 public:
  /// Redraws, and then raises `DataChanged`. Does nothing if it has that shared object already.
  virtual void SetData(T data) = 0;
  /// Like `SetData`, but lets an `IObjectDisplayUpdater` on its object animate the change.
  virtual Routine UpdateData(T data) = 0;
  virtual WiredEvent<>& DataChanged() = 0;
  /// The object that stands for it in the scene.
  virtual SceneObject& Root() const = 0;

 protected:
  ~IObjectDisplay() = default;
};

/// A component that animates the change of a display's datum.
class IObjectDisplayUpdater {
 public:
  /// The routine calls `swapCallback` once, at the moment when the new datum is to appear.
  virtual Routine Update(std::function<void()> swapCallback) = 0;

 protected:
  ~IObjectDisplayUpdater() = default;
};

/// The base of every piece of a screen that shows data.
template <class T>
class BaseObjectDisplay : public SceneComponent, public IObjectDisplay<T> {
 public:
  void Describe(Fields& fields) override { fields.Add("dataChanged", dataChanged_); }

  const T& Data() const final { return data_; }
  void SetData(T data) final {
    if (IsSameDatum(data, data_)) return;
    data_ = std::move(data);
    OnDataChanged();
    dataChanged_.Raise();
  }
  Routine UpdateData(T data) override {
    const Ref<IObjectDisplayUpdater> updater = GetComponent<IObjectDisplayUpdater>();
    if (!updater) co_return SetData(std::move(data));
    Routine update = updater->Update([this, data] { SetData(data); });
    co_await update;
  }
  WiredEvent<>& DataChanged() final { return dataChanged_; }
  SceneObject& Root() const override { return Owner(); }

 protected:
  /// Draws `data_`, which may be empty. An exception reaches whoever set the datum.
  virtual void OnDataChanged() = 0;
  void Redraw() { OnDataChanged(); }

  T data_{};

 private:
  WiredEvent<> dataChanged_;
};

}  // namespace game
