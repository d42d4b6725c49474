/*
 * Builds the table that leads from the beginning of an asset's name to the folder it lies in. The
 * rows are grouped by folder for reading and are flattened, in their order, into one entry for
 * each beginning. That happens once, on the first call, and later calls get the same map.
 */
#include "app/AssetPathConverter.h"

namespace Config {

// The order counts: "chr11" refines "chr1", "stg1" refines "stg".
const IO::AssetPathConverterBase::PrefixNameMap& AssetPathConverter::PrefixNames() const {
    // A static that a lambda fills: the language has it built once, even when several threads come
    // first together. After that it is only read.
    static const PrefixNameMap prefixNames_g = [] {
        // Some folders have several rows, such as "image/quest" and "image/item". Since the order
        // counts, joining those rows would move beginnings past others that overlap with them.
        // Overlaps also cross folders: "se" belongs to "sound" but "seff1" to "scenarioeffect",
        // and "cut" to "cutdemo" but "cut_Gacha" to "gacha". Before adding a beginning, look for
        // shorter and longer ones in all rows. The empty folder name of "shared" is meant as it
        // stands.
        static const std::pair<const char*, std::vector<const char*>> folders[] = {
            // clang-format off
            {"", {"shared"}},
            {"avatar/parts", {"acs1", "arm0", "arm1", "chr1", "leg0", "leg1", "shw1", "fiw1", "ver1", "spa", "hir1", "fce1"}},
            {"avatar/clips", {"anim", "skill_anim", "hanger_special", "interlockCombat_", "spCombo_"}},
            {"avatar", {"all"}},
            {"avatar/clips", {"hmove_"}},
            {"avatar/allStatesAnimationController", {"avatar"}},
            {"image/item", {"chr2"}},
            {"image/chara", {"chr3", "chr4", "chr5", "chr6", "chr7", "chr8", "chr9", "chr11"}},
            {"image/item", {"itm2", "itm3", "acs2", "arm2", "fiw2", "leg2", "shw2"}},
            {"image/dealer", {"dlr"}},
            {"image/quest", {"ene2", "sbn", "ebn", "mbn"}},
            {"image/shop", {"shp"}},
            {"image/quest", {"spbn0", "stg", "stg2", "froHexWinBuf", "froKey", "multStamp"}},
            {"image/gacha", {"gch_banner", "gch_image", "bnr_gch"}},
            {"image/title", {"ttl"}},
            {"image/another", {"ano"}},
            {"image/skill", {"skl1", "skl2", "skl3", "skl4"}},
            {"image/tips", {"tips1", "tips2", "tips3", "tips4", "tips5", "tips6", "tips7"}},
            {"image/scenarioicon", {"evi1"}},
            {"scenarioeffect", {"evi2"}},
            {"image/scenarioicon", {"npc1"}},
            {"image/home", {"login", "hom"}},
            {"image/gametitle", {"gtl"}},
            {"image/com", {"com1"}},
            {"image/install", {"ins1"}},
            {"sound", {"bgm", "se", "voice", "sound", "tutorial", "scrv"}},
            {"effect", {"eff1"}},
            {"stage", {"stg0", "stg1"}},
            {"enemy", {"ene1", "gmc1"}},
            {"cutdemo", {"cut"}},
            {"gacha", {"gch_stage", "cut_Gacha"}},
            {"home/stage", {"hstg1"}},
            {"home/gimmick", {"hgim1"}},
            {"home/bg", {"bg1", "bg2", "bg3"}},
            {"home/loginbonus", {"lgb"}},
            {"home/countdown", {"countdown"}},
            {"home/bingo", {"bng"}},
            {"scenario", {"scenario"}},
            {"scenarioeffect", {"seff1"}},
            {"movie", {"mov"}},
            {"quest/qmap", {"qmap1"}},
            {"quest/frontierbg", {"frobg"}},
            {"quest/festabody", {"fesbd"}},
            {"gpup", {"gpup"}},
            {"premise", {"pre1"}},
            {"subgame", {"sgm"}},
            {"image/home", {"fes1", "fes2"}},
            {"image/quest", {"ban", "cat"}},
            {"image/item", {"item", "fep", "fer"}},
            {"image/tips", {"tip"}},
            {"image/shop", {"sho"}},
            {"image/arbeit", {"arb"}},
            // clang-format on
        };
        PrefixNameMap map;
        // The row of "image/skill" gives four entries, "skl1" to "skl4", with the same folder. The
        // three names beside the folder are "hd" for each entry, so no asset differs in them.
        for (const auto& [folder, beginnings] : folders)
            for (const char* beginning : beginnings) map.set(beginning, {folder, {"hd", "hd", "hd"}});
        return map;
    }();
    // Returned by reference, which stays valid because the map is static.
    return prefixNames_g;
}

}
