#include "state/brewing.h"

#include "base/messages.h"
#include "base/roles.h"
#include "proto/dungeons.pb.h"

namespace {

const On<dungeons::Drunkenness> drunk{[](const dungeons::Drunkenness& told) {
  SevenSoulInfo->curwinemax = told.curwinemax();
  SevenSoulInfo->curdrunkval = told.curdrunkval();
  heroChanged();
}};

}  // namespace
