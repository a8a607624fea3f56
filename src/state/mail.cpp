/*
 * Mirrors the server's letters in MailInfo and sends the player's requests about them. Each record
 * rebuilds the whole list and then fires mailChanged. The requests leave the list as it is, so a
 * letter counts as read, taken or deleted only once a record says so.
 */
#include "state/mail.h"

#include <algorithm>

#include "base/messages.h"
#include "proto/mail.pb.h"

namespace {

const OnRecord<mail::Letters> told{[](const mail::Letters& letters) {
  std::vector<MailRecord>& list = MailInfo->mailList;
  list.clear();
  for (const mail::Letter& letter : letters.letters()) {
    if (letter.deleted()) continue;
    MailRecord record{letter.id(), letter.title(), letter.text(), letter.sent(), {}, letter.read(), letter.taken()};
    for (const auto& attachment : letter.attachments()) record.attachments.push_back({attachment.itemid(), attachment.count()});
    list.push_back(std::move(record));
  }
  // Letters sent in the same second are ordered by id, the higher first, so their order stays the
  // same after each rebuild.
  std::ranges::sort(list, std::greater(), [](const MailRecord& mail) { return std::pair(mail.sent, mail.id); });
  mailChanged();
}};

template <class Request>
void ask(std::int64_t id) {
  Request request;
  request.set_id(id);
  send(request);
}

}  // namespace

std::vector<MailRecord> Mail::getAllBoReadMail() const {
  std::vector<MailRecord> unread;
  std::copy_if(mailList.begin(), mailList.end(), std::back_inserter(unread), [](const MailRecord& mail) { return !mail.read; });
  return unread;
}

void readMail(std::int64_t id) { ask<mail::Read>(id); }
void takeAttachments(std::int64_t id) { ask<mail::Take>(id); }
void deleteMail(std::int64_t id) { ask<mail::Delete>(id); }
