/*
 * Saves today's number under the question, so a yes lapses once today() returns another.
 */
#include "screens/kit/todays_yes.h"

#include "base/calendar.h"
#include "base/local_data.h"

TodaysYes::operator bool() const { return Load_Local_Data(1, question) == std::to_string(today()); }
void TodaysYes::operator=(bool yes) { Save_Local_Data(1, question, yes ? std::to_string(today()) : ""); }
