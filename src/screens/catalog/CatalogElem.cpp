/*
 * Fills the rows of catalog lists and keeps their marks (new, in party, worn by whom) in step with
 * the entry. A row is given its entry in reset, which also finds out through ListLook how its list
 * wants it to look; taps clear the new mark, and onFreed takes the wearer's icon away. Elem
 * switches between an icon and a panel, ElemSmpl is an icon only, ElemDtl puts that icon on a
 * panel, and ElemFld shows a name.
 */
#include "screens/catalog/CatalogElem.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "engine/widgets/Canvas.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "ui/text/UITextEx.h"
#include "user/UserStatus.h"

namespace Common::CatalogHolder {

COMPONENT(ElemAttachment)
COMPONENT(Elem)
COMPONENT(ElemSmpl)
COMPONENT(ElemDtl)
COMPONENT(ElemFld)

using base::Hash;
using InputSystem::FingerInput;
using Sub::UI::FastScrollHolder::HolderBase;

static void show(const engine::Ref<engine::Object>& part, bool visible) {
    if (part) part->setActive(visible);
}

// --- marks

void ElemMarks::fields(engine::Fields& f) {
    f("InPartyLbl_", InPartyLbl_);
    f("equCharaIcon_", equCharaIcon_);
    f("rootCG_", rootCG_);
}

// Both marks go behind their siblings in order, the icon after the label. The icon also gets its
// texture manager here, before showWearer asks it for a picture.
void ElemMarks::bringToFront(TexManager* texMngr) {
    if (InPartyLbl_) InPartyLbl_->transform()->setLast();
    if (!equCharaIcon_) return;
    equCharaIcon_->transform()->setLast();
    equCharaIcon_->setup(texMngr);
}

void ElemMarks::showParty(bool isInParty) { show(InPartyLbl_, isInParty); }

// The icon's object follows only whether somebody wears the piece; visible decides just about the
// picture. An empty id switches the object off.
void ElemMarks::showWearer(Hash chara, bool visible) {
    if (!equCharaIcon_) return;
    const bool isWorn = chara != Hash();
    equCharaIcon_->object()->setActive(isWorn);
    const std::string icon = isWorn ? Singleton<Chara_BaseTableAccessor>::Instance()->getMiniIcon(chara) : "";
    PageLayout::BaseHolders::ElemCore::setVisibleImageCore(*equCharaIcon_, icon, icon, visible && isWorn);
}

// The share is eased, so a row is mostly opaque early on: a rate of 0 gives 0, 0.5 gives 0.75 and
// 1 gives 1. Without a list, or in one that doesn't fade, the row is fully opaque.
void ElemMarks::showShare(const ListLook* list, float rate) {
    if (rootCG_) rootCG_->setAlpha(list && list->FadeEdge() ? 1 - (rate - 1) * (rate - 1) : 1);
}

bool isMarkedNew(const ListLook* list, const ElemInfo& info) {
    return info.id != Hash() && list && list->ShowNewMark() && UserStatus::Instance()->newMarkData.isNew(info.CatId());
}

// Asks isMarkedNew first, so a list without new marks doesn't use them up for other lists.
bool markSeen(const ListLook* list, const ElemInfo& info) {
    return isMarkedNew(list, info) && UserStatus::Instance()->newMarkData.setOld(info.CatId());
}

void ElemAttachment::reset(Elem* parent, const std::shared_ptr<ElemInfo>& info) {
    parent_ = parent;
    info_ = info;
}

// --- a row with two looks

void Elem::fields(engine::Fields& f) {
    PageLayout::BaseHolders::Elem<ElemInfo>::fields(f);
    marks_.fields(f);
    f("defRoot_", defRoot_);
    f("defIconRoot_", defIconRoot_);
    f("defNewMark_", defNewMark_);
    templates_.fields(f);
    f("edrNewMark_", edrNewMark_);
    f("edrParent_", edrParent_);
}

void Elem::firstInitialize(SlidableDirectionType slidableDirection, TexManager* texMngr) {
    PageLayout::BaseHolders::Elem<ElemInfo>::firstInitialize(slidableDirection, texMngr);
    texMngr_ = texMngr;
    marks_.bringToFront(texMngr);
}

// list_ must be set before refreshShowModeCore, which reads the mode and the new mark from it. A
// holder that is no ListLook gives null, and the row then stays Simple and unmarked.
void Elem::reset(HolderBase& parent, const Entry& info) {
    list_ = dynamic_cast<const ListLook*>(&parent);
    PageLayout::BaseHolders::Elem<ElemInfo>::reset(parent, info);
    object()->setName(Info()->name);
    if (catalogIcon_) catalogIcon_->isValid = Info()->IsValidIcon();
    refreshShowModeCore(true, true);
    marks_.showParty(Info()->IsInParty);
    // Made once and kept while the row passes from entry to entry; only its reset runs for each of
    // them.
    if (!elemAtc_ && list_ && list_->ElemAttachment()) {
        elemAtc_ = engine::instantiate(list_->ElemAttachment(), animRoot_.get());
        elemAtc_->object()->setActive(true);
    }
    if (elemAtc_) elemAtc_->reset(this, Info());
}

// Without force it does nothing while the mode is unchanged. need2Reset fills an existing panel
// again even if fit made no new one, which a changed entry needs.
bool Elem::refreshShowModeCore(bool force, bool need2Reset) {
    const ShowMode mode = list_ ? list_->CurShowMode() : ShowMode::Simple;
    const auto info = Info();
    if (!info || (!force && lastShowMode_ == mode)) return false;
    lastShowMode_ = mode;
    const bool isDetail = mode == ShowMode::Detail;
    // No panel is made until Detail is first asked for. Once there, it is kept fitted in Simple
    // mode too, only hidden.
    const bool isMade = (isDetail || edr_.Root()) && edr_.fit(*info, templates_, edrParent_);
    // Read after fit, which may have changed the panel. The one picture moves between the two
    // looks instead of being loaded for each.
    engine::RectTransform* place = isDetail && edr_.Root() ? edr_.Root()->IconRoot() : defIconRoot_.get();
    if (artImageRoot_ && artImageRoot_->parent() != place) artImageRoot_->setParent(place, false);
    if (edr_.Root() && (isMade || need2Reset)) edr_.fill(*info, texMngr_);
    if (marks_.equCharaIcon_) // no larger than what stands on the panel, which it would cover
        marks_.equCharaIcon_->transform()->setLocalScale(isDetail && edrParent_ ? edrParent_->localScale()
                                                                                : engine::Vector3::one());

    const bool isNew = isMarkedNew(list_, *info);
    show(defRoot_, !isDetail);
    if (edr_.Root()) edr_.Root()->object()->setActive(isDetail);
    show(defNewMark_, !isDetail && isNew);
    show(edrNewMark_, isDetail && isNew);
    rectTransform()->setHeight(Parent()->DefaultElementWidth()); // panels are only half as high as icons
    // A pivot of 0.75 is the middle of the upper half of the rectangle.
    animRoot_->setPivot({0.5f, isDetail ? 0.75f : 0.5f});
    if (elemAtc_) elemAtc_->refreshShowMode(mode);
    return true;
}

// The wearer's icon is set only by setVisibleImage, so a changed EquippedCharaId wouldn't show
// without this turn off and on.
void Elem::refreshParam() {
    refreshShowModeCore(true, true);
    setVisibleImage(false);
    setVisibleImage(true);
}

void Elem::setVisibleImage(bool visible) {
    PageLayout::BaseHolders::Elem<ElemInfo>::setVisibleImage(visible);
    if (Info()) marks_.showWearer(Info()->EquippedCharaId, visible);
}

void Elem::update(float dt) {
    PageLayout::BaseHolders::Elem<ElemInfo>::update(dt);
    if (elemAtc_ && list_) elemAtc_->update(dt, list_->CurShowMode());
}

void Elem::onTapped(const FingerInput::TappedParam& param) {
    // Taken before the base class handles the tap, so that the entry marked as seen is the tapped
    // one even if the row gets another meanwhile.
    const auto info = Info();
    PageLayout::BaseHolders::Elem<ElemInfo>::onTapped(param);
    if (info && markSeen(list_, *info)) refreshShowModeCore(true, true);
}

// An empty id switches the wearer's icon off, or a row used again could show the last entry's
// wearer.
void Elem::onFreed() {
    PageLayout::BaseHolders::Elem<ElemInfo>::onFreed();
    marks_.showWearer({}, false);
}

void Elem::setPotisionVisRate(float rate) {
    PageLayout::BaseHolders::Elem<ElemInfo>::setPotisionVisRate(rate);
    marks_.showShare(list_, rate);
}

// --- a row that is an icon

void ElemSmpl::fields(engine::Fields& f) {
    ElemBase::fields(f);
    f("newMark_", newMark_);
}

// ElemBase::reset calls this once list_ and the entry are set; refreshParam calls it again when
// the entry has changed.
void ElemSmpl::refreshView() {
    if (Info()) show(newMark_, isMarkedNew(list_, *Info()));
}

void ElemSmpl::refreshParam() {
    if (!Info()) return;
    refreshView();
    setVisibleImage(false);
    setVisibleImage(true);
}

void ElemSmpl::setVisibleImage(bool visible) {
    ElemBase::setVisibleImage(visible);
    if (Info()) marks_.showWearer(Info()->EquippedCharaId, visible);
}

void ElemSmpl::onTapped(const FingerInput::TappedParam& param) {
    const auto info = Info();
    ElemBase::onTapped(param);
    // There is just one mark, so it is hidden directly, without building the view anew.
    if (info && markSeen(list_, *info)) show(newMark_, false);
}

// --- one that is a panel

void ElemDtl::fields(engine::Fields& f) {
    ElemSmpl::fields(f);
    templates_.fields(f);
    f("edrRoot_", edrRoot_);
}

// Unlike Elem it has no modes, so the panel is fitted and filled at each refresh. The picture goes
// to edrRoot_ when there is no panel.
void ElemDtl::refreshView() {
    ElemSmpl::refreshView();
    if (!Info()) return;
    edr_.fit(*Info(), templates_, edrRoot_);
    engine::RectTransform* place = edr_.Root() ? edr_.Root()->IconRoot() : edrRoot_.get();
    if (artImageRoot_ && artImageRoot_->parent() != place) artImageRoot_->setParent(place, false);
    if (!edr_.Root()) return;
    edr_.fill(*Info(), texMngr_);
    edr_.Root()->object()->setActive(true);
}

// --- a folder

void ElemFld::fields(engine::Fields& f) {
    ElemBase::fields(f);
    f("nameLbl_", nameLbl_);
}

void ElemFld::reset(HolderBase& parent, const Entry& info) {
    ElemBase::reset(parent, info);
    // The label is a required part, unlike the marks, which may be missing.
    nameLbl_->setText(Info()->name);
}

}
