// Making equipment stronger.
#pragma once
#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "engine/ref.h"

struct ItemRecord;

// On the position of an item, or on the first treasure that the hero wears. Nothing when he wears none.
NodeRef UI_RefineMain(const ItemRecord* item = nullptr);

// The same as a page of the god-weapon hub.
NodeRef UI_TreasureUpgrade();
void CloseUI_TreasureUpgrade();

NodeRef UI_RisingStar_Main();  // stars on the positions of his equipment
NodeRef UI_KingForge_Main();   // the king's equipment, and its special affixes

NodeRef UI_Melting_Main();        // the smelting furnace, the way to the others
NodeRef askToFurnace(bool toImprove);  // the HUD's hints: it has cooled down, or can be improved
NodeRef UI_ExtremeRefine_Main();  // extreme attributes
NodeRef UI_DoubleForge_Main();    // two god suits become one
NodeRef UI_Melting_ItemFuse();    // items become others
NodeRef UI_Melting_CanList(bool forPoints = false);  // what the furnace takes, or what anniversary points can buy
void CloseUI_Melting_CanList();

// Makes items out of others; opens on a recipe that uses this one.
NodeRef UI_ComposeNewItem(std::optional<int> itemId = {});
void CloseUI_ComposeNewItem();

// Turns pieces into materials; these are chosen already. `onClose` follows when the player leaves it, not when the
// world closes it.
NodeRef UI_DecomposeMain(std::vector<std::int64_t> pieces = {}, std::function<void()> onClose = {});
void CloseUI_DecomposeMain();

// While he plays, weak pieces of his bag are decomposed by themselves, up to a level; or 0: none are.
constexpr int lowestDecomposed = 30, highestDecomposed = 80;
void setAutoDecompose(int level);
int getAutoDecomposeStatus();  // that level
