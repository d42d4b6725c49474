/*
 * Loads the sample world's tables out of its packed bundle into a `TableBundle`, then follows the
 * references from each character to its weapons, equipment, catalog line and growth rows. Last
 * come the steps of the tutorial, each of which must lead to another step or to none. The bundles
 * have to be open and the test parameters set before the first accessor is asked for.
 */
#include "assets/Loader.h"
#include "engine/World.h"
#include "engine/files/Bundle.h"
#include "launcher/LocalServer.h"
#include "tables/DefinesTableAccessor.h"
#include "tables/ErrorMessageTableAccessor.h"
#include "tables/PregameSoundTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/characters/Chara_ExpTableAccessor.h"
#include "tables/characters/Chara_Gradeup_BonusTableAccessor.h"
#include "tables/characters/Chara_RarityTableAccessor.h"
#include "tables/gear/Armament_DefaultTableAccessor.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/Equipment_GradeupTableAccessor.h"
#include "tables/gear/Quality_GrowthTableAccessor.h"
#include "tables/gear/Quality_Growth_TypesTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "tables/gear/Weapon_GradeupTableAccessor.h"
#include "tables/home/Tutorial_ProgressTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "tests/tables/TableBundle.h"
#include "tests/tools/TestParameters.h"
#include <gtest/gtest.h>

namespace {

template <class T>
auto use() {
    return Singleton<T>::Instance();
}

// What the user data reads of a weapon or a piece of equipment.
template <class Table, class Gradeups>
void checkArmament(base::Hash id) {
    // An ASSERT in here leaves only this function, so the test goes on with the character's next
    // piece.
    auto table = use<Table>();
    ASSERT_NE(table->get(id), nullptr);
    EXPECT_GT(table->getMaxLv(id), 1);
    EXPECT_EQ(table->getLongAttrMin(id).Count(), 8);
    EXPECT_EQ(table->getShortAttrMax(id).Count(), 8);
    const auto* line = use<CatalogTableAccessor>()->get(id);
    ASSERT_NE(line, nullptr);
    EXPECT_NE(line->getName(), "");
    // Rarity stands in the catalog, not in the table of the piece, so the row for upgrades is
    // found with one value from each.
    EXPECT_NE(use<Gradeups>()->get(table->getGradeupType(id), line->rarity), nullptr);
    // Two steps: the quality type gives the name of a growth, and that name with 99 gives the row.
    std::string growth = use<Quality_Growth_TypesTableAccessor>()->getName(table->getQualityType(id));
    EXPECT_GT(use<Quality_GrowthTableAccessor>()->getRow(growth, 99).Hp, 0);
}

}

// As the client finds them in its bundles, the sample world's tables name each other's rows, and nothing is reported.
TEST(SampleTables, HangTogether) {
    // Declared first and so destroyed last, after the bundles and assets that the test holds.
    engine::World world;
    std::string file = LocalServer::world() / "assets/rev/Android/jp/assets/scene" /
                       (IO::Loader::getHashFileName("binaryTableAssets") + ".bundle");
    engine::Ref<engine::Bundle> packed = engine::Bundle::open(file);
    ASSERT_TRUE(packed);
    TableBundle bundle;
    for (const std::string& path : packed->paths()) {
        auto table = packed->load<engine::TextAsset>(path);
        // Filed under the asset's own name, not under its path in the bundle.
        bundle.files[table->name()] = table->bytes();
    }
    packed->close(true);
    engine::Resources::open(LocalServer::world() / "packaged.bundle");
    useTestParameters();
    EXPECT_NE(ErrorMessageTableAccessor().getMessage("ERROR_MSG_TIMEOUT"), "");
    EXPECT_GT(PregameSoundTableAccessor().Count(), 0);

    auto charas = use<Chara_BaseTableAccessor>();
    EXPECT_GE(charas->Count(), 3);
    for (base::Hash id : charas->HashKeys()) {
        // Puts the character's key into the failures of `checkArmament` too, which knows only the
        // id of the piece.
        SCOPED_TRACE(*charas->getKeyFromHash(id));
        const auto* pack =
            use<Armament_DefaultTableAccessor>()->get(charas->getArmaDefaultId(id), charas->getArmaSeriesId(id));
        // Here, in the test's own body, an ASSERT ends the whole test, the remaining characters
        // and the tutorial included. `pack` is dereferenced right below.
        ASSERT_NE(pack, nullptr);
        checkArmament<Weapon_BaseTableAccessor, Weapon_GradeupTableAccessor>(pack->wepShort);
        checkArmament<Weapon_BaseTableAccessor, Weapon_GradeupTableAccessor>(pack->wepLong);
        checkArmament<Equipment_BaseTableAccessor, Equipment_GradeupTableAccessor>(pack->armEquip);
        checkArmament<Equipment_BaseTableAccessor, Equipment_GradeupTableAccessor>(pack->legEquip);

        EXPECT_EQ(charas->getLongAttrMax(id).Count(), 8);
        EXPECT_GT(charas->getSpSkillIds(id).Count(), 0);
        const auto* line = use<CatalogTableAccessor>()->get(id);
        ASSERT_NE(line, nullptr);
        EXPECT_GT(use<Chara_ExpTableAccessor>()->getExp(line->rarity, 1), 0);
        EXPECT_NE(use<Chara_RarityTableAccessor>()->get(line->rarity), nullptr);
        // Pattern and rarity are separate keys: the character's own row names the bonus pattern,
        // while the catalog line gives the rarity used above.
        EXPECT_GT(use<Chara_Gradeup_BonusTableAccessor>()->get(charas->getGradeupBonusPatternType(id), 10).cost, 0);
        EXPECT_LE(charas->getMaxLv(id), use<DefinesTableAccessor>()->charaArmaMaxLevel);
    }
    auto steps = use<Tutorial_ProgressTableAccessor>();
    for (base::Hash id : steps->HashKeys()) {
        base::Hash next = steps->getNext(id);
        // A zero hash ends the chain. Any other must be the key of a row, or the tutorial would
        // point to a step that doesn't exist.
        EXPECT_TRUE(!next.value || steps->containsKeyHash(next)) << *steps->getKeyFromHash(id);
    }
}
