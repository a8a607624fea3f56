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

// A material of a recipe: `count` pieces, each of any of these kinds.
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
  bool usesPieces() const;    // whether the player chooses the pieces
  std::optional<Cost> extra() const;
  int timesLeft(const std::map<int, int>& made) const;  // `made`: how often, by product; -1: there is no limit
  int timesLeft() const;
  bool isAllowed() const;  // whether all conditions are met, apart from the materials
  bool canBeMade() const;

  TableRow row;
};
std::vector<Recipe> allRecipes(int job);
std::vector<Recipe> allRecipes();  // for the hero's class

// With the month card, the player can run a chain of recipes at once: what a step makes is the material of the next.
struct RecipeChain {
  int category = 0, page = 0, group = 0;
  std::string name;
  std::vector<Recipe> steps;
  std::vector<int> products;
  std::vector<int> left() const;  // the products that would be left in the end
};
std::vector<RecipeChain> recipeChains(int job);
std::vector<RecipeChain> recipeChains();
Cost chainCost(const Recipe&);  // the material of a step: a number of pieces of one kind
std::int64_t chainTimes(const Recipe& step, std::int64_t pieces, const std::function<std::int64_t(const Cost&)>& held);
bool hasMonthCard();
Sent send_msg_stItemSynthesiseQuery(int firstProduct);

void composeItem(int fragmentId);  // uses the first recipe with this fragment

// The pieces in the bag that can be used as this material, the least valuable ones first: those that can't be sold, then cards
// that stand for a piece, then equipment of the hero's class, from the weakest on.
Items g_getOrderCanComposeItemList(const Material&, bool equipment = true);

struct ComposeCounts {
  std::map<int, int> data;  // how often the player has made each product that has a limit
};
inline PerLogin<ComposeCounts> composeInfo;

Sent sendMsg_3_71(std::span<const std::int64_t> pieces, const Recipe&);
inline Event<> itemComposed;  // the server has told composeInfo
