// The hero and everybody else in view, and how they walk. The world draws these records in every frame: changing them is
// enough.
#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "engine/geometry.h"
#include "world/hero_attributes.h"
#include "world/path.h"

// An entry of a walk: a cell to go to, or an order to carry out.
struct Step {
  int x = -1, y = -1;  // -1: this entry is no cell of the present map
  std::shared_ptr<const std::function<void()>> order = {};
  int mapId = 0;  // not 0: the walk pauses until the hero has arrived on this map, and goes on to the cell `there`
  MapCell there;
};

// The way ahead, in reverse: the last entry is taken next, the first one is the destination or an order to carry out there.
// An empty list stops the walk.
struct StepList : std::vector<Step> {
  void addNext(const std::vector<MapCell>& way);  // to be walked before the entries that are there already
  void removeFirst(int count = 1);                // ends the walk this many cells before its destination
};

struct Role {
  enum Kind { player = 1, npc = 2, monster = 3, loot = 4 };  // loot lies on the ground
  virtual ~Role() = default;

  int id = 0;  // valid while the role is in view; HeroRecord::dwOnlyID is permanent
  int pType = player;
  int crettypeid = 0;  // row of the NPC or monster table; for loot, the item's row
  std::string fullname;
  std::string szMasterName;  // of a summoned creature: its master
  int job = 0;               // 0 warrior, 1 mage, 2 taoist
  int sex = 0;               // 0 female, 1 male
  int dwLevel = 0;
  int nNowHp = 0, dwMaxHP = 0;
  int ClanID = 0;  // guild, 0 none
  std::string szClanName;
  int dwGroupId = 0;  // team, 0 none
  struct {
    bool hidden = false;  // "隐身"
  } feature_state;
  // The colour of a player's name: grey after attacking a harmless player, red after killing players.
  enum Infamy : std::uint8_t { honest, greyName, redName } infamy = honest;
  int wuyinflag = 0;            // 1: hidden by the fog rune
  std::map<int, int> Yigui;     // wardrobe looks that the role wears, by slot
  std::map<int, int> follower;  // pictures of the special ring (8) and the artefact (9) that fly behind the role

  MapCell logicPos;             // the cell that the role stands on, or enters with its present step
  Vec2 sencePos;                // the exact place in the scene; between two cells while the role walks
  int dir = 4;                  // in steps of 45 degrees: 0 is y - 1, 2 is x + 1
  std::string state = "stand";  // "stand", "run", "die"
  StepList stepList;

  void standAt(MapCell);
  void face(MapCell);
  void walk(float seconds);  // moves the role along its way for this long
  int blowsStruck = 0;       // counts up; the world plays an animation for each
  bool alive() const { return state != "die"; }
  // Does what a player's tap on the role does: selects it, and sends the hero to talk to an NPC, pick up loot, or fight a
  // hostile role.
  void touchevent();

 private:
  bool takeStep();
};

struct HeroRecord : Role, HeroAttributes {
  std::int64_t dwOnlyID = 0;  // permanent id of the character
  std::string strName;        // for display; `fullname` is unique
  int peaklevel = 0;
  int VIPLevel = 0;
  std::int64_t i64NowExp = 0, i64MaxExp = 0;
  std::int64_t dwZhuGold = 0, dwGold = 0;  // ingots, gold
  std::int64_t nFighting = 0;              // fight power
  int nNowMp = 0, dwMaxMP = 0;
  int nBodyNum = 0;                // stamina, for challenges
  int Anger = 0;                   // rage
  int dragonprogress = 0;          // dragon veins opened
  int monthcardleftdays = 0;       // above 0 the month card is active
  bool gotevercard = false;        // owns the lifetime card
  int daycardvalue = 0;            // bits of the cards whose daily payment has been claimed: state/welfare.h
  int rideid = 0;                  // grade of the mount that the hero rides, 0 on foot
  int speState = 0;                // a state such as a stun that keeps the hero from acting, 0 none
  int pkMode = 0;                  // 0 peace, 1 good and evil, 2 team, 3 guild, 4 all
  int pkValue = 0;                 // rises with each player killed; falls with time, or for ingots
  int maxBadge = 0, nowBadge = 0;  // recharge badges: earned in all, and still unspent
  std::int64_t rolecreatetime = -1;

  bool isAbleMove() const;
  // Replaces the present walk by one to this cell, or to the nearest cell that can be reached. Walks to other maps lead through
  // gates.
  void runByAStar(int x, int y, int mapId = 0);
  // Appends an order to the walk. While the order runs, its entry is still the last one of the list; the order may remove it.
  void insertCustomOrder(std::function<void()> order);
  void stopRun() { stepList.clear(); }
  // Shows an arrow at the hero's feet: radians, anticlockwise from the right. No angle removes it.
  void setDirArrowAngle(std::optional<float> angle = {}) { dirArrow = angle; }
  std::optional<float> dirArrow;
  // The hero's look follows `state` by itself; this plays an action once on top of it, such as "fight_qingkan", a light blow.
  void loadRoleAnimate(std::string_view action = {}) { blowsStruck += !action.empty(); }
  // The server has put the hero on this cell. A walk across maps goes on from there, any other one ends.
  void arrive(MapCell);

 private:
  void addWay(int mapId, MapCell);
};

// Refers to a role without keeping it alive. A role that has left reads as an empty one, and changes to it have no effect; so
// callers needn't check.
template <class T>
class RoleRef {
 public:
  RoleRef() = default;
  RoleRef(const std::shared_ptr<T>& role) : role(role) {}
  explicit operator bool() const { return !role.expired(); }
  std::shared_ptr<T> operator->() const;
  T& operator*() const { return *operator->(); }

 private:
  std::weak_ptr<T> role;
};

struct RolesInView {
  RolesInView();
  ~RolesInView();
  int heroId = 0;                                   // 0 until the hero has entered the world
  std::map<int, std::shared_ptr<Role>> playerList;  // by id; includes the hero and summoned creatures

  RoleRef<HeroRecord> getHero() const;
  RoleRef<Role> getPlayerById(int id) const;
  RoleRef<HeroRecord> getPlayerById() const { return getHero(); }
  RoleRef<Role> getNPCInScreenByID(int npcId) const;
  // Steps from the hero to a cell. For a cell on another map it is a large number.
  int GetLenthByTarPos(int x, int y, int mapId) const;
  void removeAllPlayer(bool exceptHero);
  std::vector<RoleRef<Role>> getAllMonsterInScreen() const { return allInScreen(Role::monster); }
  std::vector<RoleRef<Role>> getAllHeroInScreen() const { return allInScreen(Role::player); }

 private:
  std::vector<RoleRef<Role>> allInScreen(Role::Kind) const;
};
inline RolesInView PlayerPool;
inline bool getHeroBeControl() { return PlayerPool.getHero()->speState != 0; }  // a stun or the like keeps the hero from acting

// How a role stands to the hero. Only hostile roles can be attacked.
inline constexpr std::string_view hostile = "敌对的", friendly = "友好的", neutral = "中立的";
std::string_view GetRelation(const Role&);
std::string_view GetRelation(int roleId);

// The role that the player has selected, 0 none.
int GetSeletedTarget();
void SetTouchPlayer_UI_TargetSelet(int roleId);
void CancelNowSelected();

// The server has told a change of the hero's record: level, money, health...
inline Event<> heroChanged;
// The hero talks to an NPC.
inline Event<RoleRef<Role>> npcTouched;
// The player sends the hero against somebody hostile.
inline Event<RoleRef<Role>> foeTouched;
// Called for each step of the hero, to report it to the server.
inline std::function<void(MapCell)> onHeroStep;
