/*
 * Looks up the hero's dragon veins by class and number, and asks the server to open the next.
 */
#include "state/dragon_veins.h"

#include "base/messages.h"
#include "proto/fight.pb.h"
#include "world/roles.h"

TableRow veinRow(int number) {
  static const TableIndex veins(mydb_dragun_tbl, {"job", "index"});
  return veins(PlayerPool.getHero()->job, number);
}
TableRow latestVein() {
  const int opened = PlayerPool.getHero()->dragonprogress;
  if (const TableRow row = veinRow(opened)) return row;
  // A count beyond the table, such as 7 with 5 rows, ends at row 5.
  int last = 0;
  while (last < opened && veinRow(last + 1)) ++last;
  return veinRow(last);
}
void openNextVein() { send(fight::OpenVein()); }
