#pragma once
#include "engine/Routine.h"
#include "screens/tutorial/TutorialMask.h"

// What a page's lesson is written with, one line after the other. The page starts it, and it ends with the page:
//
//     static engine::Routine showGear() {
//         co_await say("cbase_004_01", {"MAIN_KOE_100_20_1"});
//         co_await point("btnArma", "MAIN_HANGER_SELECT_GEAR");
//     }
//
// Texts are named without their "TUTO_MSG_". docs/home.md tells what else a lesson needs.
namespace Common::TutorialMask {

engine::Routine pause(double seconds); // nothing can be pressed meanwhile
engine::Routine say(std::string chara, Root::Texts texts);

// Waits until there is what it points at, and goes on when the player has tapped it: nothing else can be pressed. The
// arrow comes from the right, or from the left with `hFlip`.
engine::Routine point(std::function<Target()> target, std::string text, bool hFlip = true);
engine::Routine point(std::string object, std::string text, bool hFlip = true);

// The same for an object in a T, such as a window that is still on its way.
template <class T>
engine::Routine pointIn(std::string object, std::string text, bool hFlip = true) {
    co_await Root::Instance()->blockWaitSt<T>()({});
    co_await point([object] { return Target::find<T>().get(object); }, text, hFlip);
}

}
