// Who goes with the hero and makes him stronger: his mount, his fight soul and his partner. His fashion grows
// as they do.
#pragma once
#include <optional>
#include <vector>

#include "state/growing.h"
#include "state/items.h"

extern const Growing mounts, fightSoul;  // place 0
extern const Growing fashion;            // 0, reached by attempts
extern const Growing partner;            // likewise, from 0 on; behind it his skills
extern const Growing training;           // 1 the wings', 2 the mount's
enum TrainingType { ofWings = 1, ofMount = 2 };

// The first level of fashion is a trial.
constexpr int trialEnd = 2;  // by the server's clock
bool hasFashion();

void g_sendMsgUpdateMounts();      // a star, or a breakthrough
void SendMsg_2_109();              // the fight soul
void send_msg_2_153(int training);  // trains one step
void send_msg_20_130();            // fashion: an attempt, or a breakthrough
void send_msg_3_101();             // the partner: likewise

// --- What mounts and fight souls wear, at six positions each
constexpr int gearPositions = 6;
Attributes gearAttributes(LocationType);  // of all that is worn
struct GearSuit {
  int order = 0;
  std::vector<int> pieces;  // by position; none when nothing of any suit is worn
  int worn = 0;
};
bool isBorne(int baseId);  // a mount or a fight soul bears finer gear as it grows
GearSuit getCurBestSuitList(LocationType);  // the one of which he wears most
int suitOrder(int baseId);
int equipLowQuality(LocationType, int position);  // the plainest piece that there is

// Gear is exchanged for essences, which its decomposition leaves: six kinds for each.
int essenceOf(LocationType, int kind);  // from 0; the item that stands for it

// --- The partner's skills
constexpr int partnerSkillSlots = 9;
inline const Table mydb_huobanskill_tbl{"huobanskill"};
inline const TableIndex huobanskill_tbl_index{mydb_huobanskill_tbl, {"技能ID", "等级"}};

struct PartnerSkill {
  int skillid = -1, skilllv = 0;  // -1: the slot is empty
};
PartnerSkill partnerSkillIn(int slot);
constexpr int skillPlace = 10, skillLevelPlace = 20;  // of the first slot
int openPartnerSlots();
int partnerSkillLevel(int skillId);  // 0: he hasn't learned it
bool canRaisePartnerSkill(int skillId);  // or learn it

enum SkillStanding { learnable = 1, upgradable = 2, learned = 3, notYet = 999, highest = 1000 };
struct KnownSkill {
  int skillid;
  SkillStanding state;
  int skillType;  // 1 to 3
};
std::vector<KnownSkill> getAllPartnerSkills();

enum PartnerOperation { EOT_UPGRADE = 1, EOT_FORGET = 2 };
void send_msg_3_103(PartnerOperation, int slot, std::optional<int> skillId = {});  // of a skill
