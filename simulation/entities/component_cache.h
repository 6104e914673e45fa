#pragma once

#include <functional>
#include <stdexcept>
#include <utility>
#include <vector>

#include "simulation/entities/entity_set.h"

namespace game {

/// A list of all components of type T in an entity set, kept up to date. The components present at construction come
/// first, in member order, followed by the others in the order in which they were added. The filter is evaluated once
/// for each component, when it is added.
template <class T>
class ComponentCache {
 public:
  using Filter = std::function<bool(T*)>;

  Event<T*> ComponentAdded;
  /// Raised for every T that leaves the set, including those that the filter rejected.
  Event<T*> ComponentRemoved;

  explicit ComponentCache(IReadOnlyEntitySet* entitySet, Filter filter = nullptr)
      : entitySet_(entitySet), filter_(std::move(filter)) {
    entitySet_->EntityAdded.template Add<&ComponentCache::OnEntityAdded>(this);
    entitySet_->EntityRemoved.template Add<&ComponentCache::OnEntityRemoved>(this);
    entitySet_->ComponentAdded.template Add<&ComponentCache::OnComponentAdded>(this);
    entitySet_->ComponentRemoved.template Add<&ComponentCache::OnComponentRemoved>(this);
    for (Entity* entity : *entitySet_) OnEntityAdded(entitySet_, entity);
  }
  ComponentCache(const ComponentCache&) = delete;
  ComponentCache& operator=(const ComponentCache&) = delete;

  size_t Count() const { return cache_.size(); }
  T* operator[](size_t index) const { return cache_[index]; }

  /// Incrementing throws if the list has changed since the iteration began.
  class Iterator {
   public:
    explicit Iterator(const ComponentCache* cache) : cache_(cache), version_(cache->version_) {}
    T* operator*() const { return (*cache_)[index_]; }
    Iterator& operator++() {
      if (cache_->version_ != version_) {
        throw std::logic_error("[ComponentCache] The components changed while somebody went through them");
      }
      ++index_;
      return *this;
    }
    bool operator==(std::default_sentinel_t) const { return index_ >= cache_->Count(); }

   private:
    const ComponentCache* cache_;
    int version_;
    size_t index_ = 0;
  };
  Iterator begin() const { return Iterator(this); }
  std::default_sentinel_t end() const { return {}; }

  /// Clears the list and unsubscribes from the set.
  void Dispose() {
    if (!entitySet_) return;
    entitySet_->EntityAdded.template Remove<&ComponentCache::OnEntityAdded>(this);
    entitySet_->EntityRemoved.template Remove<&ComponentCache::OnEntityRemoved>(this);
    entitySet_->ComponentAdded.template Remove<&ComponentCache::OnComponentAdded>(this);
    entitySet_->ComponentRemoved.template Remove<&ComponentCache::OnComponentRemoved>(this);
    entitySet_ = nullptr;
    cache_.clear();
    ++version_;
  }

 private:
  void OnEntityAdded(IReadOnlyEntitySet*, Entity* entity) {
    for (T* component : entity->GetComponents<T>()) Admit(component);
  }
  void OnEntityRemoved(IReadOnlyEntitySet*, Entity* entity) {
    for (T* component : entity->GetComponents<T>()) Drop(component);
  }
  void OnComponentAdded(Entity*, Component* component) {
    if (T* found = ComponentAs<T>(component)) Admit(found);
  }
  void OnComponentRemoved(Entity*, Component* component) {
    if (T* found = ComponentAs<T>(component)) Drop(found);
  }

  void Admit(T* component) {
    if (filter_ && !filter_(component)) return;
    cache_.push_back(component);
    ++version_;
    ComponentAdded.Raise(component);
  }
  void Drop(T* component) {
    std::erase(cache_, component);
    ++version_;
    ComponentRemoved.Raise(component);
  }

  IReadOnlyEntitySet* entitySet_;
  Filter filter_;
  std::vector<T*> cache_;
  int version_ = 0;
};

/// A view of one or two component caches as a single list.
template <class T>
class CompoundReadOnlyList {
 public:
  CompoundReadOnlyList(const ComponentCache<T>& first) : lists_{&first, nullptr} {}
  CompoundReadOnlyList(const ComponentCache<T>& first, const ComponentCache<T>& second) : lists_{&first, &second} {}

  size_t Count() const { return lists_[0]->Count() + (lists_[1] ? lists_[1]->Count() : 0); }

  /// Calls `visit` for each component, including those added during the loop.
  template <class Visitor>
  void ForEach(Visitor visit) const {
    for (const ComponentCache<T>* list : lists_) {
      for (size_t i = 0; list && i < list->Count(); ++i) visit((*list)[i]);
    }
  }

 private:
  std::array<const ComponentCache<T>*, 2> lists_;
};

}  // namespace game
