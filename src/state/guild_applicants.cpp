/*
 * Mirrors the server's list of applicants: each message replaces it whole, and leaving the guild
 * empties it. An answer to an applicant is only sent; he stays in the list until the server tells
 * a new one.
 */
#include "state/guild_applicants.h"

#include <algorithm>

#include "base/messages.h"
#include "base/text.h"
#include "proto/guild.pb.h"
#include "state/guild.h"

namespace {

const On<guild::Applicants> told{[](const guild::Applicants& told) {
  guildApplicants->clear();
  for (const auto& applicant : told.applicants())
    guildApplicants->push_back({applicant.onlyid(), asc2utf(applicant.szname()), std::clamp(applicant.job(), 0, 2),
                                applicant.dwlevel(), applicant.nfighting()});
  guildApplicantsChanged();
}};
const Listening left = guildLeft.listen([] {
  guildApplicants->clear();
  guildApplicantsChanged();
});

}  // namespace

void answerGuildApplicant(std::int64_t onlyid, bool agree) {
  guild::AnswerApplicant answer;
  answer.set_onlyid(onlyid);
  answer.set_agree(agree);
  send(answer);
}
