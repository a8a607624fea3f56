// Owning and non-owning handles to nodes.
#pragma once
#include <array>
#include <cstddef>
#include <cstdint>
#include <type_traits>
#include <utility>

class Node;

// Keeps a node alive. Parents use it for their children, pages for their root, and other code for a node that it removes to show
// it again later.
template <class T>
class Held {
 public:
  Held() = default;
  explicit Held(T* node) : node(node) {
    if (node) ++node->holders;
  }
  Held(const Held& other) : Held(other.node) {}
  Held(Held&& other) noexcept : node(std::exchange(other.node, nullptr)) {}
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Held(const Held<U>& other) : Held(other.get()) {}
  Held& operator=(Held other) noexcept {
    std::swap(node, other.node);
    return *this;
  }
  ~Held() {
    if (node && --node->holders == 0) delete node;
  }
  T* get() const { return node; }
  T* operator->() const { return node; }
  T& operator*() const { return *node; }
  explicit operator bool() const { return node != nullptr; }
  bool operator==(const Held&) const = default;

 private:
  T* node = nullptr;
};

template <class T, class... Arguments>
Held<T> make(Arguments&&... arguments) {
  return Held<T>(new T(std::forward<Arguments>(arguments)...));
}

// Shared by all handles to a node; outlives the node.
struct Life {
  Node* node;
  std::uint32_t handles;
};

void addToNowhere(const Held<Node>&, const Held<Node>& inPlaceOf);
// Replaces a missing node: it accepts every call, without effect. Children that are added to it stay alive for a while, since the
// caller may hold references to them. It has a parent, like every widget of a layout.
template <class T>
T& absent() {
  static std::array<Held<T>, 64> nobodies;
  static std::size_t next = 0;
  Held<T>& nobody = nobodies[next++ % nobodies.size()];
  const Held<T> before = std::exchange(nobody, make<T>());
  addToNowhere(nobody, before);
  return *nobody;
}

// Refers to a node without keeping it alive. If the node is gone, the handle is empty, and calls through it have no effect; so a
// missing widget or a closed screen never crashes the client.
template <class T = Node>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* node) : life(node ? node->lifeCell() : nullptr) {
    if (life) ++life->handles;
  }
  Ref(T& node) : Ref(&node) {}
  Ref(const Held<T>& node) : Ref(node.get()) {}
  Ref(const Ref& other) : life(other.life) {
    if (life) ++life->handles;
  }
  Ref(Ref&& other) noexcept : life(std::exchange(other.life, nullptr)) {}
  template <class U>
    requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>)
  Ref(const Ref<U>& other) : Ref(other.get()) {}
  Ref& operator=(Ref other) noexcept {
    std::swap(life, other.life);
    return *this;
  }
  ~Ref() {
    if (life && --life->handles == 0 && !life->node) delete life;
  }
  T* get() const { return life ? static_cast<T*>(life->node) : nullptr; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    T* node = get();
    return node ? *node : absent<T>();
  }
  explicit operator bool() const { return get() != nullptr; }
  bool operator==(const Ref& other) const { return get() == other.get(); }

 private:
  Life* life = nullptr;
};
using NodeRef = Ref<Node>;
