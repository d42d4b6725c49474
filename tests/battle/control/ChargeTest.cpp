/*
 * Follows a charge from its start through completion and keeping to its release or loss. The
 * fixture registers a callback for each of these events and writes them into log, so a test
 * compares the whole order of events at once. Requests are carried out in the frames that follow,
 * which is why some frames pass before a result is checked.
 */
#include "battle/control/UnitChargeCtrl.h"
#include "tests/battle/Field.h"

namespace {

struct Charge : Field {
    Charge() : charge(*addPlayer(0)->ChargeCtrl()) {
        frames(0.1f);
        charge.onChargeStart([this] { log += "start "; });
        // The callback also receives calls that are not the first; these add nothing, so the log
        // does not depend on the number of frames.
        charge.onChargeComplete([this](bool isFirst) { log += isFirst ? "complete " : ""; });
        charge.onChargeKeep([this](bool isFirst) { log += isFirst ? "keep " : ""; });
        charge.onChargeRelease([this] { log += "release "; });
        charge.onChargeReset([this] { log += "reset "; });
    }
    UnitChargeCtrl& charge;
    std::string log;
};

TEST_F(Charge, IsHeldKeptAndReleased) {
    charge.chargeStart(0.3f); // a tap, as far as anybody knows
    frames(0.1f);
    EXPECT_EQ(charge.getChargeState(), ChargeState::None);
    charge.chargeStart(0.5f);
    frames(0.4f);
    EXPECT_NEAR(charge.getChargeRatio(), 0.5f, 0.05f);
    EXPECT_FALSE(charge.chargeRelease()); // too soon
    frames(0.1f);
    // One start for two calls: the tap did not get that far. A refused release ends in a reset,
    // without a release.
    EXPECT_EQ(log, "start reset ");

    log.clear();
    charge.setChargeJust(0, 0.25f, 0.5f); // of the second that it is kept
    charge.chargeStart();
    frames(1);
    EXPECT_EQ(charge.getChargeState(), ChargeState::Complete);
    charge.requestChargeKeep();
    frames(0.1f);
    EXPECT_FALSE(charge.isChargeJust());
    // About 0.35 s kept by now, inside the window from 0.25 to 0.5; the check before was at 0.1.
    frames(0.25f);
    EXPECT_TRUE(charge.isChargeJust());
    charge.requestChargeRelease();
    frames(0.1f);
    EXPECT_EQ(log, "start complete keep release reset ");
}

TEST_F(Charge, IsLostWhenItIsKeptForTooLong) {
    charge.chargeStart();
    frames(1);
    charge.requestChargeKeep();
    // Longer than the second for which a charge can be kept, so it resets and no release is
    // reported.
    frames(1.1f);
    EXPECT_EQ(charge.getChargeState(), ChargeState::None);
    EXPECT_EQ(log, "start complete keep reset ");
    charge.EnableCharge(false);
    charge.chargeStart();
    frames(0.1f);
    EXPECT_EQ(charge.getChargeState(), ChargeState::None);
}

}
