/*
 * Runs the strip: which list it shows, what its buttons do and where it stands. Handler makes the
 * one Root and moves it aside in wide windows; setup must come before show, since it creates the
 * two list areas. show stores the tabs' lists and the caller's callbacks, update asks those
 * callbacks each frame whether the buttons may be pressed, and hide ends it. The two areas take
 * turns, so that on a change of tab one can fade out while the other comes in. Root adds the cost
 * views and the background.
 */
#include "screens/catalog/strip/BtmCatHolder.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Material.h"
#include "engine/widgets/Image.h"
#include "screens/catalog/SortFilterWin.h"
#include "screens/catalog/strip/StripViews.h"
#include "sound/Player.h"
#include "ui/controls/TabButton.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/pages/FramePageController.h"
#include "ui/pages/OnWideScreens.h"
#include "ui/text/UITextEx.h"

namespace Common::UI::BtmCatHolder {

COMPONENT(Root)
COMPONENT(Handler)

// --- the strip itself

void RootBase::fields(engine::Fields& f) {
    f("mainAnim_", mainAnim_, "Visible?: Visible, Hidden");
    f("cancelBtn_", cancelBtn_);
    f("submitBtn_", submitBtn_);
    f("catalogArea_", catalogArea_);
    f("holderTmpl_", holderTmpl_);
    f("holderRoot_", holderRoot_);
    f("warningArea_", warningArea_);
    f("sortBtn_", sortBtn_);
    f("sortType_", sortType_);
    f("sortAscDsc_", sortAscDsc_);
    f("sbLstnr_", sbLstnr_);
}

void RootBase::setup(TexManager* texMngr) {
    // Exactly two, because showHolder() switches between index 0 and 1. A second setup would add
    // more areas and double the click listeners.
    for (int i = 0; i < 2; i++) {
        HolderArea* area = engine::instantiate(holderTmpl_.get(), holderRoot_.get());
        area->object()->setActive(true);
        holders_.push_back(area);
        area->setup(texMngr, [this, area = engine::Ref<HolderArea>(area)](const Info& info) {
            ::Sound::Player::playSE("button_positive");
            // The callback may destroy the strip; self then turns null and the members are left
            // alone. The callback is copied first, so it outlives a change of behaviour_ while it
            // runs.
            const engine::Ref<RootBase> self(this);
            if (const auto told = behaviour_.onSelect) told(area->ElemInfos(), info);
            if (self) warningArea_->show(info->status);
        });
    }
    submitBtn_->onClick.add([this] {
        const engine::Ref<RootBase> self(this);
        // Runs while the strip is still open; only true closes it. Without a callback the button
        // does nothing.
        const auto submit = behaviour_.onSubmit;
        if (submit && submit() && self) hide();
    });
    cancelBtn_->onClick.add([this] { cancel(); });
    sortBtn_->onClick.add([this, texMngr] { openSort(texMngr); });
    warningArea_->setup();
}

void RootBase::cancel() {
    // Hidden first, so that onCancel may open the strip again: show() does nothing while visible_
    // is set.
    hide();
    if (const auto told = behaviour_.onCancel) told();
}

void RootBase::update() {
    // A test that was not given counts as no, so its button stays disabled.
    const auto asks = [](const std::function<bool()>& test) { return test && test(); };
    submitBtn_->setInteractable(visible_ && asks(behaviour_.isSubmitable));
    cancelBtn_->setInteractable(visible_ && asks(behaviour_.isCancelable));
    mainAnim_->setFlag("Visible", visible_);
    sbLstnr_->setForceDisabled(!visible_);
    // The escape key counts only when the cancel button could be pressed as well.
    if (cancelBtn_->isInteractable() && sbLstnr_->IsEscapeKeyTapped(false)) cancel();
}

void RootBase::show(std::vector<ElemList> elemInfos, TabButton::Root* tab, Behaviour behaviour) {
    // While open, the new lists and callbacks are dropped, and the caller is not told.
    if (visible_) return;
    elemInfos_ = std::move(elemInfos);
    behaviour_ = std::move(behaviour);
    if (tab) {
        tab->selectedIndex = 0;
        tab->onChanged = [this](int from, int to) { changeTab(from, to); };
    }
    // At least one list is needed: showHolder() throws for tab 0 of an empty vector.
    const bool hasTabs = elemInfos_.size() > 1;
    if (tab) tab->object()->setActive(hasTabs);
    // Without tabs, the rest takes their place.
    catalogArea_->setOffsetMax({0, tab && hasTabs ? -tab->rectTransform()->size().y : 0});
    // Clears away at once the area used last time, before showHolder() turns to the other.
    CurHolder()->hide(true, true);
    showHolder(true, true, 0, {});
    visible_ = true;
    // Stays off until the next update() has asked isSubmitable of the new behaviour.
    submitBtn_->setInteractable(false);
}

void RootBase::hide() {
    // A second call does nothing. Filters are reset in both areas, as either may have been used.
    if (!std::exchange(visible_, false)) return;
    for (const auto& area : holders_) area->resetFilterSetting();
}

// --- tabs

void RootBase::changeTab(int from, int to) {
    // Read before showHolder() makes the other area current, so the new tab keeps the old one's
    // scale.
    const HolderArea::Division division = CurHolder()->ScaleIdx();
    CurHolder()->hide(false, from < to);
    showHolder(false, from < to, to, division);
    // Called on a change of tab only, not by show(); what the first tab needs must be set by
    // whoever opens the strip.
    onTabChanged(curCategory_);
    Game::gcCollect();
}

void RootBase::showHolder(bool isImmediate, bool fadeDirSign, int tab, std::optional<HolderArea::Division> division) {
    curCategory_ = elemInfos_.at(size_t(tab)).category;
    // 0 becomes 1 and 1 becomes 0. From here on CurHolder() is the incoming area, so the outgoing
    // one must have been hidden before.
    curHAIdx_ = 1 - curHAIdx_;
    const Infos infos = elemInfos_[size_t(tab)].getList();
    // The warning is that of the first selected entry, or null if none is selected.
    const auto selected = std::ranges::find_if(infos, [](const Info& info) { return info->isSelected; });
    warningArea_->show(selected == infos.end() ? nullptr : (*selected)->status);
    CurHolder()->show(isImmediate, fadeDirSign, infos, curCategory_, division);
    setSortLabel(*CurHolder()->createSortSaveData(curCategory_)->sortSetting);
    const bool isSortable = curCategory_ != Category::Present && curCategory_ != Category::SpSkill &&
                            curCategory_ != Category::Costume && curCategory_ != Category::Accessory;
    sortBtn_->object()->setActive(isSortable);
    // For a sortable category with an empty list the button stays in sight but cannot be pressed.
    sortBtn_->setInteractable(!infos.empty());
}

// --- order

void RootBase::setSortLabel(const SortFilterWin::SortSetting& setting) {
    sortType_->setText(Configs::getMessageStr(CurHolder()->getOrderLabel()));
    sortAscDsc_->setText(setting.directionLabel());
}

void RootBase::openSort(TexManager* texMngr) {
    const auto saved = CurHolder()->createSortSaveData(curCategory_);
    const auto sorted = engine::whileAlive(*this, [this](SortFilterWin::Body* window) {
        // The sort window can report after the strip was closed; applying its filter then would
        // undo the reset made by hide().
        if (!visible_) return;
        CurHolder()->refresh(window->getCurrentSort(), window->getCurrentFilter());
        setSortLabel(*window->getCurrentSort());
    });
    SortFilterWin::Body::create(Pages::FramePageController::WindowRoot(), texMngr, sorted, nullptr,
                                saved->filterSetting, saved->sortSetting);
}

// --- what stands around it

void Root::BGVisObj::fields(engine::Fields& f) {
    f("target", target);
    f("sprite", sprite);
    f("mat", mat);
}
void Root::BGVisObjs::fields(engine::Fields& f) { f("list", list); }

void Root::fields(engine::Fields& f) {
    RootBase::fields(f);
    f("costumeTab_", costumeTab_);
    f("armamentTab_", armamentTab_);
    f("bgVisList_", bgVisList_, 2);
    f("costView_", costView_);
    f("acsCostView_", acsCostView_);
    f("acsListView_", acsListView_);
    f("bgMode_", bgMode_);
}

void Root::setup(TexManager* texMngr) {
    RootBase::setup(texMngr);
    costView_->setup();
    acsCostView_->setup();
    acsListView_->setup(texMngr);
}

void Root::update() {
    RootBase::update();
    costView_->update();
}

void Root::setBGMode(BGMode mode) {
    // The starting mode counts as already shown: asking for it first changes nothing, so the
    // objects must stand that way from the beginning.
    if (mode == std::exchange(bgMode_, mode)) return;
    // Modes count from 1, the list from 0: Home is entry 0, Hanger entry 1.
    const size_t chosen = size_t(mode) - 1;
    // The others go off before the chosen ones come on, so an object listed under both modes ends
    // up visible.
    for (size_t i = 0; i < bgVisList_.size(); i++)
        for (const BGVisObj& part : bgVisList_[i].list)
            if (i != chosen) part.target->setActive(false);
    if (chosen >= bgVisList_.size()) return;
    for (const BGVisObj& part : bgVisList_[chosen].list) {
        part.target->setActive(true);
        // Without a sprite the object is only switched on, and its material is left alone too.
        if (!part.sprite) continue;
        auto* image = part.target->get<engine::Image>();
        if (!image) {
            Diagnostics::Error::warn("");
            continue;
        }
        image->setSprite(part.sprite.get());
        if (part.mat) image->setMaterial(part.mat.get());
    }
}

TabButton::Root* Root::showTabOnly(TabButton::Root* tab) {
    // A null tab switches both off.
    for (const auto& each : {armamentTab_, costumeTab_}) each->object()->setActive(each.get() == tab);
    return tab;
}

void Root::begin(const CharaPtr& costTarget) {
    costView_->setTarget(costTarget);
    // Forgets the character of the last opening, or onTabChanged() would bring her accessories
    // back.
    acsTarget_ = nullptr;
    acsCostView_->setTarget(nullptr);
    acsListView_->setTarget(nullptr);
}

void Root::onTabChanged(Category category) {
    const CharaPtr target = category == Category::Accessory ? acsTarget_ : nullptr;
    acsCostView_->setTarget(target);
    acsListView_->setTarget(target);
}

// --- where it stands

constexpr float AsideWidth = 720;

void Handler::fields(engine::Fields& f) { f("rootTmpl_", rootTmpl_); }

void Handler::eachUpdate() {
    const bool isAside = Pages::OnWideScreens::isWide();
    engine::RectTransform& rect = *rectTransform();
    // The anchor itself remembers the present layout, so the rectangle is set only when the window
    // turns wide or narrow.
    if (isAside == (rect.anchorMin().x == 1)) return;
    const float width = isAside ? AsideWidth : 0;
    rect.setAnchors({isAside ? 1.f : 0.f, 0}, {1, 1});
    rect.setSizeDelta({width, 0});
    // With a centred pivot, a width of 720 and an offset of -360 put the right edge on the
    // parent's. Otherwise both are 0 and the anchors stretch it over the whole parent.
    rect.setAnchoredPosition({-width / 2, 0});
}

void Handler::setup(HolderArea::TexManager* texMngr) {
    // A second call is reported and keeps the first body.
    if (body_) return Diagnostics::Error::warn("");
    body_ = engine::instantiate(rootTmpl_.get(), transform());
    body_->object()->setActive(true);
    body_->setup(texMngr);
}

}
