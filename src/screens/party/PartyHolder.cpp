#include "screens/party/PartyHolder.h"
#include "app/Configs.h"
#include "app/OptionParameters.h"
#include "engine/widgets/Canvas.h"
#include "screens/party/DragMove.h"
#include "screens/party/ElemMember.h"
#include "screens/party/PartyEditManager.h"
#include "screens/party/SuggestConfirmWin.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/pages/FramePageController.h"
#include "ui/windows/FullscreenWindow.h"
#include "ui/windows/Snackbar.h"
#include "ui/windows/Toast.h"
#include "user/Unit.h"

namespace Pages::Frame::PartyTop::PartyHolder {

COMPONENT(Elem)
COMPONENT(ScrollHolder)

void Elem::fields(engine::Fields& f) {
    ElementBase::fields(f);
    f("tanspRoot_", tanspRoot_);
    f("memberBase_", memberBase_);
    f("elemPrefab_", elemPrefab_);
    f("allSuggestBtn_", allSuggestBtn_);
    f("suggestBtns_", suggestBtns_);
    f("suggestBtn_", suggestBtn_, MEMBER_MAX);
    f("suggestConfirmPrefab_", suggestConfirmPrefab_);
}

void Elem::firstInitialize(TexClusterForImage::ManagerRoot* manager) {
    ElementBase::firstInitialize(manager);
    setupDrag();
    for (int i = 0; i < MEMBER_MAX; ++i) {
        ElemMember* member = engine::instantiate(elemPrefab_.get(), memberBase_.get());
        member->object()->setActive(true);
        member->transform()->setLocal({float(-342 + 220 * i), 0, 0}, {}, engine::Vector3::one());
        member->firstInitialize(manager, this);
        dragManager_->addSlot(member->DragMove());
        elemMember_.emplace_back(member);
    }
    const auto options = Singleton<Config::OptionParameters>::Instance();
    const bool isAllSuggest = options->SuggestTarget.value() == 0;
    isContainOtherEquipping_ = options->IsSuggestSearchInEquip.value();
    isViewSuggestWin_ = options->IsSuggestConfirm.value();
    allSuggestBtn_->object()->setActive(isAllSuggest);
    suggestBtns_->setActive(!isAllSuggest);
    for (size_t i = 0; i < suggestBtn_.size(); ++i)
        suggestBtn_[i]->onClick.add([this, i] {
            Members only{};
            only[i] = true;
            onClickSuggestBtn(only);
        });
    allSuggestBtn_->onClick.add([this] { onClickSuggestBtn({true, true, true}); });
}

void Elem::destroyed() {
    if (suggestion_) endSuggestion(false); // nobody could answer any more
    elemMember_.clear();
    oldMember_ = {};
}

void Elem::setPotisionVisRate(float rate) {
    ElementBase::setPotisionVisRate(rate);
    tanspRoot_->setAlpha(rate);
    tanspRoot_->setTakesHits(rate > 0.5f); // wide windows have room for the next one, which isn't seen
}

void Elem::update(float dt) {
    ElementBase::update(dt);
    for (const auto& member : elemMember_) member->update();
    const auto isHeld = [](const auto& button) { return button->IsHolded(); };
    if (Parent() && (isHeld(allSuggestBtn_) || std::ranges::any_of(suggestBtn_, isHeld))) Parent()->haltControl();
}

// --- who is shown

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Sub::UI::FastScrollHolder::Entry& info) {
    ElementBase::reset(parent, info);
    partyIdx_ = Info()->partyIdx;
    for (size_t i = 0; i < elemMember_.size(); ++i) refreshMember(i, partyIdx_);
    oldMemberUpdate();
}

void Elem::refreshMember(size_t at, int partyIdx) {
    elemMember_[at]->reset(partyIdx, int(at), Info() && Info()->isFullScreen);
    suggestBtn_[at]->object()->setActive(!!elemMember_[at]->CharaData());
}

void Elem::oldMemberUpdate() {
    for (size_t i = 0; i < elemMember_.size(); ++i) oldMember_[i] = elemMember_[i]->CharaData();
}

bool Elem::needMemberRefresh(size_t at) const {
    const CharaPtr now = elemMember_[at]->CharaData();
    return !now || !oldMember_[at] || now->Id() != oldMember_[at]->Id();
}

void Elem::refresh(int partyIdx) {
    for (size_t i = 0; i < elemMember_.size(); ++i) {
        if (!needMemberRefresh(i)) continue;
        elemMember_[i]->resetBtnAnim();
        refreshMember(i, partyIdx);
    }
    oldMemberUpdate();
}

