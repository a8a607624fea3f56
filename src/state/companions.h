// The hero's companions, which make him stronger: mount, fight soul and partner. His fashion grows in the same way.
#pragma once
#include <optional>
#include <vector>

#include "state/growing.h"
#include "state/items.h"

extern const Growing mounts, fightSoul;  // place 0
extern const Growing fashion;            // place 0; a level takes several attempts
extern const Growing partner;            // likewise, with levels from 0 on; further keys: his skills
extern const Growing training;           // places: a TrainingType
enum TrainingType { ofWings = 1, ofMount = 2 };

// The first level of fashion is a trial. This key in its levels holds the end of the trial.
constexpr int trialEnd = 2;  // by the server's clock
bool hasFashion();

void g_sendMsgUpdateMounts();       // raises the mount by a star, or breaks through
void SendMsg_2_109();               // raises the fight soul
void send_msg_2_153(int training);  // raises a TrainingType by a level
void send_msg_20_130();             // makes an attempt at the next level of fashion, or breaks through
void send_msg_3_101();              // likewise for the partner

// --- The gear of mounts and fight souls, at six positions each
constexpr int gearPositions = 6;
Attributes gearAttributes(LocationType);  // of all worn pieces
struct GearSuit {
  int order = 0;
  std::vector<int> pieces;  // by position; empty if no piece of any suit is worn
  int worn = 0;
};
// Whether the mount or the fight soul has grown enough to wear it.
bool isBorne(int baseId);
bool isBorne(int baseId, const LevelsOf&);
GearSuit getCurBestSuitList(LocationType);  // the suit of which most pieces are worn
int suitOrder(int baseId);
int equipLowQuality(LocationType, int position);  // the piece of the lowest quality in the tables

// Gear is bought for essences, which decomposed gear leaves. Mounts and fight souls have six kinds each.
int essenceOf(LocationType, int kind);  // the item that stands for an essence; kinds count from 0

// --- The partner's skills
constexpr int partnerSkillSlots = 9;
inline const Table mydb_huobanskill_tbl{"huobanskill"};
inline const TableIndex huobanskill_tbl_index{mydb_huobanskill_tbl, {"技能ID", "等级"}};

struct PartnerSkill {
  int skillid = -1, skilllv = 0;  // -1: the slot is empty
};
PartnerSkill partnerSkillIn(int slot);
constexpr int skillPlace = 10, skillLevelPlace = 20;  // keys in the partner's levels, for the first slot
int openPartnerSlots();
int partnerSkillLevel(int skillId);      // 0: not learnt
bool canRaisePartnerSkill(int skillId);  // whether it can be raised or learnt

enum SkillStanding { learnable = 1, upgradable = 2, learned = 3, notYet = 999, highest = 1000 };
struct KnownSkill {
  int skillid;
  SkillStanding state;
  int skillType;  // 1 to 3
};
std::vector<KnownSkill> getAllPartnerSkills();

enum PartnerOperation { EOT_UPGRADE = 1, EOT_FORGET = 2 };
void send_msg_3_103(PartnerOperation, int slot, std::optional<int> skillId = {});  // learns, raises or forgets a skill
