// For questions that offer to be silent for the rest of the day. The yes is kept with the character, until the
// operator's day ends. Most questions are silent only until he leaves the game: screens/dialogs.h.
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
