#include "state/dragon_veins.h"

#include "base/messages.h"
#include "base/roles.h"
#include "proto/fight.pb.h"

TableRow veinRow(int number) {
  static const TableIndex veins(mydb_dragun_tbl, {"job", "index"});
  return veins(PlayerPool.getHero()->job, number);
}
void openNextVein() { send(fight::OpenVein()); }
