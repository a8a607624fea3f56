#include "state/floor_instances.h"

#include "base/messages.h"
#include "proto/dungeons.pb.h"

namespace {

const On<dungeons::FloorProgress> told{[](const dungeons::FloorProgress& told) {
  (*FBClassData)[told.kind()] = {told.nnowfloors(), told.ntotalfloors()};
  floorsChanged();
}};

}  // namespace

void send_msg_20_3(int kind) {
  dungeons::EnterFloor enter;
  enter.set_kind(kind);
  send(enter);
}
void send_msg_20_31() { send(dungeons::NextFloor()); }
