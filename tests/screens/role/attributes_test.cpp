/*
 * Checks that each kind of attribute has a name, a single entry and a worth in power, and that
 * values are printed as percentages or plain numbers.
 */
#include "game.h"
#include "state/attribute_kinds.h"

namespace {

TEST(Attributes, HaveANameAWorthAndTheirPercentSign) {
  for (const AttributeKind& kind : everyAttribute()) {
    EXPECT_FALSE(kind.name.empty()) << kind.type;
    // Compares addresses: a second entry of the same type would be given the first one's.
    EXPECT_EQ(&attributeKind(kind.type), &kind) << kind.name << " stands there twice";
    EXPECT_GT(powerFor(std::max(kind.job, 0), {{kind.type, 1000}}), 0) << kind.name;
  }
  // These attributes come from equipment, the peak and inscriptions.
  for (int type = ATAT_PHYPENETRATE; type <= ATAT_DAOPENETRATEPERCENT; ++type)
    EXPECT_EQ(needShowPercent(type), type >= ATAT_PHYPENETRATEPERCENT) << type;
  // Percentages come in hundredths, so 350 is 3.5%.
  for (int type = ATAT_CHENMO; type <= ATAT_RATIO; ++type) EXPECT_EQ(FormatAttrVal(type, 350), "3.5%") << type;
  EXPECT_EQ(FormatAttrVal(ATAT_EPPAT_PHY_ATTACK_MAX, 350), "350");
  EXPECT_EQ(calculateAttackByAttrs({{9999, 1000}}), 0) << "nobody knows that one";
}

}  // namespace
