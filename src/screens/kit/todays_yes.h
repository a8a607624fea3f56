// For questions with a check box "don't ask again today". The answer is saved for the character until the operator's day ends.
// Most questions only offer not to ask again until the player leaves the game: see screens/dialogs.h.
//   TodaysYes buyAtOnce{"treasure box"};
//   askUnless(buyAtOnce, "是否花费100元宝购买？", [] { send_msg_28_18(mainId, subId); });
#pragma once
#include <functional>
#include <string>

class TodaysYes {
 public:
  explicit TodaysYes(const char* question) : question(question) {}
  operator bool() const;
  void operator=(bool yes);

 private:
  const char* const question;
};

void askUnless(TodaysYes& sure, const std::string& text, std::function<void()> act);
