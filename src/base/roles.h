// The hero and all others in view, and how they walk. The world shows what these records say: nothing has to
// be redrawn by hand.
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
#include "base/hero_attributes.h"
#include "base/path.h"
#include "engine/geometry.h"

// An entry of a walk: a cell, or what happens when its turn comes.
struct Step {
  int x = -1, y = -1;  // -1: no cell of this map
  std::shared_ptr<const std::function<void()>> order = {};
  int mapId = 0;  // the walk goes on when the hero has come to this map...
  MapCell there;  // ...to this cell of it
};

// The way that lies ahead. The last entry is taken next; the first is the destination, or an order behind it.
// Emptying it stops the walk.
struct StepList : std::vector<Step> {
  void addNext(const std::vector<MapCell>& way);  // walked before all that is in the list
  void removeFirst(int count = 1);                // the walk ends so many cells short
};

struct Role {
  enum Kind { player = 1, npc = 2, monster = 3, loot = 4 };  // loot lies on the ground
  virtual ~Role() = default;

  int id = 0;  // in view
  int pType = player;
  int crettypeid = 0;  // row of the NPC or monster table; of loot the item
  std::string fullname;
  std::string szMasterName;  // whose summon it is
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
  // Of his name: grey once he has attacked somebody harmless, red once he has killed others.
  enum Infamy : std::uint8_t { honest, greyName, redName } infamy = honest;
  int wuyinflag = 0;         // 1: hidden by the fog rune
  std::map<int, int> Yigui;  // looks by slot of the appearance
  std::map<int, int> follower;  // pictures of the special ring (8) and the artefact (9) that fly behind him

  MapCell logicPos;             // the cell that it stands on or is about to reach
  Vec2 sencePos;                // in the scene, between cells while it walks
  int dir = 4;                  // in steps of 45 degrees: 0 is y - 1, 2 is x + 1
  std::string state = "stand";  // "stand", "run", "die"
  StepList stepList;

  void standAt(MapCell);
  void face(MapCell);
  void walk(float seconds);  // as far as it gets in that time
  int blowsStruck = 0;       // the world shows each
  bool alive() const { return state != "die"; }
  // As the player's tap does: selects the role. The hero goes to talk to an NPC, to fetch loot, and to fight
  // who is hostile.
  void touchevent();

 private:
  bool takeStep();
};

struct HeroRecord : Role, HeroAttributes {
  std::int64_t dwOnlyID = 0;  // names the character for ever
  std::string strName;        // as shown
  int peaklevel = 0;
  int VIPLevel = 0;
  std::int64_t i64NowExp = 0, i64MaxExp = 0;
  std::int64_t dwZhuGold = 0, dwGold = 0;  // ingots, gold
  std::int64_t nFighting = 0;              // fight power
  int nNowMp = 0, dwMaxMP = 0;
  int nBodyNum = 0;        // stamina, for challenges
  int Anger = 0;           // rage
  int dragonprogress = 0;  // of his dragon veins
  int monthcardleftdays = 0;  // above 0 the month card is active
  bool gotevercard = false;   // he owns the lifetime card
  int daycardvalue = 0;       // cards that have paid today, by bits: state/welfare.h
  int rideid = 0;          // grade of the mount that he rides, 0 on foot
  int speState = 0;        // what keeps him from acting, 0 nothing
  int pkMode = 0;          // 0 peace, 1 good and evil, 2 team, 3 guild, 4 all
  int pkValue = 0;         // for killing others; it wears off, or is bought off
  int maxBadge = 0, nowBadge = 0;  // for recharging: gathered, and still to be used
  std::int64_t rolecreatetime = -1;

  bool isAbleMove() const;
  // Walks to the cell, or as near as one gets, in place of an earlier walk. Other maps are reached through
  // gates.
  void runByAStar(int x, int y, int mapId = 0);
  // Carries the order out behind all that the walk holds already. While it runs it is still the last entry of
  // the list; it may clear that entry itself.
  void insertCustomOrder(std::function<void()> order);
  void stopRun() { stepList.clear(); }
  // An arrow at his feet that points somewhere: radians from the right, anticlockwise.
  void setDirArrowAngle(std::optional<float> angle = {}) { dirArrow = angle; }
  std::optional<float> dirArrow;
  // Looks follow his state by themselves. An action is played once: "fight_qingkan", a light blow.
  void loadRoleAnimate(std::string_view action = {}) { blowsStruck += !action.empty(); }
  // The hero has been taken elsewhere. Only a walk that leads across maps goes on.
  void arrive(MapCell);

 private:
  void addWay(int mapId, MapCell);
};

// Knows a role without keeping it. One that is gone reads as empty: its fields are those of nobody, and what
// is done to it has no effect.
template <class T>
class RoleRef {
 public:
  RoleRef() = default;
  RoleRef(const std::shared_ptr<T>& role) : role(role) {}
  explicit operator bool() const { return !role.expired(); }
  std::shared_ptr<T> operator->() const {
    if (std::shared_ptr<T> found = role.lock()) return found;
    // The same one each time, so that a caller may keep hold of what he has read; also while the client ends,
    // when screens that were open go last.
    static const auto& nobody = *new std::shared_ptr<T>(std::make_shared<T>());
    *nobody = T();
    return nobody;
  }
  T& operator*() const { return *operator->(); }

 private:
  std::weak_ptr<T> role;
};

struct RolesInView {
  int heroId = 0;                                   // 0 before the world
  std::map<int, std::shared_ptr<Role>> playerList;  // by id; the hero and all summons too

  RoleRef<HeroRecord> getHero() const;
  RoleRef<Role> getPlayerById(int id) const;
  RoleRef<HeroRecord> getPlayerById() const { return getHero(); }
  RoleRef<Role> getNPCInScreenByID(int npcId) const;
  // Steps from the hero to a cell, 0 when he stands on it. Another map is far away.
  int GetLenthByTarPos(int x, int y, int mapId) const;
  void removeAllPlayer(bool exceptHero);
  std::vector<RoleRef<Role>> getAllMonsterInScreen() const { return allInScreen(Role::monster); }
  std::vector<RoleRef<Role>> getAllHeroInScreen() const { return allInScreen(Role::player); }

 private:
  std::vector<RoleRef<Role>> allInScreen(Role::Kind) const;
};
inline RolesInView PlayerPool;
inline bool getHeroBeControl() { return PlayerPool.getHero()->speState != 0; }  // he can't act

// How a role stands to the hero. Who is hostile can be attacked; others are friends, or strangers.
inline constexpr std::string_view hostile = "敌对的", friendly = "友好的", neutral = "中立的";
std::string_view GetRelation(const Role&);
std::string_view GetRelation(int roleId);

// The role that the player has selected, 0 none.
int GetSeletedTarget();
void SetTouchPlayer_UI_TargetSelet(int roleId);
void CancelNowSelected();

// The server has told something new of the hero: level, money, health...
inline Event<> heroChanged;
// The hero talks to an NPC.
inline Event<RoleRef<Role>> npcTouched;
// The player sends the hero against somebody hostile.
inline Event<RoleRef<Role>> foeTouched;
// Every step that the hero takes, for the server.
inline std::function<void(MapCell)> onHeroStep;
