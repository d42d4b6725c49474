#include "screens/home/menu/TopMenu.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Texture.h"
#include "screens/home/analyze/AnalyzeButton.h"
#include "screens/home/menu/Root.h"
#include "screens/tutorial/TutorialMask.h"
#include "sound/Player.h"
#include "ui/controls/UIFlipButton.h"
#include "user/Lessons.h"
#include "user/UserStatus.h"

namespace Pages::Frame::HomeTop::Menu {

COMPONENT(TopMenu)

// --- the menu

void TopMenu::fields(engine::Fields& f) {
    MenuBase::fields(f);
    f("btnSprite_", btnSprite_);
    f("fstBLParent_", fstBLParent_);
    f("sndBLParent_", sndBLParent_);
    f("sndLineBgInfo_", sndLineBgInfo_);
    f("anaLampPrfb_", anaLampPrfb_);
}
void TopMenu::BtnSprite::fields(engine::Fields& f) {
    f("story", story);
    f("multi", multi);
    f("analyze", analyze);
    f("party", party);
    f("gacha", gacha);
    f("menu", menu);
    f("storyLbl", storyLbl);
    f("multiLbl", multiLbl);
    f("analyzeLbl", analyzeLbl);
    f("partyLbl", partyLbl);
    f("gachaLbl", gachaLbl);
    f("menuLbl", menuLbl);
}
void TopMenu::SecLineBgInfo::fields(engine::Fields& f) {
    f("anim", anim);
    f("root", root);
    f("left", left);
    f("right", right);
}

void TopMenu::setup(Root* parent, Button* btnPrefab, const std::array<Entry, Count>& entries) {
    using Mode = Button::Mark::Mode;
    using Target = UserData::EventAnnouceInfo::Target;
    setupCore(parent, btnPrefab, true);
    const BtnSprite& s = btnSprite_;
    const auto entry = [&](Index index, const char* name, auto& picture, auto& label, Target announces, Mode mark) {
        const auto tapped = [act = entries[index].onTapped] {
            if (auto* guide = Common::TutorialMask::Root::Instance()) guide->forceHideAll();
            ::Sound::Player::playSE("button_confirm");
            act();
        };
        return std::optional(Button::SetupInfo{.name = name,
                                               .mainMat = picture,
                                               .labelSp = label,
                                               .eventTargetId = uint8_t(announces),
                                               .alertMode = mark,
                                               .alertNum = entries[index].alertNum,
                                               .onTapped = tapped});
    };
    makeLine(*fstBLParent_, {entry(Story, "tm_story", s.story, s.storyLbl, Target::Story, Mode::NewMark),
                             entry(Multi, "tm_multi", s.multi, s.multiLbl, Target::Multi, Mode::NewMark),
                             entry(Party, "tm_party", s.party, s.partyLbl, Target::Party, Mode::NewMark),
                             entry(Analyze, "tm_analyze", s.analyze, s.analyzeLbl, Target::None, Mode::ExclaMark),
                             entry(Gacha, "tm_gacha", s.gacha, s.gachaLbl, Target::Scout, Mode::ExclaMark),
                             entry(MenuBtn, "tm_menu", s.menu, s.menuLbl, Target::Menu, Mode::ExclaMark)});
    refreshBtnTuto();
    tellWhatOpens();
    if (!Lessons::hasLearned("analyze_welcome") || !anaLampPrfb_) return;
    anaBtn_ = engine::instantiate(anaLampPrfb_, mainLine_[Analyze]->SelAnimRoot());
    anaBtn_->object()->setActive(true);
}

void TopMenu::refreshBtnTuto() {
    if (mainLine_.size() < Count) return;
    mainLine_[Story]->setIsValid(Lessons::isFreeOrAt({"main_1stQuest", "main_3rdBtl"}));
    mainLine_[Multi]->setIsValid(Lessons::hasLearned("multi_welcome"));
    mainLine_[Party]->setIsValid(
        Lessons::isFreeOrAt({"main_armaChg", "main_1stPartyEdit", "main_armamentEnhance", "main_unitEnhance"}));
    mainLine_[Analyze]->setIsValid(Lessons::hasLearned("analyze_welcome"));
    mainLine_[Gacha]->setIsValid(Lessons::isFreeOrAt({"main_gachaTicket", "main_viewGacha"}));
    mainLine_[MenuBtn]->setIsValid(!Lessons::isLearning());
}

// Lessons elsewhere open these two; while the first ones last, an arrow leads her anyway.
void TopMenu::tellWhatOpens() const {
    auto* guide = Common::TutorialMask::Root::Instance();
    if (!guide || Lessons::isLearning()) return;
    for (const auto& [index, hint] : {std::pair(Multi, "htk_disbtn_multi"), std::pair(Analyze, "htk_disbtn_analyze")})
        guide->setDisblBtnHitokoe(mainLine_[index]->getInChildren<::UI::UIFlipButton>(), base::hashName(hint));
}

Button::Mark* TopMenu::mark(int idx) const {
    return idx >= 0 && size_t(idx) < mainLine_.size() && mainLine_[size_t(idx)] ? mainLine_[size_t(idx)]->AlertMark()
                                                                                : nullptr;
}
void TopMenu::setBtnAlert(int idx, int amount) {
    if (auto* shown = mark(idx)) shown->amount = amount;
}
void TopMenu::addBtnAlert(int idx, int amount) {
    if (auto* shown = mark(idx)) shown->amount += amount;
}

void TopMenu::setBtnStatChngCb(int index, std::function<void()> cb) {
    if (index == Analyze && anaBtn_) anaBtn_->onStateChng = std::move(cb);
}

}
