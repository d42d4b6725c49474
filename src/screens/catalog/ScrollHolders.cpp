/*
 * Builds the catalog's chained lists and keeps their entries in step.
 * ScrollHoldersRootHandler::setup() makes a ScrollHoldersRoot from its template, which drops the
 * lists it has no body for and links the rest from panels to icons to folders. Each accepted entry
 * goes into the panel and icon lists and, through addToFolder(), into a record in infosEachFld_,
 * whose folder is listed once. A tapped folder hands its entries to FoldersHolder, which shows
 * them over the list until it is hidden. Setup has to come before any push, because it decides
 * which lists exist.
 */
#include "screens/catalog/ScrollHolders.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animator.h"
#include "screens/catalog/Gear.h"
#include "screens/catalog/detail/AcsCosDetailWin.h"
#include "screens/catalog/detail/ArmamentDetailWin.h"
#include "screens/catalog/detail/CharaDetailWin.h"
#include "screens/shop/ItemWin.h"
#include "sound/Player.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "ui/controls/UIFlipButton.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/pages/FramePageController.h"
#include "ui/windows/FullscreenWindow.h"
#include "user/Chara.h"

namespace Common::CatalogHolder {

COMPONENT(ScrollHolderDtl)
COMPONENT(ScrollHolderSmpl)
COMPONENT(ScrollHolderFld)
COMPONENT(FoldersHolder)
COMPONENT(ScrollHoldersRoot)
COMPONENT(ScrollHoldersRootHandler)

using base::Hash;
using Category = CatalogTableAccessor::Category;

// --- one look

template <class InfoT, class ElemT>
void ScrollHolderBase<InfoT, ElemT>::setupCore(const HolderSetup& setup, const HolderBodyInfo<ElemT>& body,
                                               OnTapped onTapped, float elementWidth) {
    using PageLayout::BaseHolders::HoldingModeType;
    // Stored before the base setup, because the overrides for scrollbar, save name and width
    // answer from these two members.
    setup_ = setup;
    elementWidth_ = elementWidth;
    // A list with a successor may go one entry per line beyond its own maxLC: 6 becomes 7, while
    // the last list of the chain stops at 6.
    Base::setupCore({.texMngr = setup.texMngr,
                     .elementPrefab = body.elemTmpl,
                     .scrollDirection = setup.scrollDirection,
                     .pivot = setup.pivot,
                     .blankElementAlign = Holder::BlanckElementAlignType::BottomXBottomY,
                     .defaultElemLocalScale = body.defaultScale,
                     .defaultElementWidth = 0,
                     .defaultLineCount = body.defaultLC,
                     .maxLineCount = float(setup.holderChainNext ? body.maxLC + 1 : body.maxLC),
                     .minLineCount = float(body.minLC),
                     .holdingMode = IsEnableToPush() ? HoldingModeType::Select : HoldingModeType::NoChange,
                     .slidableDirection = SlidableDirectionType::BothUpDown,
                     .onShortTapped = std::move(onTapped),
                     .ptrInChkr = setup.ptrInChkr,
                     .holderChainNext = setup.holderChainNext});
}

template <class InfoT, class ElemT>
bool ScrollHolderBase<InfoT, ElemT>::ShowNewMark() const {
    // The parent is asked on every call, so a change there shows without a new setup. It is a
    // plain pointer and has to outlive this list.
    return setup_.parent && setup_.parent->ShowNewMark();
}
template <class InfoT, class ElemT>
bool ScrollHolderBase<InfoT, ElemT>::FadeEdge() const {
    return setup_.parent && setup_.parent->FadeEdge();
}
template <class InfoT, class ElemT>
ElemAttachment* ScrollHolderBase<InfoT, ElemT>::ElemAttachment() const {
    return setup_.parent ? setup_.parent->ElemAttachment() : nullptr;
}

template <class InfoT, class ElemT>
void ScrollHolderBase<InfoT, ElemT>::refreshParam() {
    // Entries without a visible row are passed over. The this-> is needed because the base class
    // depends on a template parameter.
    for (auto* each = this->firstElemData(); each; each = each->NextElem())
        if (each->IsVisible() && each->ElemObj()) static_cast<ElemT*>(each->ElemObj())->refreshParam();
}

template <class InfoT, class ElemT>
void ScrollHolderBase<InfoT, ElemT>::onHolding(const InputSystem::FingerInput::DraggedParam& param,
                                               InnerElemData* elem) {
    // Folders never get an onHolded_, so a hold on one of them goes to the base list, as does
    // every hold event but the first completed one.
    if (!elem || !onHolded_ || !param.isCompHoldFirst) return Base::onHolding(param, elem);
    // The window opens between here and the redraw. The Ref tells whether the row still exists by
    // then, and the shared pointer keeps the entry alive.
    const engine::Ref<ElemT> row(static_cast<ElemT*>(elem->ElemObj()));
    const Info info = Base::infoOf(elem);
    this->haltControl();
    onHolded_(info);
    // Decided at compile time: markSeen() is applied to catalog entries, and for folders the call
    // isn't instantiated.
    if constexpr (std::is_same_v<InfoT, ElemInfo>)
        if (row && markSeen(this, *info)) row->refreshParam();
}

constexpr float DetailWidth = 113, IconWidth = 132, FolderWidth = 138;

void ScrollHolderDtl::setup(const HolderSetup& setup, const HolderBodyInfo<ElemDtl>& body, OnTapped onTapped,
                            OnTapped onHolded) {
    onHolded_ = std::move(onHolded);
    setupCore(setup, body, std::move(onTapped), DetailWidth);
}
void ScrollHolderSmpl::setup(const HolderSetup& setup, const HolderBodyInfo<ElemSmpl>& body, OnTapped onTapped,
                             OnTapped onHolded) {
    onHolded_ = std::move(onHolded);
    setupCore(setup, body, std::move(onTapped), IconWidth);
}
void ScrollHolderFld::setup(const HolderSetup& setup, const HolderBodyInfo<ElemFld>& body, OnTapped onTapped) {
    setupCore(setup, body, std::move(onTapped), FolderWidth);
}

// The template's bodies stand in this file, so other files can link only the pairs named here. A
// new kind of list needs its own line.
template class ScrollHolderBase<ElemInfo, ElemDtl>;
template class ScrollHolderBase<ElemInfo, ElemSmpl>;
template class ScrollHolderBase<ElemInfoFld, ElemFld>;

// --- an open folder

void FoldersHolder::fields(engine::Fields& f) {
    f("holderPIC_", holderPIC_);
    f("holder_", holder_);
    f("scrollbar_", scrollbar_);
    f("isToggleVisScrollbarHandleOnly_", isToggleVisScrollbarHandleOnly_);
    f("bgPIC_", bgPIC_);
    f("closeBtn_", closeBtn_);
    f("anim_", anim_, "Visible?: Visible, Hidden");
}

void FoldersHolder::setup(TexManager* texMngr, const engine::Ref<ElemSmpl>& elemTmpl, float defaultScale,
                          OnTapped onTapped, OnTapped onHolded, ScrollHoldersRoot* parent) {
    // The inner braces fill HolderBodyInfo by position: template, scale, defaultLC 1, maxLC 0,
    // minLC 999. No holderChainNext is given, so a pinch doesn't lead from here to another list,
    // and no saveName, so the line count isn't kept.
    holder_->setup({.texMngr = texMngr,
                    .parent = parent,
                    .scrollbar = scrollbar_,
                    .isToggleVisScrollbarHandleOnly = isToggleVisScrollbarHandleOnly_,
                    .ptrInChkr = holderPIC_,
                    .scrollDirection = Holder::ScrollDirectionType::Horizontal,
                    .pivot = Holder::PivotType::Center},
                   {elemTmpl, defaultScale, 1, 0, 999}, std::move(onTapped), std::move(onHolded));
    // Every call of setup() adds another handler, so it is meant to run once for each object.
    closeBtn_->onClick.add([this] { hide(); });
}

// Entries of the folder opened before are cleared first. push() then sorts by falling sortPriority
// whatever the order in infos: 1, 3, 2 is shown as 3, 2, 1, and equal ones keep their order.
void FoldersHolder::show(const std::vector<std::shared_ptr<ElemInfo>>& infos) {
    holder_->removeAll();
    for (const auto& info : infos) holder_->push(info);
    visible_ = true;
}

void FoldersHolder::update(float) {
    // The input is fed while the folder is closed too, so that its state is current when one
    // opens. Without bgPIC_ the pointer counts as outside.
    fInput_.update(bgPIC_ && bgPIC_->IsPointerInside());
    if (visible_ && fInput_.IsLastTapped && fInput_.LastTappedParam.isShortTap) {
        ::Sound::Player::playSE("button_close");
        hide();
    }
    // show() and hide() only set visible_; the animator learns of it here, on the next update.
    if (anim_) anim_->setFlag("Visible", visible_);
}

// --- all of them

void ScrollHoldersRoot::fields(engine::Fields& f) {
    f("holderDtl_", holderDtl_);
    f("holderSmpl_", holderSmpl_);
    f("holderFld_", holderFld_);
    f("showNewMark_", showNewMark_);
    f("fadeEdge_", fadeEdge_);
    f("ptrInChkr_", ptrInChkr_);
    f("scrollbar_", scrollbar_);
    f("isToggleVisScrollbarHandleOnly_", isToggleVisScrollbarHandleOnly_);
    f("foldersHolder_", foldersHolder_);
}

// Destroys the object at once and clears the reference, so that the later tests for a missing list
// see it as gone.
template <class T>
static void drop(engine::Ref<T>& part) {
    if (part) engine::destroyNow(part->object());
    part = nullptr;
}

void ScrollHoldersRoot::setup(TexManager* texMngr, const engine::Ref<CatalogHolder::ElemAttachment>& elemAtc,
                              OnTapped onTapped, const Bodies& bodies, const std::string& saveName) {
    texMngr_ = texMngr;
    elemAtc_ = elemAtc;
    onTapped_ = onTapped;
    // Dropping comes before the chain is built, so no list gets a removed one as its successor.
    // From here on a list that exists has its body, which is why *bodies.dtl and the others can be
    // read without a further test.
    if (!bodies.dtl) drop(holderDtl_);
    if (!bodies.smpl) drop(holderSmpl_);
    if (!bodies.fld) drop(holderFld_), drop(foldersHolder_);

    // An empty name stays empty, so that nothing is kept; otherwise each list gets a name of its
    // own, such as "gear" becoming "gear_Dtl", "gear_Smpl" and "gear_Fld".
    const auto named = [&](const char* part) { return saveName.empty() ? "" : saveName + part; };
    const auto look = [&](const char* part, Holder* next) {
        return HolderSetup{.texMngr = texMngr,
                           .parent = this,
                           .scrollbar = scrollbar_,
                           .isToggleVisScrollbarHandleOnly = isToggleVisScrollbarHandleOnly_,
                           .ptrInChkr = ptrInChkr_,
                           .holderChainNext = next,
                           .saveName = named(part)};
    };
    // Captures only the texture manager, not this root, as showElemDetailWin() is static.
    const OnTapped onHolded = [texMngr](const Info& info) { showElemDetailWin(texMngr, info); };
    Holder* folders = holderFld_.get();
    if (holderDtl_) {
        // Without icons the panels lead straight to the folders; without folders too, the chain
        // ends here with null.
        Holder* next = holderSmpl_ ? static_cast<Holder*>(holderSmpl_.get()) : folders;
        holderDtl_->setup(look("_Dtl", next), *bodies.dtl, onTapped, onHolded);
    }
    if (holderSmpl_) holderSmpl_->setup(look("_Smpl", folders), *bodies.smpl, onTapped, onHolded);
    if (!holderFld_) return;
    holderFld_->setup(look("_Fld", nullptr), *bodies.fld, [this](const InfoFld& folder) { onFolderTapped(folder); });
    // An open folder shows its entries as icons, so it borrows the row template and scale of the
    // icon list.
    if (foldersHolder_ && bodies.smpl)
        foldersHolder_->setup(texMngr, bodies.smpl->elemTmpl, bodies.smpl->defaultScale, onTapped, onHolded, this);
}

// --- entries

void ScrollHoldersRoot::push(const Info& info) {
    if (!info->isAccepted()) return;
    if (holderDtl_) holderDtl_->push(info);
    if (holderSmpl_) holderSmpl_->push(info);
    // addToFolder() returns a folder only when this entry opened it. For further entries of the
    // same actress it returns null, and the folder isn't listed twice.
    if (const InfoFld folder = addToFolder(info)) holderFld_->push(folder);
}

// sort orders the single entries and sortFld the folders. The lists call them without a test once
// they hold something to compare with, so both must be set.
void ScrollHoldersRoot::push(const Info& info, bool isAsc, const SortFunc& sort, const SortFldFunc& sortFld) {
    if (!info->isAccepted()) return;
    if (holderDtl_) holderDtl_->push(info, isAsc, sort);
    if (holderSmpl_) holderSmpl_->push(info, isAsc, sort);
    if (const InfoFld folder = addToFolder(info)) holderFld_->push(folder, isAsc, sortFld);
}

void ScrollHoldersRoot::pushAll(const std::vector<Info>& infos, bool isAsc, const SortFldFunc& sortFld) {
    std::vector<Info> known;
    // Filtered once for all lists, so that they agree on which entries exist.
    std::ranges::copy_if(infos, std::back_inserter(known), [](const Info& info) { return info->isAccepted(); });
    if (holderDtl_) holderDtl_->pushAll(known);
    if (holderSmpl_) holderSmpl_->pushAll(known);
    // Panels and icons keep the given order, but folders are placed one at a time: by sortFld, or
    // by falling sortPriority if there is none. A folder takes its place when its first entry
    // comes.
    for (const Info& info : known)
        if (const InfoFld folder = addToFolder(info)) {
            if (sortFld)
                holderFld_->push(folder, isAsc, sortFld);
            else
                holderFld_->push(folder);
        }
}

// Gives the key under which an entry is filed. Characters of the same actress share her id and so
// one folder, entries with an empty id share the empty key, and any other category is reported as
// an error.
static Hash folderOf(const ElemInfo& info) {
    if (info.id == Hash()) return {};
    if (info.category == Category::Character)
        return Hash(Singleton<Chara_BaseTableAccessor>::Instance()->getActressId(info.id));
    Diagnostics::Error::stop("invalid category:" + std::to_string(int(info.category)));
    return {};
}

ScrollHoldersRoot::InfoFld ScrollHoldersRoot::addToFolder(const Info& info) {
    if (!holderFld_) return nullptr;
    const Hash key = folderOf(*info);
    // Creates an empty record for a new key; a missing infoFld below is what marks it as new.
    FldInfoData& folder = infosEachFld_[key];
    folder.infos.push_back(info);
    if (folder.infoFld) {
        // One member in the party is enough to mark the folder: false, then true, gives true.
        folder.infoFld->IsInParty |= info->IsInParty;
        return nullptr;
    }
    // onFolderTapped() finds the record by the folder's id, so the id set here has to equal key.
    folder.infoFld = ElemInfoFld::createForActress(key);
    folder.infoFld->IsInParty = info->IsInParty;
    return folder.infoFld;
}

void ScrollHoldersRoot::remove(const Info& info) {
    if (holderDtl_) holderDtl_->remove(info);
    if (holderSmpl_) holderSmpl_->remove(info);
    if (!holderFld_) return;
    // The open folder may be showing the entry that goes, so it is closed first.
    if (foldersHolder_) foldersHolder_->hide();
    // Uses find() rather than [], which would leave an empty record behind for an unknown key.
    const auto found = infosEachFld_.find(folderOf(*info));
    if (found == infosEachFld_.end())
        return Diagnostics::Error::stop("that info is not found:id=" + std::to_string(info->id.value));
    // Compares shared pointers, so the caller has to pass the very object that was pushed, not an
    // equal copy.
    std::erase(found->second.infos, info);
    if (!found->second.infos.empty()) return;
    // The folder leaves with its last entry. The list comes first, because the record holds the
    // pointer by which the folder is removed.
    holderFld_->remove(found->second.infoFld);
    infosEachFld_.erase(found);
}

void ScrollHoldersRoot::removeAll() {
    if (holderDtl_) holderDtl_->removeAll();
    if (holderSmpl_) holderSmpl_->removeAll();
    if (holderFld_) holderFld_->removeAll();
    // Has to go along with the folder list: addToFolder() would take a record left here for a
    // listed folder, and it would not appear again.
    infosEachFld_.clear();
    if (foldersHolder_) foldersHolder_->hide();
}

void ScrollHoldersRoot::refreshParam() {
    if (holderDtl_) holderDtl_->refreshParam();
    if (holderSmpl_) holderSmpl_->refreshParam();
    if (holderFld_) holderFld_->refreshParam();
    if (foldersHolder_) foldersHolder_->refreshParam();
}

// Opens a folder, except the one with the empty id: there the first entry goes straight to the
// page's tap handler.
void ScrollHoldersRoot::onFolderTapped(const InfoFld& folder) {
    const auto found = infosEachFld_.find(folder->id);
    if (found == infosEachFld_.end() || found->second.infos.empty()) return;
    if (folder->id == Hash()) { // stands for the entry itself
        const Info first = found->second.infos.front();
        // Handler and entry are both copies, so the handler may empty or destroy this list while
        // it runs.
        if (const auto told = onTapped_) told(first);
        return;
    }
    ::Sound::Player::playSE("button_positive");
    if (foldersHolder_) foldersHolder_->show(found->second.infos);
}

// --- the view

Holder* ScrollHoldersRoot::ValidHolder() const {
    // Any list of the chain can name the one now in use, so the first that exists is asked. The
    // casts give the branches one common type. Null if setup left no list.
    const Holder* any = holderSmpl_  ? static_cast<Holder*>(holderSmpl_.get())
                        : holderDtl_ ? static_cast<Holder*>(holderDtl_.get())
                                     : static_cast<Holder*>(holderFld_.get());
    return any ? any->getValidChainHolder() : nullptr;
}

int ScrollHoldersRoot::ValidHolderIdx() const {
    const Holder* valid = ValidHolder();
    // With no list at all, null equals the missing panel list and the result is 0.
    return valid == holderDtl_.get() ? 0 : valid == holderSmpl_.get() ? 1 : 2;
}

void ScrollHoldersRoot::setValidHolder(int holderIdx) {
    Holder* const all[] = {holderDtl_.get(), holderSmpl_.get(), holderFld_.get()};
    // An index outside 0 to 2 is an error, while a valid index whose list was dropped does
    // nothing.
    if (holderIdx < 0 || holderIdx > 2) return Diagnostics::Error::stop("invalid holderIdx");
    if (all[holderIdx]) all[holderIdx]->setThisValidHolder();
}

void ScrollHoldersRoot::resetViewPos(float posRate) {
    if (Holder* valid = ValidHolder()) valid->resetViewPos(posRate);
}

std::vector<ScrollHoldersRoot::Info> ScrollHoldersRoot::Elements() const {
    // Panels and icons get the same entries, so either can answer. With folders alone the result
    // is empty, as that list holds folders and not entries.
    if (holderSmpl_) return holderSmpl_->Elements();
    if (holderDtl_) return holderDtl_->Elements();
    return {};
}

int ScrollHoldersRoot::ElemNum() const {
    return holderSmpl_ ? holderSmpl_->ElemNum() : holderDtl_ ? holderDtl_->ElemNum() : 0;
}

void ScrollHoldersRoot::eachUpdate() {
    if (!foldersHolder_) return;
    // What lies below an open folder takes no tap, nor the one that closes it.
    if (foldersHolder_->IsVisible() && ptrInChkr_) ptrInChkr_->forceBlind4BugUI(2);
    // Must follow the blinding above: update() may hide the folder on the closing tap, and
    // IsVisible() would then be false too early for the list below to be shielded.
    foldersHolder_->update(Timer::Statics::fixedDeltaT(2, false));
}

// --- details

void ScrollHoldersRoot::showElemDetailWin(TexManager* texMngr, const Info& info) {
    if (info->id == Hash()) return;
    engine::RectTransform* parent = nullptr;
    // The window goes beside the first full-screen frame, under the same parent. If there is no
    // frame, or it has no parent, the page controller's window root is used.
    if (const auto& frames = FullscreenWindow::RootFrame::AllRoots(); !frames.empty())
        if (engine::Transform* above = frames.front()->transform()->parent()) parent = above->object()->rect();
    if (!parent) parent = Pages::FramePageController::WindowRoot();

    // Derived from the id, not read from info->category. A category that has no case below ends in
    // the error, so a new one needs its own.
    const Category category = CatalogTableAccessor::categoryOf(info->id);
    switch (category) {
    case Category::Resource:
    case Category::ExResource:
    case Category::UpgItem:
    case Category::Memoca:
    case Category::Present:
    case Category::ExpPresent:
    case Category::RecycleOpt:
    case Category::Cube:
    case Category::Title:
    case Category::Consume:
    case Category::Event:
    case Category::ExpTicket:
    case Category::Ticket:
    case Category::FestaPt: ItemWin::ItemDetailWindow::create(parent, texMngr, info->CatId(), nullptr); return;
    case Category::Material: ItemWin::MaterialDetailWindow::create(parent, texMngr, info->id, nullptr); return;
    case Category::Character:
        // Without character data no window opens, and that is no error.
        if (info->charaData) DetailWin::Chara::Body::create(parent, info->charaData, nullptr, true);
        return;
    case Category::WeaponS:
    case Category::WeaponL:
    case Category::EquipA:
    case Category::EquipL:
        // If the entry carries an actual piece, the window shows that one; otherwise it is built
        // from the id alone.
        if (const auto piece = std::dynamic_pointer_cast<UserData::Arma>(info->data))
            DetailWin::Armament::Body::create(parent, piece, nullptr);
        else
            DetailWin::Armament::Body::create(parent, info->id, {}, nullptr);
        return;
    case Category::Costume:
    case Category::Accessory: DetailWin::AcsCos::Body::create(parent, texMngr, info->id, nullptr); return;
    default: Diagnostics::Error::stop("invalid category:" + std::to_string(int(category)));
    }
}

// --- where it stands

void ScrollHoldersRootHandler::fields(engine::Fields& f) {
    f("bodyTmpl_", bodyTmpl_);
    f("holderDtlInfo_", holderDtlInfo_);
    f("holderSmplInfo_", holderSmplInfo_);
    f("holderFldInfo_", holderFldInfo_);
    f("elemAtc_", elemAtc_);
    f("saveName_", saveName_);
}

void ScrollHoldersRootHandler::setup(TexManager* texMngr, ScrollHoldersRoot::OnTapped onTapped, bool useFolder) {
    // A copy is placed under this object and switched on before its setup, in case the template
    // itself is inactive.
    body_ = engine::instantiate(bodyTmpl_.get(), transform());
    body_->object()->setActive(true);
    // The bodies go by position: panels, icons, folders. A folder list needs both useFolder and
    // its own useThis; an empty body makes the root drop that list.
    body_->setup(texMngr, elemAtc_, std::move(onTapped),
                 {holderDtlInfo_.getSHRHInfo(), holderSmplInfo_.getSHRHInfo(),
                  useFolder ? holderFldInfo_.getSHRHInfo() : std::nullopt},
                 saveName_);
}

}
