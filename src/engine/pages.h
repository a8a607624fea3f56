// Pages as large as the view, one shown at a time. A page is a row of the list: append(), insert(),
// removeAt().
#pragma once
#include "engine/list.h"

class Pages : public List {
 public:
  Pages() { setDirection(Direction::horizontal); }
  int page() const;  // from 0
  void turnTo(int page, float seconds = 0.3f);
  // After the player or turnTo() over a time has turned, also when it is the same page again.
  void onTurn(std::function<void(int page)>);

  bool turned(float lines) override;
  Held<Node> clone() const override;

 protected:
  float lengthOf(const Node&) const override { return viewLength(); }
  void released(float speed) override;
  void stopped() override;
  void sizeChanged() override;

 private:
  std::function<void(int)> handler;
};
