#include "user/Lessons.h"
#include "user/UserStatus.h"
#include <algorithm>

namespace Lessons {

using Step = UserData::TutorialData::IProgInfo;

static const UserData::TutorialData& lessons() { return UserStatus::Instance()->tutorialData; }
static bool is(const Step* step, std::string_view name) { return step && step->Id() == base::hashName(name); }

bool isLearning() { return lessons().CurMainProg() && lessons().CurMainProg()->Next(); }
bool isAt(std::string_view step) { return is(lessons().CurMainProg(), step); }
bool isAtFrontier(std::string_view step) { return is(lessons().CurFroProg(), step); }
bool isUntil(std::string_view step) { return lessons().CurMainProg() && lessons().CurMainProg()->compare(step) <= 0; }
bool isFreeOrAt(std::initializer_list<std::string_view> steps) {
    return !isLearning() || std::ranges::any_of(steps, &isAt);
}
bool hasLearned(std::string_view flag) { return lessons().isFinishedFlag(flag); }

}
