#include "screens/missions/login/CountDown.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "core/time/ServerClock.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animator.h"
#include "net/webapi/records/CommonMission.h"
#include "screens/missions/login/LoginBonusWin.h"
#include "screens/shop/RewardWin.h"
#include "tables/missions/Count_DownTableAccessor.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/NumericText.h"

namespace Common::LoginBonusWin::CountDown {

COMPONENT(Body)

using Record = WebApi::Decoder::CommonCountDownType;

void Body::fields(engine::Fields& f) {
    f("date_", date_);
    f("hour_", hour_);
    f("minute_", minute_);
    f("anim_", anim_, "Idle; 1DayThatsAll!; 24Hour!; thatDay!");
    f("waitShowRwdTime_", waitShowRwdTime_);
}

void Body::create(TexClusterForImage::ManagerRoot* texMngr, engine::RectTransform* parent, const Record& countDown,
                  std::function<void()> onClose) {
    const std::string name =
        Singleton<Count_DownTableAccessor>::Instance()->getPrefabName(StrId::cnv(countDown.CountDownId()));
    engine::Ref<engine::RectTransform> root = parent ? parent : Pages::FramePageController::WindowRoot();
    Root::loadPrefab<Body>(name).bindTo(root.get()).subscribe([=](const engine::Ref<Body>& prefab) {
        if (prefab)
            engine::instantiate(prefab, root.get())->setup(texMngr, countDown, onClose);
        else
            onClose();
    });
}

void Body::setup(TexClusterForImage::ManagerRoot* texMngr, const Record& countDown, std::function<void()> onClose) {
    anim_->setTrigger(setCountDown(countDown.CountEndAt()));
    engine::timer(waitShowRwdTime_).bindTo(*this).subscribe([=, this](int64_t) {
        RewardWin::Rwd sent;
        for (const Record::ToInboxType item : countDown.ToInbox())
            sent.entries.push_back({StrId::cnv(item.CatalogId()), item.Amount()});
        const std::string message =
            Singleton<Count_DownTableAccessor>::Instance()->getRwdWinMessage(StrId::cnv(countDown.CountDownId()));
        auto end = [onClose, self = engine::Ref<Body>(this)] {
            onClose();
            if (self) engine::destroy(self->object());
        };
        RewardWin::Body::createForCountDown(texMngr, sent, Configs::getMessageStr(message), end, rectTransform());
    });
}

const char* Body::setCountDown(int64_t end) {
    constexpr int64_t Minute = 60, Hour = 60 * Minute, Day = 24 * Hour;
    const int64_t left = std::max<int64_t>(0, end - Timer::ServerClock::CurrentUTS());
    const int64_t days = left / Day, hours = left % Day / Hour, minutes = left % Hour / Minute;
    date_->setValue(double(days), true);
    hour_->setValue(double(hours), true);
    minute_->setValue(double(minutes), true);
    if (days >= 1) return "1DayThatsAll";
    return hours > 0 || minutes > 0 ? "24Hour" : "thatDay";
}

}
