/*
 * Checks the pipe pieces of the drag puzzle and the script functions of the tap game. A piece has
 * a start and an end, and is asked which side each lies on and where something entering from a
 * side begins its way through. The tap game only has to offer its functions to scripts by name and
 * number of arguments.
 */
#include "engine/RectTransform.h"
#include "engine/World.h"
#include "screens/minigames/puzzle/DragPuzzle.h"
#include "screens/minigames/tap/TapAction.h"
#include "script/FunctionBinder.h"
#include "tests/FieldOf.h"
#include <gtest/gtest.h>

using namespace Scenario::MiniGame;
using DragPuzzle::DragMove::Manager, DragPuzzle::DragMove::Peice;
using Direction = Manager::Direction;

// What runs through a pipe comes out where the pipe ends, and a closed side lets nobody in.
TEST(Pipes, LeadFromSideToSide) {
    // The last four columns are the progress at which one enters from that side: 0 at the start, 1
    // at the end, -1 where the piece is closed. T2L starts at the top and ends on the left, so
    // from the left one runs backwards from 1. None names Top for both ends, and only its -1
    // everywhere shows that it has no way through.
    constexpr struct {
        Peice::Shape shape;
        Direction atEnd, atStart;
        float fromTop, fromRight, fromBottom, fromLeft;
    } cases[] = {
        {Peice::Shape::None, Direction::Top, Direction::Top, -1, -1, -1, -1},
        {Peice::Shape::Horizontal, Direction::Right, Direction::Left, -1, 1, -1, 0},
        {Peice::Shape::Vertical, Direction::Bottom, Direction::Top, 0, -1, 1, -1},
        {Peice::Shape::T2L, Direction::Left, Direction::Top, 0, -1, -1, 1},
        {Peice::Shape::T2R, Direction::Right, Direction::Top, 0, 1, -1, -1},
        {Peice::Shape::B2L, Direction::Left, Direction::Bottom, -1, -1, 0, 1},
        {Peice::Shape::B2R, Direction::Right, Direction::Bottom, -1, 1, 0, -1},
    };
    engine::World world;
    auto* piece = engine::Object::createRect("piece", nullptr)->add<Peice>();
    for (const auto& it : cases) {
        fieldOf<Peice::Shape>(*piece, "direction_") = it.shape;
        EXPECT_EQ(piece->getNextElemDirection(true), it.atEnd) << int(it.shape);
        EXPECT_EQ(piece->getNextElemDirection(false), it.atStart) << int(it.shape);
        // The order has to be that of Direction, whose numbers the loop runs through.
        const float entries[] = {it.fromTop, it.fromRight, it.fromBottom, it.fromLeft};
        for (int side = 0; side < 4; ++side)
            EXPECT_EQ(piece->getStartProgress(Direction(side)), entries[side]) << int(it.shape) << " from " << side;
    }
    // Who leaves a piece on its left enters the next one from the right.
    EXPECT_EQ(Manager::convEnterDirection(Direction::Left), Direction::Right);
    EXPECT_EQ(Manager::convEnterDirection(Direction::Top), Direction::Bottom);
}

TEST(BiologicalClock, OffersThreeFunctionsThatDoNothing) {
    engine::World world;
    FunctionUtil::FunctionBinder functions;
    engine::Object::create("game")->add<TapAction::BiologicalClock::Body>()->bind(functions);
    const ScrArg target("rate");
    EXPECT_TRUE(functions.find("biologicalClock_reset", 0));
    EXPECT_TRUE(functions.find("biologicalClock_play", 0));
    EXPECT_EQ(functions.find("biologicalClock_result", 1)->call(&target)->I32(), 0);
}
