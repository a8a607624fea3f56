// Letters to the player.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"

struct MailRecord {
  struct Attachment {
    int itemId, count;
  };
  std::int64_t id = 0;
  std::string title, text;
  std::int64_t sent = 0;  // seconds since 1970
  std::vector<Attachment> attachments;
  bool read = false, taken = false;
  // Taken attachments stay in the list, so its size alone doesn't tell whether something is left
  // to take.
  bool holdsSomething() const { return !attachments.empty() && !taken; }
};

struct Mail {
  // Cleared and refilled with each record, so keep a letter's id rather than a reference to it.
  std::vector<MailRecord> mailList;                  // the latest first
  std::vector<MailRecord> getAllBoReadMail() const;  // unread
};
inline PerLogin<Mail> MailInfo;
inline Event<> mailChanged;

void readMail(std::int64_t id);
void takeAttachments(std::int64_t id);
void deleteMail(std::int64_t id);
