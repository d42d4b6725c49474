/*
 * Fills a scrolling holder with parties and keeps the arrows, the name and the dots in step with
 * the page in view. setup() must run once before show(), which rebuilds the list and starts the
 * per-frame work that hide() stops again. The index in shown_ is first given by the caller and
 * then follows the scrolling. PartyEditModule creates such a block from a prefab and has unsent
 * changes sent when it is destroyed.
 */
#include "screens/party/PartyEdit.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Diagnostics.h"
#include "screens/party/PartyEditManager.h"
#include "screens/party/PartyHolder.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/TransitionFade.h"
#include "ui/text/UITextEx.h"

namespace Pages::Frame::PartyTop {

COMPONENT(PartyEdit)
COMPONENT(PartyEditModule)

void PartyEdit::fields(engine::Fields& f) {
    f("toNextButton_", toNextButton_);
    f("toPrevButton_", toPrevButton_);
    f("holder_", holder_);
    f("name_", name_, 0);
    f("dots_", dots_, 0);
}

void PartyEdit::setup(TexClusterForImage::ManagerRoot* texManager) {
    if (isInitialized_) return Diagnostics::Error::stop("初期化処理が2回呼ばれました");
    toNextButton_->onClick.add([this] { holder_->snapPrev(false); }); // the last party stands first
    toPrevButton_->onClick.add([this] { holder_->snapNext(false); });
    holder_->setupCore(texManager);
    isInitialized_ = true;
}

void PartyEdit::show(const Show& what, bool isImmediate, bool fadeDirSign) {
    if (!isInitialized_) return Diagnostics::Error::stop("未初期化です");
    shown_ = what;
    setupList();
    showCore(isImmediate, fadeDirSign, 0);
    active_ = true;
}

void PartyEdit::hide(bool isImmediate, bool fadeDirSign) {
    InPageBlockBase::hide(isImmediate, fadeDirSign);
    active_ = false;
}

void PartyEdit::setupList() {
    const int count = PartyEditManager::PartySetting().getPartyCount(shown_.partyType);
    const auto push = [this](int index) {
        holder_->push(std::make_shared<PartyHolder::ElemInfo>(shown_.partyType, index, shown_.isFullScreen));
    };
    // show() may be called again with other parties, so the old pages go first, or they would stay
    // beside the new ones.
    holder_->removeAll();
    if (!shown_.isChangablePartyIdx) return push(shown_.partyIdx);
    for (int i = 0; i < count; ++i) push(i);
    // The scroll position runs backwards: party 0 is at 1 and the last one at 0. With five
    // parties, index 1 gives 1 - 1/4 = 0.75. The max() avoids dividing by zero when there is a
    // single party.
    holder_->resetViewPos(1 - float(shown_.partyIdx) / float(std::max(1, count - 1)));
}

void PartyEdit::eachUpdate() {
    if (active_) {
        // Scrolling changes the page without calling this class, so the index is read back from
        // the holder. With no current page the former index stays.
        if (const auto page = holder_->CurrentPageInfo()) {
            shown_.partyIdx = page->partyIdx;
            PartyEditManager::Instance()->showingNormalPartyIdx = page->partyIdx;
        }
        InPageBlockBase::eachUpdate();
        showNumber();
    }
    // With one party, last is 0 and equals the index, so both arrows are hidden.
    const int last = PartyEditManager::PartySetting().getPartyCount(shown_.partyType) - 1;
    toNextButton_->object()->setActive(shown_.isChangablePartyIdx && shown_.partyIdx != last);
    toPrevButton_->object()->setActive(shown_.isChangablePartyIdx && shown_.partyIdx != 0);
}

void PartyEdit::showNumber() {
    // The exchange stores the new index and returns the old one, so text and dots are touched only
    // on a change. namedIdx_ starts at -1, which makes the first call get through. Index 2 is
    // written as 3.
    if (std::exchange(namedIdx_, shown_.partyIdx) == shown_.partyIdx) return;
    if (name_) name_->setText(base::format(Configs::getMessageStr("P_PARTYTOP_MSG_PARTY"), shown_.partyIdx + 1));
    for (size_t i = 0; i < dots_.size(); ++i) dots_[i]->setActive(int(i) == shown_.partyIdx);
}

// --- the module

void PartyEditModule::fields(engine::Fields& f) {
    f("partyEditPrefab_", partyEditPrefab_);
    f("partyBlocksRoot_", partyBlocksRoot_);
}

void PartyEditModule::setup(TexClusterForImage::ManagerRoot* texClusterManager, const PartyEdit::Show& what) {
    Common::UniversalFader::TransitionFade::openUnivFade();
    partyBlock_ = engine::instantiate(partyEditPrefab_.get(), partyBlocksRoot_.get());
    // Has to come before show(), which stops with an error on a block that isn't set up.
    partyBlock_->setup(texClusterManager);
    partyBlock_->show(what, true, true);
}

// After PartyEditManager::close() this sends nothing more, since refresh() forgets the party once
// it is dealt with.
void PartyEditModule::destroyed() { PartyEditManager::Instance()->refresh(); }

}
