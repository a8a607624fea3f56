// Turning pieces that the player doesn't need into materials, by the table `fenjie`.
#pragma once
#include <map>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "state/items.h"

// Values of the table's "分解类型". Only pieces of one kind are decomposed together.
enum class DecomposeKind {
  none = 0, equipment = 1, goldWeapon = 2, treasure = 3, mountGear = 4, soulGear = 5, card = 6, inscription = 7,
  item = 8  // fragments
};
DecomposeKind decomposeKind(const ItemRecord&);

Items handGetDecomposeEquip(DecomposeKind);  // what the player may choose; of `none` all there is
Items autoGetDecomposeEquip(DecomposeKind);  // of that what is weaker than what is worn in its place, but no king's
                                             // or extreme piece; active cards, and all that is never worn
std::map<int, int> calculateDecomposeEarnings(const Items&);  // counts by item; below 0: so many chances of one
bool isRareToDecompose(const ItemRecord&);                    // the player is asked first

Sent decompose(const Items&);

// Materials for battle patterns come by chance, and only so many of them a day.
struct PatternMaterials {
  int today = 0;
  static int cap();
  bool bEnoughFive() const { return today >= cap(); }
};
inline PerLogin<PatternMaterials> patternMaterials;
inline Event<> patternMaterialsChanged;
constexpr int patternCaps[] = {434, 434, 458, 459, 460, 461, 462, 584};  // global constants, by reincarnations
