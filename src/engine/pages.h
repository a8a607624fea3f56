// Pages as large as the view, one shown at a time. They are the rows of a list: append(), insert(),
// removeAt().
#pragma once
#include "engine/list.h"

class Pages : public List {
 public:
  Pages();
  int page() const { return rowAt(way() + viewLength() / 2); }  // from 0
  void turnTo(int page, float seconds = 0.3f);                  // 0: at once
  // After each turn that took its time, by the player or not, also when the same page is shown again.
  void onTurn(std::function<void(int page)>);

  bool dragged(const Touch&) override;  // a tap may slip further than in a list, whose rows follow a finger at once
  bool turned(float lines) override;
  Held<Node> clone() const override;
  void drawTree(Painter&) const override;

 protected:
  float lengthOf(const Node&) const override { return viewLength(); }
  void released(float speed) override;
  void stopped() override;

 private:
  std::function<void(int)> handler;
  bool isSwipe = false;
};
