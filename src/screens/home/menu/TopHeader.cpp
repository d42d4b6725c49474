#include "screens/home/menu/TopHeader.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Diagnostics.h"
#include "core/ServiceLocator.h"
#include "core/Singleton.h"
#include "core/time/ServerClock.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "net/webapi/Client.h"
#include "net/webapi/RpcQueue.h"
#include "net/webapi/records/Matching.h"
#include "net/webapi/wire/URL.h"
#include "screens/home/FestaAnnounce.h"
#include "screens/home/SelectActressWin.h"
#include "screens/room/RoomListWin.h"
#include "tables/festa/FestaTableAccessor.h"
#include "tables/home/BannerTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/marks/ResourceBar.h"
#include "ui/motion/SimpleFadable.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"
#include "user/EventAnnouceInfo.h"
#include "user/Lessons.h"

namespace Pages::Frame::HomeTop::Menu::TopHeader {

using base::Hash, base::hashName;
using Mode = DefBtn::Mark::Mode;

COMPONENT(DefBtn)
COMPONENT(FestaBtn)
COMPONENT(InviteBtn)
COMPONENT(Root)

// --- a small button

void DefBtn::fields(engine::Fields& f) {
    f("fadable_", fadable_);
    f("button_", button_);
    f("alertMark_", alertMark_);
}

void DefBtn::setup(std::function<void()> onTapped, bool vis, Mode alertMode, int alertNum) {
    setupCore(std::move(onTapped), vis, alertMode, alertNum);
}

void DefBtn::setupCore(std::function<void()> onTapped, bool vis, Mode alertMode, int alertNum) {
    button_->onClick.add(std::move(onTapped));
    if (alertMark_) alertMark_->setup(alertMode);
    setAlertNum(alertNum);
    if (fadable_) fadable_->setup(vis, nullptr);
    isInit_ = true;
}

void DefBtn::update(float dt, bool vis) {
    if (!isInit_) return;
    if (fadable_) {
        vis ? fadable_->show() : fadable_->hide();
        fadable_->update(dt);
    }
    if (alertMark_) alertMark_->update(dt);
}

void DefBtn::setAlertNum(int amount) {
    if (alertMark_ && alertMark_->Body) alertMark_->Body->amount = amount;
}

// --- the festa

void FestaBtn::fields(engine::Fields& f) {
    DefBtn::fields(f);
    f("image_", image_);
    f("periodLbl_", periodLbl_);
    f("visObj_", visObj_);
}
void FestaBtn::VisObj::fields(engine::Fields& f) {
    f("caseOpen", caseOpen);
    f("obj", obj);
}

void FestaBtn::setup(std::function<void()>, bool, Mode, int) { Diagnostics::Error::stop(""); }

void FestaBtn::setup(TexMngr* texMngr, const Festa& fesData) {
    fesData_ = fesData;
    if (image_) image_->setup(texMngr);
    const Hash id = fesData ? hashName(fesData.FestaId().value_or("")) : Hash();
    if (fesData) {
        const base::DateTime end = Timer::Statics::uts2JPTime(fesData.DistributionEndAt().value_or(fesData.EndAt()));
        if (periodLbl_)
            periodLbl_->setText(base::format(Configs::getMessageStr("P_HOME_MSG_T_MENU_FESTA_PERIOD"), end.minute(),
                                             end.hour(), end.day(), end.month()));
        const bool isOpen = Timer::ServerClock::CurrentLocal() < end;
        for (const VisObj& each : visObj_)
            if (each.obj) each.obj->setActive(each.caseOpen == isOpen);
        const std::string banner = Singleton<FestaTableAccessor>::Instance()->getHomeBanner(id);
        if (image_) image_->load(banner, banner);
    }
    setupCore([id] { FramePageController::transFestaPage(id); }, false, Mode::AlertMark, 0);
    if (auto* announce = Body()->object()->get<FestaAnnounce::Root>())
        announce->setup(uint8_t(UserData::EventAnnouceInfo::Target::Festa));
}

void FestaBtn::update(float dt, bool vis) { DefBtn::update(dt, vis && fesData_ && !Lessons::isLearning()); }

// --- invitations

void InviteBtn::setup(std::function<void()>, bool, Mode, int) { Diagnostics::Error::stop(""); }

void InviteBtn::setup(TexMngr* texMngr, int inviteNum, Join onInviteBtn) {
    inviteNum_ = inviteNum;
    using Rooms = Common::RoomListWin::Body;
    const auto open = [=, self = engine::Ref<InviteBtn>(this)] {
        Rooms::show(texMngr, {.type = Rooms::Type::Invite, .onJoin = onInviteBtn, .onClose = [self](int count) {
                                  if (self) self->inviteNum_ = count;
                              }});
    };
    setupCore(open, false, Mode::AlertMark, 0);
}

// Whoever waits here for a friend's invitation sees it come. Without an answer all stays as it is: nobody has pressed
// anything that could fail.
void InviteBtn::ask() {
    using WebApi::Decoder::Api::Matching::ListInvitation;
    const auto take = engine::whileAlive(*this, [this](const base::Value& answer) {
        if (!answer.isNull()) inviteNum_ = int(answer.asObject<ListInvitation>()->Result().Lobbies().size());
    });
    ServiceLocator<RpcQueue>::Instance()->reliable([take](WebApi::Client& client) {
        client.httpCall(std::string(WebApi::URL::API_MATCHING_LIST_INVITATION), {}, {.isIgnoreErrors = true}, take);
    });
}

void InviteBtn::update(float dt, bool vis) {
    if (vis && !Lessons::isLearning() && (sinceAsked_ += dt) > AskSec) {
        sinceAsked_ = 0;
        ask();
    }
    setAlertNum(inviteNum_);
    DefBtn::update(dt, vis && !Lessons::isLearning() && inviteNum_);
}

// --- all of it

void Root::fields(engine::Fields& f) {
    f("fadable_", fadable_);
    f("scenarioBtn_", scenarioBtn_);
    f("toDressBtn_", toDressBtn_);
    f("missionBtn_", missionBtn_);
    f("msnBtnPosY_", msnBtnPosY_);
    f("msnRct_", msnRct_);
    f("inviteBtn_", inviteBtn_);
    f("festaBtn_", festaBtn_);
    f("bannerList_", bannerList_);
    f("bannerAutoNextSec_", bannerAutoNextSec_);
    f("bingoBtn_", bingoBtn_);
    f("resourceBar_", resourceBar_);
}

static Refresh refreshing(const engine::Ref<DefBtn>& button) {
    return [button](int amount) {
        if (button) button->setAlertNum(amount);
    };
}

void Root::setup(const SetupInfo& info) {
    const auto openScenarios = [texMngr = info.texMngr, actresses = info.unreadScenarioActress] {
        SelectActressWin::Body::create(texMngr, actresses, [](Hash chara) {
            FramePageController::transScenaListPage(chara, Frame::ArmamentTop::BackPage::Home);
        });
    };
    scenarioBtn_->setup(openScenarios, false, Mode::AlertMark, 0);
    toDressBtn_->onClick.add(info.onDressBtn);
    missionBtn_->setup([this, act = info.onMissionBtn] { act(refreshing(missionBtn_)); }, true, Mode::ExclaMark,
                       info.missionNum);
    msnRct_->setAnchoredPosition(
        {msnRct_->anchoredPosition().x, msnBtnPosY_[info.bannerList && !info.bannerList.empty() ? 1 : 0]});
    inviteBtn_->setup(info.texMngr, info.inviteNum, info.onInviteBtn);
    festaBtn_->setup(info.texMngr, info.festaData);
    bingoBtn_->setup([this, act = info.onBingoBtn] { act(refreshing(bingoBtn_)); }, true, Mode::ExclaMark,
                     info.bingoNum);
    setupBanners(info);
    fadable_->setup(false, nullptr);
    refreshBtnTuto();
}

void Root::setupBanners(const SetupInfo& info) {
    bannerList_->setup(info.texMngr, info.bannerList, info.onBannerChange);
    bannerList_->object()->parent()->setActive(false);
    if (!info.bannerList) return;
    const auto known = Singleton<BannerTableAccessor>::Instance();
    Hash last;
    for (const auto banner : info.bannerList) {
        last = hashName(banner.BannerId().value_or(""));
        if (known->containsKeyHash(last)) bannerList_->push(std::make_shared<BannerList::ElemInfo>(last));
    }
    bannerList_->object()->parent()->setActive(bannerList_->ElemNum() > 0);
    bannerList_->resetViewPos(1);
    if (info.onBannerChange && last.value) info.onBannerChange(last);
}

void Root::update(float dt, bool vis) {
    if (vis != fadable_->Visible()) {
        vis ? fadable_->show() : fadable_->hide();
        if (resourceBar_) resourceBar_->Visible = vis;
        if (vis) refreshBtnTuto();
    }
    fadable_->update(dt);
    scenarioBtn_->update(dt, vis && scenaAlInfo_ && scenaAlInfo_->charaId.value);
    missionBtn_->update(dt, vis);
    inviteBtn_->update(dt, vis);
    festaBtn_->update(dt, vis);
    bingoBtn_->update(dt, vis && isBingoVisible_);
    turnPage(dt, vis);
}

void Root::turnPage(float dt, bool vis) {
    if (bannerAutoNextSec_ <= 0 || bannerList_->ElemNum() < 2) return;
    bannerNextCount_ = vis && !bannerList_->IsPointerInside() ? bannerNextCount_ + dt : 0;
    if (bannerNextCount_ < bannerAutoNextSec_) return;
    bannerNextCount_ = 0;
    bannerList_->snapPrev(true);
}

void Root::refreshBtnTuto() {
    toDressBtn_->setInteractable(Lessons::isFreeOrAt({"main_dressChg", "main_1stPresent"}));
    missionBtn_->Body()->object()->setActive(!Lessons::isLearning());
    bingoBtn_->Body()->object()->setActive(!Lessons::isLearning());
    festaBtn_->object()->setActive(Lessons::hasLearned("multi_welcome"));
}

}
