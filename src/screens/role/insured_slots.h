// The role panel while the player insures what he wears: a frame with its price lies over every piece, and
// the fund, the rules and the losses stand beside.
#pragma once
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "base/page.h"

class InsuranceView : public Widgets {
 public:
  // Lies over the attributes, for as long as it lives.
  InsuranceView(const Widgets& panel, const std::vector<std::pair<int, NodeRef>>& worn);  // slots by position
  ~InsuranceView() override;
  void update();

 private:
  struct Frame;
  std::vector<std::unique_ptr<Frame>> frames;
  std::string shownLosses;
};
