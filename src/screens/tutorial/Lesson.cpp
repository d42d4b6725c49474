#include "screens/tutorial/Lesson.h"

namespace Common::TutorialMask {

using engine::Routine;

Routine pause(double seconds) { co_await Root::Instance()->blockWaitSt(seconds)({}); }

Routine say(std::string chara, Root::Texts texts) {
    const Explanation explanation;
    co_await pause(0.5);
    co_await Root::Instance()->showHitokoe_OLD(chara, texts);
    co_await pause(0.5);
}

Routine point(std::function<Target()> target, std::string text, bool hFlip) {
    const Explanation explanation;
    while (!target().GameObj()) co_await engine::nextFrame();
    co_await Root::Instance()->showArrow(target(), text, hFlip, Root::Mode::Block);
}
Routine point(std::string object, std::string text, bool hFlip) {
    co_await point([object] { return Target::find(object); }, text, hFlip);
}

}
