#pragma once

#include <functional>
#include <optional>
#include <type_traits>
#include <typeindex>
#include <typeinfo>
#include <utility>
#include <vector>

#include "engine/core/object.h"

namespace game {

/// A service that has something to end when the services are reset.
class IDisposable {
 public:
  /// Other services may be disposed already. Reach them with `Services::Find`, which creates none.
  virtual void Dispose() = 0;

 protected:
  ~IDisposable() = default;
};

/// A service that must be ready before the main menu opens.
class IInitializationService {
 public:
  virtual bool IsInitialized() const = 0;

 protected:
  ~IInitializationService() = default;
};

/// Says how each service is made.
class ServiceFactories {
 public:
  /// Starts with the engine's services.
  ServiceFactories();

  /// The factory asks for the services that it needs, and returns an `Owned<T>`. For a service that is a component,
  /// and so belongs to the scene, it returns a `Ref<T>`. A later factory for the same type replaces the earlier one.
  ///
  ///     factories.Add<LeagueService>([] { return MakeOwned<LeagueService>(Services::Get<PlayerDataService>()); });
  template <class T, class Factory>
  void Add(Factory factory) {
    Add({&typeid(T), std::is_base_of_v<IInitializationService, T>, [factory]() -> Instance {
           if constexpr (std::is_base_of_v<RefBase, decltype(factory())>) {
             return {Ref<T>(factory()), nullptr};
           } else {
             Owned<T> service = factory();
             return {service.get(), std::move(service)};
           }
         }});
  }

 private:
  friend class Services;

  struct Instance {
    Ref<Object> Service;
    Owned<Object> Ownership;
  };
  struct Entry {
    const std::type_info* Type;
    bool NeedsInitialization;
    std::function<Instance()> Create;
  };

  void Add(Entry entry);

  std::vector<Entry> entries_;
};

/// The services of one `App`: one object of each type, made when it is first asked for. The static functions work on
/// the current `App`.
class Services {
 public:
  explicit Services(ServiceFactories factories) : factories_(std::move(factories)) {}

  /// Throws if there is no such service, and passes on what its factory throws. The next call then tries again.
  template <class T>
  static T& Get() {
    return static_cast<T&>(Require(typeid(T)));
  }
  /// Null if the type has no factory, which is logged once, or if the `App` is closing and the service doesn't exist.
  static Object* Get(const std::type_info& type);

  /// The service if it exists. It is never created.
  template <class T>
  static Ref<T> Find() {
    return static_cast<T*>(FindExisting(typeid(T)));
  }

  /// Gets all services that must be ready before the main menu, in the order of their factories.
  static std::vector<Ref<IInitializationService>> GetInitializationServices();

  /// Disposes all services in the order in which they were finished, so each after those that its factory asked for,
  /// and then destroys them in the opposite order. If some throw, the others are disposed all the same, and the first
  /// exception is passed on.
  static void ResetAll();

 private:
  friend class App;

  struct Stored {
    std::type_index Type;
    ServiceFactories::Instance Instance;
  };

  static Object& Require(const std::type_info& type);
  static Object* FindExisting(const std::type_info& type);

  const Stored* FindStored(const std::type_info& type) const;
  ServiceFactories::Instance Create(const std::type_info& type);

  ServiceFactories factories_;
  std::vector<Stored> serviceCollection_;
  std::vector<std::type_index> creating_;
  bool isResetting_ = false;
  bool isClosed_ = false;
};

}  // namespace game
