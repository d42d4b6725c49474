/*
 * Checks that a template which borrows from another bundle is handed over only after that bundle
 * has been loaded.
 */
#include "battle/areas/LoadTemplate.h"
#include "assets/PremiseAssetProxy.h"
#include "core/Singleton.h"
#include "tests/battle/Field.h"

namespace {

// Notes what it is asked for and leaves the load open until a test completes it.
struct Lender : Sub::PremiseAssetProxy {
    engine::Stream<float> loadBundle(const std::string& path) override {
        asked = path;
        return load;
    }
    engine::Subject<float> load;
    std::string asked;
};

}

// A bullet's look, too: alone it would lack the pictures.
TEST_F(Field, WhatBorrowsComesAfterTheBundleThatLends) {
    // Makes eff1_stun the lender of eff1_shield. Nothing is said of eff1_hit, so that one comes
    // within the first six frames, while eff1_shield still waits.
    setTable("premise_asset", R"({"eff1_stun": {"effect": ["eff1_shield"]}})");
    const auto lender = std::make_shared<Lender>();
    Singleton<Sub::PremiseAssetProxy>::set(lender);
    std::string come;
    for (const std::string name : {"eff1_shield", "eff1_hit"})
        LoadTemplate::fromOwnBundle(units, name,
                                    [&come, name](engine::Object* found) { come += found ? name + " " : ""; });
    frames(0.1f);
    EXPECT_EQ(come, "eff1_hit ");
    EXPECT_NE(lender->asked.find("eff1_stun"), std::string::npos) << lender->asked;
    lender->load.complete();
    frames(0.1f);
    EXPECT_EQ(come, "eff1_hit eff1_shield ");
}
