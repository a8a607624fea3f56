// The scene is a tree of nodes. A node has a position and a size, can draw something, and can take touches.
#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/geometry.h"
#include "engine/ref.h"
#include "engine/tag.h"

class Painter;

enum class Phase { began, moved, ended, cancelled };  // cancelled: lifted outside of the node, or taken over by a list

struct Touch {
  Phase phase;
  Vec2 start, last, point;  // on the screen: where the touch began, where it was at the last event, where it is now
  bool inside = true;       // the finger is on the node now
};

enum class Look : std::uint8_t { plain, grey, glow, sweep, gold, text };

class Node {
 public:
  using OnTouch = std::function<void(Node& sender, const Touch&)>;

  Node() = default;
  virtual ~Node();
  Node(const Node&) = delete;
  Node& operator=(const Node&) = delete;

  // The node's number and name. Several nodes may share them.
  int tag = -1;
  int word = -1;  // the node's name in the layout, as the number that Tag makes of it
  std::string name;
  bool isRow = false;  // its widgets have names of their own, as those of a list's rows, parts and tabs do

  // --- The tree. Children with a higher z are drawn above others; at the same z, those that were added later. Children with a
  // negative z are drawn below their parent.
  template <class T>
  T& add(Held<T> child, int z = 0) {
    attach(child, z);
    return *child;
  }
  template <class T, class... Arguments>
  T& addNew(Arguments&&... arguments) {
    return add(make<T>(std::forward<Arguments>(arguments)...));
  }
  // Removes the node from its parent, and ends the actions of its subtree. The node is destroyed unless a Held keeps it.
  void remove();
  void removeChildren();
  Node* parent() const { return above; }
  const std::vector<Held<Node>>& children() const { return below; }  // for loops
  NodeRef childAt(std::size_t place) const { return place < below.size() ? NodeRef(below[place]) : NodeRef(); }
  NodeRef child(Tag) const;
  NodeRef childNamed(std::string_view name) const;
  // The first node with this tag or name in the subtree, this node included. Rows of lists are searched last, since their widgets
  // may have the same tags as others.
  NodeRef find(Tag);
  template <class T>
  Ref<T> find(Tag tag) {
    return Ref<T>(dynamic_cast<T*>(find(tag).get()));
  }
  int z() const { return zOrder; }
  void setZ(int z);
  bool isBelow(const Node& ancestor) const;

  // --- Place. The position is that of the anchor, measured from the parent's lower left corner.
  Vec2 position() const;
  void setPosition(Vec2);
  void setPosition(float x, float y) { setPosition({x, y}); }
  void moveBy(float x, float y) { setPosition(position() + Vec2{x, y}); }
  Size size() const { return extent; }
  void setSize(Size);
  Vec2 anchor() const { return pivot; }  // fractions of the size, (0, 0) at the lower left
  void setAnchor(Vec2);                  // keeps the position, so the node may move on the screen
  void setAnchorInPlace(Vec2);           // keeps the node where it is; it then turns and scales about this point
  Vec2 scale() const { return zoom; }
  void setScale(float x, float y);
  void setScale(float both) { setScale(both, both); }
  float rotation() const { return angle; }  // degrees, clockwise
  void setRotation(float degrees);
  Transform toParent() const;
  Transform toScreen() const;
  Vec2 screenPoint(Vec2 own) const { return toScreen()(own); }
  Vec2 ownPoint(Vec2 screen) const { return toScreen().inverse()(screen); }
  Vec2 centre() const { return {extent.width / 2, extent.height / 2}; }
  Size outerSize() const;            // the room that the node takes in its parent, scale included
  void setCorner(float x, float y);  // puts the node's lower left corner on whole pixels, whatever the anchor

  // --- The edges of the screen, which are further apart in a window that shows more than the design area. A node that keeps to one
  // of them follows it, though its position stays the same. One that keeps to both fills more than its size; its children stay.
  enum class Edge : std::uint8_t { none, low, high, both };  // low: left or bottom
  void keepTo(Edge across, Edge upwards);
  void coverScreen();  // makes the node as large as the screen
  Rect reach() const;  // what the node fills, in its own coordinates

