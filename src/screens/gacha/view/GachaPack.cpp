/*
 * Runs the screen for a pack of related gachas: a sliding list of banners, the texts of the chosen
 * one, the draw buttons and a character on the stage. Choosing a banner makes its gacha current in
 * the manager, where the footer finds it on its next update. The states notice the choice by
 * comparing lastGachaInfo_ with CurSelInfo, close the door and load the new character. While idle,
 * they change between the featured characters of one gacha by time.
 */
#include "screens/gacha/view/GachaPack.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "engine/widgets/Canvas.h"
#include "math/Statics.h"
#include "screens/gacha/list/MenuHolder.h"
#include "screens/gacha/view/Categories.h"
#include "screens/gacha/view/GachaFooter.h"
#include "screens/gacha/view/GachaView.h"
#include "screens/gacha/view/MonitorUI.h"
#include "sound/Player.h"
#include "tables/gacha/Gacha_GroupTableAccessor.h"
#include "tables/gacha/Gacha_Group_PackTableAccessor.h"
#include "ui/controls/TwoStateBtn.h"
#include "ui/text/UITextEx.h"

namespace Pages::Frame::GachaTop::SubPages::GachaView::CategoryRoot {

COMPONENT(GachaPack)

using GachaInfo = GachaManager::GachaInfo;
using Menu::Holder::ElemInfoBannerOne;

void GachaPack::DetailView::fields(engine::Fields& f) {
    f("nameLbl", nameLbl);
    f("descLbl", descLbl);
}
void GachaPack::Holder::fields(engine::Fields& f) {
    f("detailView", detailView);
    f("holder", holder);
    f("holderCG", holderCG);
    f("openBtn", openBtn);
    f("openHL", openHL);
    f("openWidth", openWidth);
    f("shiftRoot", shiftRoot);
}
void GachaPack::fields(engine::Fields& f) {
    Base::fields(f);
    f("footer_", footer_);
    f("prizeCntLbl_", prizeCntLbl_);
    f("holder_", holder_);
    f("loadingMk_", loadingMk_);
}

// Needs a current gacha, since its pack decides which banners are listed.
void GachaPack::show(GachaView::Main* parent, TexManager* texMngr) {
    const auto current = GachaMngr()->CurGacha();
    // A tap on the banner already chosen does nothing, not even a sound. Otherwise the manager is
    // told first, so that what follows already works with the new gacha.
    auto onSelected = [this](const Menu::Holder::ScrollHolder::Banner& banner, bool isChanged) {
        if (!isChanged) return;
        Sound::Player::playSE("button_positive");
        GachaMngr()->setCurrent(banner->RepInfo());
        Parent->checkAndSetGachaOlder();
        banner->setOlder();
        refreshInfoView();
    };
    holder_.holder->setup(texMngr, onSelected, GachaMngr());
    for (const auto& gacha : GachaMngr()->GachaList) {
        if (gacha->isFestaOnly || gacha->groupPackId != current->groupPackId) continue;
        auto banner = std::make_shared<ElemInfoBannerOne>(gacha);
        banner->isSelected = gacha == current;
        holder_.holder->push(banner);
    }
    holder_.holder->resetViewPos(0);
    Base::show(parent, texMngr);

    holderVis_ = Singleton<Gacha_Group_PackTableAccessor>::Instance()->getMenuDefaultOpen(current->groupPackId);
    // The button changes just the flag; slide moves the list there over the next frames.
    holder_.openBtn->setup(holderVis_, [this](bool isOn) { holderVis_ = isOn; });
    footer_->setup(GachaMngr(), [this](CostType costType, bool isBulk) {
        // Looked up at the time of the tap, so one handler serves whichever banner is chosen then.
        const auto gacha = CurSelInfo();
        if (gacha && Season::mayPlay(*gacha, texMngr_))
            Parent->onPlayNormal(costType, isBulk, getGachaPlayWarnMsg(costType));
    });
    refreshInfoView();
}

// Null when nothing is chosen or when the banner stands for something other than a GachaInfo.
std::shared_ptr<GachaInfo> GachaPack::CurSelInfo() const {
    const auto& selected = holder_.holder->SelInfo;
    return selected ? std::dynamic_pointer_cast<GachaInfo>(selected->RepInfo()) : nullptr;
}

// Also records for whom it answered, even when the answer is null. The states rely on this to tell
// a choice already handled from a new one.
std::shared_ptr<UserData::Chara> GachaPack::FirstChara() {
    lastGachaInfo_ = CurSelInfo();
    const GachaManager::Pickup* pickup = lastGachaInfo_ ? lastGachaInfo_->getCurPickup() : nullptr;
    return pickup ? pickup->movieChara : nullptr;
}

void GachaPack::refreshInfoView() {
    const auto gacha = CurSelInfo();
    const auto& groups = *Singleton<Gacha_GroupTableAccessor>::Instance();
    holder_.detailView.nameLbl->setText(gacha ? Configs::getMessageStr(groups.getName(gacha->id)) : "");
    holder_.detailView.descLbl->setText(gacha ? Configs::getMessageStr(groups.getDesc(gacha->id)) : "");
    prizeCntLbl_->setText(gacha ? prizeCountOf(*gacha, "P_GCH_MSG_TOP_CR_SSN_TOTAL") : "");
    // A gacha with nothing left to win has its buttons disabled. With no choice they stay as they
    // were.
    if (gacha) footer_->setIsIntaractable(!gacha->haveEverything);
}

void GachaPack::update(float dt) {
    Base::update(dt);
    footer_->update(dt);
    slide(dt);
}

// The rate is the share of the distance still to go: from 100 towards 0, a rate of 0.5 gives 50.
void GachaPack::slide(float dt) {
    const float rate = PMath::Statics::calcRateByHalfLife(holder_.openHL, dt), width = holder_.openWidth;
    auto towards = [rate](float value, float target) { return target + (value - target) * rate; };
    auto shift = [&](engine::RectTransform& part, float target) {
        const engine::Vector2 place = part.anchoredPosition();
        part.setAnchoredPosition({towards(place.x, target), place.y});
    };
    // Follows the flag at once, so a closing list takes no more taps while it is still sliding
    // out.
    holder_.holderCG->setTakesHits(holderVis_);
    // Half of the share of the width that the list covers: 400 of 1600 gives 0.125. The loading
    // mark below moves left by half the list's width in the same way, to the middle of the space
    // left.
    sCamShift_ = towards(sCamShift_, holderVis_ ? width / rectTransform()->size().x * 0.5f : 0);
    shift(*holder_.shiftRoot, holderVis_ ? 0 : width);
    if (loadingMk_) shift(*loadingMk_, holderVis_ ? -0.5f * width : 0);
}

// --- whom it shows

void GachaPack::SMStateIdle::enter() {
    Tgt().Monitor()->doorIsOpen = true;
    isTimeRotation_ = false;
}

void GachaPack::SMStateIdle::tick() {
    constexpr float SwitchTime = 17.5f;
    auto& target = static_cast<GachaPack&>(Tgt());
    // Checked before the timed change, so a new choice wins even while the next featured character
    // is loading.
    if (target.followCurEntry && target.lastGachaInfo_ != target.CurSelInfo()) return transition(Root().WaitModel());
    if (isTimeRotation_ || timeCnt_ < SwitchTime) return;
    // Reset even if there is nobody to change to, so a gacha with one character is looked at again
    // only after another full wait.
    timeCnt_ = 0;
    const auto gacha = target.GachaMngr()->CurGacha();
    if (!gacha || gacha->pickupList.size() < 2) return;
    gacha->pickupIdxMoveNext();
    // Holds off further timed changes until the callback runs enter, which clears it. Set before
    // changeModel, because a callback that ran at once would otherwise have its reset overwritten.
    isTimeRotation_ = true;
    target.changeModel(gacha->getCurPickup()->movieChara, true, [&target] {
        target.refreshMonitor();
        static_cast<SMStateIdle&>(target.stateMachine_->Idle()).enter();
    });
}

void GachaPack::SMStateWaitModel::enter() {
    auto& target = static_cast<GachaPack&>(Tgt());
    target.loadingHbl_ = nullptr; // who was on her way by time would open the door
    target.Monitor()->doorIsOpen = false;
    // Makes any choice look new to tick, which then loads it, and bars the way back to idle until
    // FirstChara has recorded a gacha.
    target.lastGachaInfo_ = nullptr;
}

void GachaPack::SMStateWaitModel::tick() {
    constexpr float ReloadDelay = 0.5f;
    auto& target = static_cast<GachaPack&>(Tgt());
    // FirstChara records the choice, so it is loaded once; another choice during the load differs
    // again and starts its own. With no character to show, nothing loads and a later tick can go
    // on to idle.
    if (timeCnt_ > ReloadDelay && target.followCurEntry && target.lastGachaInfo_ != target.CurSelInfo()) {
        if (auto chara = target.FirstChara()) target.changeModel(chara, false, [&target] { target.refreshMonitor(); });
        return;
    }
    if (!target.IsLoadingNow() && target.lastGachaInfo_) transition(Root().Idle());
}

}
