// Pages as large as the view, of which one is shown at a time. They are the rows of a list, and added by append() and insert().
#pragma once
#include "engine/list.h"

class Pages : public List {
 public:
  Pages();
  int page() const { return rowAt(way() + viewLength() / 2); }  // from 0
  void turnTo(int page, float seconds = 0.3f);                  // 0: at once
  // Called after each animated turn, whether the player or the client has turned, even if it has ended on the same page.
  void onTurn(std::function<void(int page)>);

  bool dragged(const Touch&) override;  // a page follows the finger later than a list does, so that a tap may slip further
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
