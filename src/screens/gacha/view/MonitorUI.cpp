/*
 * Drives the monitors beside the stage, one kind for each sort of prize. Their show methods can be
 * called repeatedly: what belongs to the pickup is compared and rewritten first, then Base::show
 * tells whether the gacha itself has changed, and only then are the costlier parts such as news or
 * faces rebuilt. In update the base handles taps and the door, and a tap on the background reaches
 * the subclass through onTappedBg.
 */
#include "screens/gacha/view/MonitorUI.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "core/time/TimerStatics.h"
#include "engine/Random.h"
#include "engine/animation/Animator.h"
#include "screens/catalog/detail/CharaDetailWin.h"
#include "screens/gacha/view/Costume.h"
#include "screens/gacha/view/FaceIcons.h"
#include "screens/gacha/view/MonitorPanels.h"
#include "screens/shop/ItemWin.h"
#include "tables/characters/ActressTableAccessor.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"
#include "user/Chara.h"
#include "user/UserStatus.h"

namespace Pages::Frame::GachaTop::SubPages::GachaView::MonitorUI {

using base::Hash;
using Configs = ::Configs;

// --- what all monitors share

void Base::fields(engine::Fields& f) {
    f("timeSaleRoot_", timeSaleRoot_);
    f("timeSaleText_", timeSaleText_);
    f("rootAnim_", rootAnim_, "Idle; OpenShot!: Open > Idle");
    f("doorAnim_", doorAnim_, "Closed; IsOpen?: Opening > Open");
    f("bgPIC_", bgPIC_);
}

void Base::setup(CategoryRoot::Base* parent, TexClusterForImage::ManagerRoot*) { parent_ = parent; }

bool Base::show(const GachaManager& gachaMngr) {
    const auto gacha = gachaMngr.CurGacha();
    // True is returned just for a gacha that differs from the last one. Null is remembered too, so
    // the same gacha counts as new after a gap.
    if (gacha == lastEntry_) return false;
    lastEntry_ = gacha;
    if (!gacha) return false;
    if (timeSaleRoot_) {
        const base::DateTime end = Timer::Statics::uts2JPTime(gacha->expireAt);
        // Drawn once when the gacha changes; drawing it per frame would make the sign flicker.
        timeSaleRoot_->setActive(gacha->isShowExpireAt && engine::Random::range(0, 2) == 0);
        timeSaleText_->setText(base::format(Configs::getMessageStr("P_GCH_MSG_TOP_TIMESALE"), end.month(), end.day(),
                                            end.hour(), end.minute()));
    }
    return true;
}

void Base::update(float) {
    // Without a background picture the pointer counts as outside, so no tap starts there.
    fingerInput_.update(bgPIC_ && bgPIC_->IsPointerInside());
    if (fingerInput_.IsLastTapped && fingerInput_.LastTappedParam.isShortTap) onTappedBg();
    doorAnim_->setFlag("IsOpen", doorIsOpen);
    if (isOpening()) rootAnim_->setTrigger("OpenShot");
    // Written last, so that until here the previous state of the door can be told from the new
    // one.
    lastDoorIsOpen_ = doorIsOpen;
}

void PrizeLabel::fields(engine::Fields& f, const char* label, const char* stars) {
    f(label, label_);
    f(stars, rarityMark_, 4);
}

// Null hides the label and the stars. With a pickup, its catalog line gives the rarity and the
// name, and the character in its film gives the second name in the text.
void PrizeLabel::show(const GachaManager::Pickup* pickup, const char* format) {
    label_->object()->setActive(pickup);
    const CatalogTableAccessor::Line* line = pickup ? CatalogTableAccessor::lineOf(pickup->catId) : nullptr;
    for (size_t i = 0; i < rarityMark_.size(); i++) rarityMark_[i]->setActive(line && i < line->rarity);
    if (line)
        label_->setText(base::format(Configs::getMessageStr(format), Configs::getMessageStr(line->getName()),
                                     Configs::getMessageStr(Singleton<ActressTableAccessor>::Instance()->getName(
                                         pickup->movieChara->ActressId()))));
}

// --- characters

namespace Normal {

COMPONENT(Root)

Root::Root() = default;
// Defined here, where MonitorPanels.h makes NewsTxtLine a complete type, which its unique_ptr
// needs for deleting it.
Root::~Root() = default;

void Root::fields(engine::Fields& f) {
    Base::fields(f);
    f("skillPanel_", skillPanel_);
    f("paramPanel_", paramPanel_);
    f("newsLineText_", newsLineText_);
}

void Root::setup(CategoryRoot::Base* parent, TexClusterForImage::ManagerRoot* texMngr) {
    Base::setup(parent, texMngr);
    paramPanel_->setup(texMngr);
    newsTxtLine_ = std::make_unique<NewsTxtLine>(newsLineText_.get());
}

bool Root::show(const GachaManager& gachaMngr) {
    const auto gacha = gachaMngr.CurGacha();
    const GachaManager::Pickup* pickup = gacha ? gacha->getCurPickup() : nullptr;
    // Leaves before Base::show, so the gacha isn't remembered yet and still counts as new once it
    // has a pickup.
    if (!pickup) return false;
    chara_ = pickup->movieChara;
    // Both panels come before the check of the gacha, because the pickup can change while the
    // gacha stays. The news are reset after it, or they would start over with each character.
    paramPanel_->show(gacha, *pickup);
    skillPanel_->show(*chara_);
    if (!Base::show(gachaMngr)) return false;
    newsTxtLine_->reset(gacha->newsLines);
    return true;
}

void Root::update(float dt) {
    skillPanel_->visible = sklPanelVis;
    skillPanel_->update();
    paramPanel_->visible = prmPanelVis;
    paramPanel_->update(dt);
    newsTxtLine_->update(dt);
    // Asked before Base::update, which overwrites the door's previous state. The skill panel was
    // given its flag above, so after the jump to closed it plays its opening from the start.
    if (isOpening()) {
        skillPanel_->closeImmediate();
        paramPanel_->openShot();
    }
    Base::update(dt);
}

void Root::onTappedBg() {
    // Nothing opens until a first pickup has been shown. Later, the character of the last
    // successful show is used.
    if (chara_) Common::DetailWin::Chara::Body::create(FramePageController::WindowRoot(), chara_, nullptr, true);
}

}

// --- what belongs to a season

namespace Season {

COMPONENT(Root)

constexpr const char* Format = "P_GCH_MSG_TOP_CR_SSN_PU_NAME";

void Root::fields(engine::Fields& f) {
    Base::fields(f);
    prize_.fields(f, "przNameLbl_", "przRarityMark_");
    f("faceIcons_", faceIcons_);
}

void Root::setup(CategoryRoot::Base* parent, TexClusterForImage::ManagerRoot* texMngr) {
    Base::setup(parent, texMngr);
    // Clears the label and stars left from the prefab until a pickup is known.
    prize_.show(nullptr, Format);
    faceIcons_->setup(texMngr);
}

bool Root::show(const GachaManager& gachaMngr) {
    const auto gacha = gachaMngr.CurGacha();
    const GachaManager::Pickup* pickup = gacha ? gacha->getCurPickup() : nullptr;
    if (!pickup) return false;
    // Set on each call with a pickup, since moving the focus doesn't need the list of faces to be
    // built again.
    faceIcons_->focusActId = pickup->movieChara->ActressId();
    if (pickup->catId != lastPrzId_) {
        lastPrzId_ = pickup->catId;
        prize_.show(pickup, Format);
    }
    if (!Base::show(gachaMngr)) return false;
    // Built for another gacha only; what the player owns is read at that moment.
    std::vector<FaceIconsRoot::Face> faces;
    for (const GachaManager::Pickup& each : gacha->pickupList)
        faces.push_back({each.movieChara->ActressId(), UserStatus::Instance()->getResourceCount(each.catId) == 1});
    faceIcons_->show(std::move(faces));
    return true;
}

void Root::update(float dt) {
    Base::update(dt);
    faceIcons_->update(dt);
}

}

// --- accessories

namespace Acs {

COMPONENT(Root)

constexpr const char* Format = "P_GCH_MSG_TOP_CR_ACS_PU_NAME";

void Root::fields(engine::Fields& f) {
    Base::fields(f);
    prize_.fields(f, "acsNameLbl_", "acsRarityMark_");
}

void Root::setup(CategoryRoot::Base* parent, TexClusterForImage::ManagerRoot* texMngr) {
    Base::setup(parent, texMngr);
    prize_.show(nullptr, Format);
}

bool Root::show(const GachaManager& gachaMngr) {
    const auto gacha = gachaMngr.CurGacha();
    const GachaManager::Pickup* pickup = gacha ? gacha->getCurPickup() : nullptr;
    if (!pickup) return false;
    if (pickup->catId != acsId_) {
        // Remembered for two uses: to skip rewriting the same label, and to know what a tap should
        // open.
        acsId_ = pickup->catId;
        prize_.show(pickup, Format);
    }
    return Base::show(gachaMngr);
}

static void openDetail(Hash id) {
    // Id 0 means that no pickup has been shown yet, and the tap is ignored.
    if (id != Hash())
        Common::ItemWin::ItemDetailWindow::create(FramePageController::WindowRoot(), Game::TexManager(), id, nullptr);
}

void Root::onTappedBg() { openDetail(acsId_); }

}

// --- exchanges

namespace Costume {

COMPONENT(Root)

void Root::onTappedBg() {
    // The choice lives in the category, not in the monitor. If the parent is of another kind the
    // cast gives null, and the tap does nothing, just as when no item is chosen.
    auto* category = dynamic_cast<CategoryRoot::Costume*>(parent_.get());
    if (const auto item = category ? category->CurSelInfo() : nullptr) Acs::openDetail(item->CatId());
}

}

}