  // --- Looks
  bool visible() const { return shown; }  // the node's own flag; an ancestor may still be hidden
  void setVisible(bool);
  bool onScreen() const;                        // in the scene, and visible together with all ancestors
  int opacity() const { return shownOpacity; }  // 0 to 255; applies to the subtree
  void setOpacity(int);
  Colour tint() const { return colour; }  // applies to this node alone, alpha included
  void setTint(Colour);
  Look look() const { return ownLook; }  // applies to all nodes below that have none of their own
  void setLook(Look);
  bool additive() const { return adds; }
  void setAdditive(bool);

  // --- Touch. A touch goes to the topmost touchable node, and further down only if that lets it pass. An untouchable button that
  // is grey keeps it, and does nothing.
  void onTouch(OnTouch);                      // called in every phase; replaces an earlier handler
  void onTap(std::function<void()> handler);  // called when a touch ends on the node
  void tap();                                 // acts like a player's tap, even while the node is covered
  bool hasHandler() const;
  bool touchable() const { return takesTouch; }
  void setTouchable(bool);
  bool enabled() const { return works; }  // a disabled node and its subtree take no touches
  void setEnabled(bool);
  void setPassing(bool);  // true: touches also go to the nodes below
  // A node that waits for an answer takes touches, but does nothing. If that lasts, it looks pale.
  bool waiting() const { return waits; }
  void setWaiting(bool);
  void setPressZoom(float);  // how much the node grows while it is pressed; 0 not at all
  // Whether a point of the screen lies on the node.
  virtual bool covers(Vec2 screen) const;
  // For nodes that can be dragged, such as lists, even by a finger that has come down on a button in them. dragged() is called in
  // every phase, for the innermost node first. Once it returns true, the touch belongs to this node alone, and the button's touch
  // is cancelled.
  virtual bool takesDrags() const { return false; }
  virtual bool dragged(const Touch&) { return false; }
  virtual bool turned(float /*lines*/) { return false; }  // the mouse wheel has turned; true: this node has used it

  // --- Actions: movements and fades that run by themselves (engine/action.h)
  void run(const class Action&);
  void stopAction(int tag);
  void stopActions();  // of the whole subtree; steps that haven't run yet are dropped

  // A copy with tags, names, texts, pictures and touch flags, but no handlers.
  virtual Held<Node> clone() const;

  // --- For the engine and for nodes that draw themselves
  virtual void draw(Painter&) const {}                              // the node's own content, in its own coordinates
  virtual void drawTree(Painter&) const;                            // children included
  virtual void arrange() {}                                         // for containers: places the children
  virtual bool clipsTouch(Vec2 /*screen*/) const { return false; }  // true: the node's children take no touch at this point
  void changed();                                                   // call this when the node looks different now
  bool isStale() const { return stale; }
  Life* lifeCell();

 protected:
  void copyTo(Node& copy) const;
  virtual void sizeChanged() {}
  virtual void contentChanged() {}  // a child was added, removed or resized
  void arrangeSoon();               // calls arrange() before the next frame, and before any position is asked for

 private:
  template <class>
  friend class Held;
  friend struct Finger;
  friend void arrangeContainers();
  struct Handling {
    OnTouch handler;
    float pressZoom = 0.06f;
  };
  void attach(Held<Node> child, int z);
  Node* search(int tag, bool inRows);
  void roomChanged();
  void insert(Held<Node> child);
  Handling& handling();
  void press(bool down);
  Vec2 followed() const;

  std::uint32_t holders = 0;
  int zOrder = 0;
  Node* above = nullptr;
  Life* life = nullptr;
  std::vector<Held<Node>> below;
  std::unique_ptr<Handling> touches;
  Vec2 place, pivot{0.5f, 0.5f}, zoom{1, 1};
  Size extent;
  float angle = 0;
  Colour colour;
  std::uint8_t shownOpacity = 255;
  Look ownLook = Look::plain;
  Edge across = Edge::none, upwards = Edge::none;
  bool shown = true, takesTouch = false, works = true, passes = false, adds = false;
  bool pressed = false, waits = false, waitsForOrder = false;
  mutable bool stale = true;  // the picture that the Layer above has kept is out of date
};

void arrangeContainers();  // those that have called arrangeSoon()

// Reuses what its subtree has drawn until something in it changes. Layers are children of the stage and as large as it.
class Layer : public Node {
 public:
  Layer();
  ~Layer() override;
  void drawTree(Painter&) const override;

 private:
  struct Kept;
  std::unique_ptr<Kept> kept;
};
