// Pages that strengthen, fuse, make and decompose equipment.
#pragma once
#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "engine/ref.h"

struct ItemRecord;

// The refining page, on the position of an item, or of the first treasure that the hero wears. Returns nothing if he wears
// nothing there.
NodeRef UI_RefineMain(const ItemRecord* item = nullptr);

// The refining page inside the god-weapon hub.
NodeRef UI_TreasureUpgrade();
void CloseUI_TreasureUpgrade();

NodeRef UI_RisingStar_Main();  // raises the stars of the positions of equipment
NodeRef UI_KingForge_Main();   // strengthens the positions of the king's equipment, and rolls their affixes

NodeRef UI_Melting_Main();             // the smelting furnace, whose buttons lead to other pages of this header
NodeRef askToFurnace(bool toImprove);  // asks whether to walk to the furnace, which has cooled down or can be improved
NodeRef UI_ExtremeRefine_Main();       // gives a piece of equipment an extreme attribute
NodeRef UI_DoubleForge_Main();         // forges two god suits into one
NodeRef UI_Melting_ItemFuse();         // fuses items into others
NodeRef UI_Melting_CanList(bool forPoints = false);  // lists what the furnace takes, or what anniversary points can buy
void CloseUI_Melting_CanList();

// Makes items out of others. With an item, the page opens on a recipe that uses it.
NodeRef UI_ComposeNewItem(std::optional<int> itemId = {});
void CloseUI_ComposeNewItem();

// Decomposes equipment into materials. `pieces` are selected at the start. `onClose` is called when the player closes the page,
// but not when it closes because the hero goes somewhere.
NodeRef UI_DecomposeMain(std::vector<std::int64_t> pieces = {}, std::function<void()> onClose = {});
void CloseUI_DecomposeMain();

// Weak equipment in the bag is decomposed automatically, up to this level; 0: never.
constexpr int lowestDecomposed = 30, highestDecomposed = 80;
void setAutoDecompose(int level);
int getAutoDecomposeStatus();  // returns that level
