// The scene is a tree of nodes. A node has a place, draws something, and may take touches.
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

enum class Phase { began, moved, ended, cancelled };  // cancelled: lifted outside of the node, or taken over

struct Touch {
  Phase phase;
  Vec2 start, last, point;  // on the screen: where it began, where it was before, where it is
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

  // What a node is called. Several children may share a tag or a name.
  int tag = -1;
  int word = -1;  // its name in the layout, as Tag makes a number of it
  std::string name;
  bool isRow = false;  // of a list

  // --- The tree. Higher z lies above; at equal z the later added. Children below 0 lie beneath their parent.
  template <class T>
  T& add(Held<T> child, int z = 0) {
    attach(child, z);
    return *child;
  }
  template <class T, class... Arguments>
  T& addNew(Arguments&&... arguments) {
    return add(make<T>(std::forward<Arguments>(arguments)...));
  }
  // Takes the node off its parent and ends the actions below it. It dies unless somebody holds it.
  void remove();
  void removeChildren();
  Node* parent() const { return above; }
  const std::vector<Held<Node>>& children() const { return below; }  // for loops
  NodeRef childAt(std::size_t place) const { return place < below.size() ? NodeRef(below[place]) : NodeRef(); }
  NodeRef child(Tag) const;
  NodeRef childNamed(std::string_view name) const;
  // The first node with this tag or name in the whole tree below, the node itself included. What stands in the rows of a
  // list is found after everything else, for a row's tags are its own.
  NodeRef find(Tag);
  template <class T>
  Ref<T> find(Tag tag) {
    return Ref<T>(dynamic_cast<T*>(find(tag).get()));
  }
  int z() const { return zOrder; }
  void setZ(int z);
  bool isBelow(const Node& ancestor) const;

  // --- Place. The position is where the anchor stands, from the parent's lower left corner.
  Vec2 position() const;
  void setPosition(Vec2);
  void setPosition(float x, float y) { setPosition({x, y}); }
  void moveBy(float x, float y) { setPosition(position() + Vec2{x, y}); }
  Size size() const { return extent; }
  void setSize(Size);
  Vec2 anchor() const { return pivot; }  // fractions of the size, (0, 0) at the lower left
  void setAnchor(Vec2);                  // the position stays, so the node may move on the screen
  void setAnchorInPlace(Vec2);           // the node stays, so that it turns and scales about that point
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
  Size outerSize() const;            // the room it takes in its parent, scale included
  void setCorner(float x, float y);  // places its lower left corner on whole pixels, wherever the anchor is

  // --- Looks
  bool visible() const { return shown; }  // the node's own flag, whatever its ancestors show
  void setVisible(bool);
  bool onScreen() const;                         // visible with all its ancestors, in the scene
  int opacity() const { return shownOpacity; }  // of the node with all below it, 0 to 255
  void setOpacity(int);
  Colour tint() const { return colour; }  // of this node alone, its alpha too
  void setTint(Colour);
  Look look() const { return ownLook; }  // also of all below that has none of its own
  void setLook(Look);
  bool additive() const { return adds; }
  void setAdditive(bool);

  // --- Touch. The topmost touchable node gets it first and keeps it unless it lets it pass.
  void onTouch(OnTouch);                    // every phase; replaces the handler before
  void onTap(std::function<void()> handler);  // the end of a touch on the node
  void tap();                              // as a player's tap does, also while covered
  bool hasHandler() const;
  bool touchable() const { return takesTouch; }
  void setTouchable(bool);
  bool enabled() const { return works; }  // off stops the node and all below it
  void setEnabled(bool);
  void setPassing(bool);    // on: the touch goes on to what lies beneath
  // Has asked for something and waits: it looks pale, takes touches and does nothing.
  bool waiting() const { return waits; }
  void setWaiting(bool);
  void setPressZoom(float);  // how much it grows while pressed; 0 none
  // Whether a point of the screen lies on the node.
  virtual bool covers(Vec2 screen) const;
  // Lists and pages are dragged, also by a finger that came down on a button in them. Each hears of every phase,
  // the innermost first; once dragged() answers true, the touch is its alone and the button's is cancelled.
  virtual bool takesDrags() const { return false; }
  virtual bool dragged(const Touch&) { return false; }
  virtual bool turned(float /*lines*/) { return false; }  // the mouse wheel; true: taken

  // --- Actions: movements and fades that run by themselves (engine/action.h)
  void run(const class Action&);
  void stopAction(int tag);
  void stopActions();  // of the node and all below it; steps that haven't run yet are dropped

  // A copy with tags, names, texts, pictures and touch flags, but no handlers.
  virtual Held<Node> clone() const;

  // --- For the engine and for nodes that draw themselves
  virtual void draw(Painter&) const {}       // the node's own content, in its own coordinates
  virtual void drawTree(Painter&) const;     // children included
  virtual void arrange() {}                  // a container places its children
  virtual bool clipsTouch(Vec2 /*screen*/) const { return false; }  // true: nothing below is there
  void changed();                            // the picture has to be drawn anew
  bool isStale() const { return stale; }
  Life* lifeCell();

 protected:
  void copyTo(Node& copy) const;
  virtual void sizeChanged() {}
  virtual void contentChanged() {}  // a child has come, gone, or takes another room
  void arrangeSoon();               // before the next frame, and before anybody asks where something stands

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
  bool shown = true, takesTouch = false, works = true, passes = false, adds = false;
  bool pressed = false, waits = false, waitsForOrder = false;
  mutable bool stale = true;  // the picture kept of the layer above isn't true any more
};

void arrangeContainers();  // all that wait for it

// Keeps the picture of its subtree from frame to frame until something below changes. It hangs below the stage,
// as large as that.
class Layer : public Node {
 public:
  Layer();
  ~Layer() override;
  void drawTree(Painter&) const override;

 private:
  struct Kept;
  std::unique_ptr<Kept> kept;
};
