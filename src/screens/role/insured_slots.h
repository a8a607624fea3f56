// The role panel's view for insuring the worn equipment: a frame with the price over every piece, and beside them the fund, the
// rules and the log of lost items.
#pragma once
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "base/page.h"

class InsuranceView : public Widgets {
 public:
  // Covers the page of attributes until it is destroyed.
  InsuranceView(const Widgets& panel, const std::vector<std::pair<int, NodeRef>>& worn);  // slots by position
  ~InsuranceView() override;
  void update();

 private:
  struct Frame;
  std::vector<std::unique_ptr<Frame>> frames;
  std::string shownLosses;
};