// --- members who change places

void Elem::setupDrag() {
    dragManager_ = get<DragMoveManager>();
    dragManager_->setup(nullptr);
    const auto memberOf = [](auto* thing) { return thing ? thing->Target()->template get<ElemMember>() : nullptr; };
    dragManager_->DragCheckCallback = [memberOf](auto* current) {
        const ElemMember* member = memberOf(current);
        return !member || member->CharaData();
    };
    dragManager_->ExchangeCheckCallback = [memberOf](DragMoveObject* current, DragMoveObject* target) {
        const ElemMember* other = memberOf(target);
        return memberOf(current) && other && other->CharaData() && !target->IsMove();
    };
    dragManager_->DragEndCallback = [this](auto*) { updateSlotContents(); };
}

void Elem::updateSlotContents() {
    elemMember_.clear();
    for (auto* thing : dragManager_->AllElemBase()) elemMember_.emplace_back(thing->Target()->get<ElemMember>());
    for (size_t i = 0; i < elemMember_.size(); ++i) elemMember_[i]->saveMember(partyIdx_, int(i));
    for (size_t i = 0; i < elemMember_.size(); ++i) refreshMember(i, partyIdx_);
    oldMemberUpdate();
}

// --- what they could wear

void Elem::onClickSuggestBtn(const Members& changeEquipment) {
    if (suggestion_) return;
    std::array<CharaPtr, MEMBER_MAX> members;
    for (size_t i = 0; i < elemMember_.size(); ++i)
        if (changeEquipment[i]) members[i] = elemMember_[i]->CharaData();
    suggestion_.emplace(members, isContainOtherEquipping_);
    for (size_t i = 0; i < elemMember_.size(); ++i) {
        if (!members[i]) continue;
        elemMember_[i]->showRaised(suggestion_->members()[i].isRaised);
        for (size_t slot = 0; slot < Common::Gear::Slots.size(); ++slot)
            elemMember_[i]->showFormerOwner(slot, suggestion_->formerOwner(i, slot));
    }
    const auto& windows = Common::FullscreenWindow::RootFrame::AllRoots();
    engine::Transform* parent =
        Info()->isFullScreen && !windows.empty() ? windows.front()->transform() : FramePageController::WindowRoot();
    confirmWin_ = engine::instantiate(suggestConfirmPrefab_.get(), parent);
    confirmWin_->setup([this] { endSuggestion(true); }, [this] { endSuggestion(false); });
    confirmWin_->show(isViewSuggestWin_, suggestion_->isOtherEquipping(), suggestion_->seriesChange());
}

void Elem::endSuggestion(bool isAccepted) {
    if (!suggestion_) return; // the answer has been given
    const Suggestion suggestion = *std::exchange(suggestion_, std::nullopt);
    for (const auto& member : elemMember_)
        if (member) member->hideMarks();
    if (isAccepted)
        suggestion.send();
    else
        suggestion.undo();
    if (const auto window = std::exchange(confirmWin_, nullptr)) {
        // The window outlives a row that goes meanwhile.
        window->hide().take(1).bindTo(*window).subscribe([window](engine::Unit) { engine::destroy(window->object()); });
    }
    if (!isAccepted) return;
    std::string text = Configs::getMessageStr("P_PARTYTOP_MSG_SUGGEST_DONE");
    if (suggestion.isOtherEquipping()) text += "\n" + Configs::getMessageStr("P_PARTYTOP_MSG_SUGGEST_DONE_OTHER_OFF");
    Common::Toast::Root::show(Common::Toast::Mode::Normal, text, false);
    if (suggestion.seriesChange() != SeriesChange::None)
        Common::Snackbar::Root::show(Configs::getMessageStr("SYSTEM_MSG_ARMA_SERIES_CHANGED"), false);
}

// --- all parties

void ScrollHolder::fields(engine::Fields& f) {
    HolderBase::fields(f);
    f("elementPrefab_", elementPrefab_);
}

void ScrollHolder::setupCore(TexClusterForImage::ManagerRoot* texClusterManager) {
    HolderBase::setupCore(texClusterManager, elementPrefab_.get());
}

void ScrollHolder::push(const Info& info) {
    auto* next = firstElemData();
    while (next && infoOf(next)->partyIdx >= info->partyIdx) next = next->NextElem();
    pushAfter(next ? next->PrevElem() : lastElemData(), info);
}

}
