#include "state/pk.h"

#include "base/messages.h"
#include "proto/dungeons.pb.h"

void send_msg_20_134(int count) {
  dungeons::ClearPkValue clear;
  clear.set_count(count);
  send(clear);
}
