// Making items out of others, by the recipes of the table `hecheng`.
#pragma once
#include <functional>
#include <map>
#include <span>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "state/items.h"
#include "state/resources.h"

inline const Table mydb_hecheng_tbl{"hecheng"};

// One thing that goes into a product: so many of the first kind, or of others in its place.
struct Material {
  std::vector<int> kinds;
  int count = 0;
  int held() const;
};

constexpr std::size_t mostMaterials = 4;

struct Recipe {
  explicit Recipe(const TableRow& row) : row(row) {}
  int id() const { return row.key(); }
  int product() const;
  int productCount() const;
  std::vector<Material> materials() const;
  bool uses(int item) const;  // as a material
  bool usesPieces() const;  // the player chooses which ones go into it
  std::optional<Cost> extra() const;
  int timesLeft() const;  // -1: there is no limit
  bool isAllowed() const;  // nothing but its materials may be missing
  bool canBeMade() const;

  TableRow row;
};
std::vector<Recipe> allRecipes();  // for the hero's class

// While his month card lasts, the player makes equipment of the hero's class by chains of recipes: what a step
// makes goes into the next.
struct RecipeChain {
  int category = 0, page = 0, group = 0;
  std::string name;
  std::vector<Recipe> steps;
  std::vector<int> products;
  std::vector<int> left() const;  // products that he would have in the end
};
std::vector<RecipeChain> recipeChains();
Cost chainCost(const Recipe&);  // what this step takes: so many pieces of one kind
std::int64_t chainTimes(const Recipe& step, std::int64_t pieces, const std::function<std::int64_t(const Cost&)>& held);
bool hasMonthCard();
Sent send_msg_stItemSynthesiseQuery(int firstProduct);

void composeItem(int fragmentId);  // the product of its first recipe

// Which pieces the player could put in, those first that he misses least: what he can't sell, then cards that stand
// for a piece, then what his class wears, the weakest first.
Items g_getOrderCanComposeItemList(const Material&, bool equipment = true);

struct ComposeCounts {
  std::map<int, int> data;  // by product
};
inline PerLogin<ComposeCounts> composeInfo;

Sent sendMsg_3_71(std::span<const std::int64_t> pieces, const Recipe&);
inline Event<> itemComposed;  // how often he has made things is told anew
