/*
 * Takes over what the server reports about the pet; switchPet() only sends the opposite stance,
 * where 0 means attack.
 */
#include "state/pet.h"

#include "base/messages.h"
#include "proto/pet.pb.h"

namespace {

const OnRecord<about_pet_pb::Pet> told{[](const about_pet_pb::Pet& told) {
  *petState = {told.able() == 1, told.stat() == 0};
  petChanged();
}};

}  // namespace

void switchPet() {
  about_pet_pb::stChangeStat wanted;
  wanted.set_stat(petState->attacks ? 1 : 0);
  send(wanted);
}
