/*
 * Fills a window with one character's profile: picture, creation date, name and personal details.
 * create() opens the window and hands its body to setup(), which reads the tables and writes the
 * labels once. Two ids are in play: the actress id leads to the ruby, the ex-actress id to the
 * full name and the other profile texts. Several table values are message keys and go through
 * message() first, while age and blood are shown as the table has them.
 */
#include "screens/catalog/detail/ResumeWin.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "base/Text.h"
#include "core/Singleton.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "screens/catalog/detail/DetailParts.h"
#include "tables/characters/ActressTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/characters/Ex_ActressTableAccessor.h"
#include "tables/scenario/Voice_Actor_ListTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"
#include "user/Chara.h"
#include <cmath>

namespace Common::CharaDetailWin::Resume {

using DetailWin::message;

COMPONENT(Body)

using base::Hash;
using Sub::UI::SimpleWindow::SimpleWindow;

void Body::fields(engine::Fields& f) {
    f("icon_", icon_);
    f("createAt_", createAt_);
    f("ruby_", ruby_);
    f("name_", name_);
    f("birthmonth_", birthmonth_);
    f("birthday_", birthday_);
    f("age_", age_);
    f("hight_", hight_);
    f("blood_", blood_);
    f("job_", job_);
    f("hobby_", hobby_);
    f("goal_", goal_);
    f("reason_", reason_);
    f("appeal_", appeal_);
    f("cv_", cv_);
    f("close_", close_);
}

// The lambda copies the shared pointer, so the character stays alive until setup() has read her.
void Body::create(TexClusterForImage::ManagerRoot* texMngr, CharaPtr chara) {
    SimpleWindow::create<Body>(Pages::FramePageController::WindowRoot(), "Resume",
                               {.size = engine::Vector2{678, 1156},
                                .backButtonCallback = SimpleWindow::closing(),
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [=](Body* body) { body->setup(texMngr, *chara); });
}

// Searches in UTF-16 so that a mark such as 月, three bytes in UTF-8, is matched as one unit and
// not byte by byte. With the marks 月日, "4月12日" has its first mark at 1 and the next at 4, which
// gives "4" and "12". With "/", "4/12" has no second mark, and the rest is the day.
std::pair<std::string, std::string> Body::splitBirthday(const std::string& birthday, const std::string& splitter) {
    const std::u16string text = base::toUtf16(birthday), marks = base::toUtf16(splitter);
    const size_t at = text.find_first_of(marks);
    if (at == text.npos) return {birthday, ""};
    const size_t end = text.find_first_of(marks, at + 1);
    return {base::toUtf8(text.substr(0, at)), base::toUtf8(text.substr(at + 1, end == text.npos ? end : end - at - 1))};
}

void Body::setup(TexClusterForImage::ManagerRoot* texMngr, const UserData::Chara& chara) {
    constexpr size_t FullSizeLength = 10;
    close_->onClick.add([this] { close(); });
    const std::string image = Singleton<Chara_BaseTableAccessor>::Instance()->getImage(chara.Id());
    icon_->setup(texMngr);
    icon_->load(image, image);
    const base::DateTime created = Timer::Statics::uts2LocalTime(chara.CreatedAt());
    // The date is in local time and the year has two digits: 2021 becomes 21.
    createAt_->setText(base::format(message("DETAILWIN_MSG_ACTRESS_CREATED_AT"), created.year() % 100, created.month(),
                                    created.day()));
    ruby_->setText(message(Singleton<ActressTableAccessor>::Instance()->getRuby(chara.ActressId())));
    ruby_->transform()->setLocalScale({0.6f, 0.6f, 1});

    const auto table = Singleton<Ex_ActressTableAccessor>::Instance();
    const Hash id = chara.ExActressId();
    const std::string name = message(table->getFullName(id));
    const size_t length = base::toUtf16(name).size();
    // Beyond ten units the name shrinks by a tenth for each further one: 12 give 0.9 * 0.9 = 0.81.
    // Counting UTF-8 bytes instead would shrink short names too, as a kana has three. The
    // comparison also keeps the unsigned difference from wrapping.
    const float scale = length > FullSizeLength ? std::pow(0.9f, float(length - FullSizeLength)) : 1;
    name_->setText(name);
    name_->transform()->setLocalScale({scale, scale, 1});
    const auto [month, day] = splitBirthday(table->getBirthday(id), message("DETAILWIN_MSG_ACTRESS_BIRTHDAY_SPLITTER"));
    birthmonth_->setText(month);
    birthday_->setText(day);
    age_->setText(table->getAge(id));
    hight_->setText(std::to_string(table->getResumeHeight(id)));
    blood_->setText(table->getBlood(id));
    job_->setText(message(table->getJob(id)));
    hobby_->setText(message(table->getHobby(id)));
    goal_->setText(message(table->getGoal(id)));
    reason_->setText(message(table->getReason(id)));
    appeal_->setText(message(table->getAppeal(id)));
    cv_->setText(message(Singleton<Voice_Actor_ListTableAccessor>::Instance()->getName(Hash(table->getCvId(id)))));
}

}
