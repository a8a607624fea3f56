/*
 * Recipes are read straight from the table on each call, with the option as row key and "|"
 * separating the materials in one cell. Fusing only sends a request; when the server answers,
 * itemsFused passes on the recipe it names.
 */
#include "state/item_fusion.h"

#include "base/messages.h"
#include "base/tables.h"
#include "base/text.h"
#include "proto/equipment.pb.h"
#include "state/growing.h"

namespace {

const Table mydb_daojuronghe_tbl{"daojuronghe"};
const On<equipment::FusedItems> fused{[](const equipment::FusedItems& told) { itemsFused(told.option()); }};

}  // namespace

std::vector<std::string_view> fusionNames() {
  std::vector<std::string_view> names;
  for (const TableRow recipe : mydb_daojuronghe_tbl) names.push_back(recipe["页签名称"]);
  return names;
}
std::vector<Cost> fusionMaterials(int option) {
  std::vector<Cost> costs;
  for (const Cell entry : Split(mydb_daojuronghe_tbl[option]["消耗道具"], "|")) costs.push_back(costOf(entry));
  return costs;
}
Cost fusionResult(int option) { return costOf(mydb_daojuronghe_tbl[option]["获得道具"]); }
void send_msg_pbRongluItemRonghe(int option, int count) {
  equipment::pbRongluItemRonghe fuse;
  fuse.set_option(option);
  fuse.set_count(count);
  send(fuse);
}
