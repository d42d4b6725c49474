/*
 * Fills a row of the gacha list with whichever info it is given. reset picks the colours and calls
 * showHeader, showCaption and showBanner in turn; each gets null unless the info is of its kind,
 * so one block is on and the other two are off. A heading also has ResBarRoot build the bar of
 * costs. After that, update keeps the remaining time and the alert mark current. firstInitialize
 * has to come before reset, since it supplies the texture manager.
 */
#include "screens/gacha/list/MenuRow.h"
#include "app/Configs.h"
#include "core/Diagnostics.h"
#include "engine/RectTransform.h"
#include "screens/gacha/RankGauge.h"
#include "ui/UIImageEx.h"
#include "ui/marks/MiniAlertMark.h"
#include "ui/text/UITextEx.h"

namespace Pages::Frame::GachaTop::SubPages::Menu::Holder {

COMPONENT(ResBarRoot)
COMPONENT(Elem)

namespace BaseHolders = Common::PageLayout::BaseHolders;

// --- what they cost

void ResBarRoot::fields(engine::Fields& f) { f("body_", body_); }

void ResBarRoot::rebuild4Gacha(const GachaManager& gachaMngr, Mode mode) {
    std::vector<GachaManager::EntryPtr> entries;
    // Festa-only gachas are left out as in autoBuild, so the bar shows no cost of a gacha that has
    // no banner here.
    for (const auto& gacha : gachaMngr.GachaList)
        if (gacha->mode == mode && !gacha->isFestaOnly) entries.push_back(gacha);
    rebuildCore(entries, mode == Mode::Season);
}

void ResBarRoot::rebuild4Exchgr(const GachaManager& gachaMngr) {
    rebuildCore({gachaMngr.ExchgrList.begin(), gachaMngr.ExchgrList.end()}, false);
}

void ResBarRoot::rebuildCore(const std::vector<GachaManager::EntryPtr>& entries, bool isSeason) {
    std::vector<ResourceBar::Pack::ElemInfo> infos;
    // Each hash from makeCosts becomes one element of the bar.
    for (base::Hash cost : makeCosts(entries)) infos.emplace_back(cost);
    body_->rebuild(infos, texMngr_, isSeason);
    body_->show(true, true);
}

// --- the row

void Elem::HeaderInps::fields(engine::Fields& f) {
    f("root", root);
    f("sizeHWithRG", sizeHWithRG);
    f("sizeHWithoutRG", sizeHWithoutRG);
    f("label", label);
    f("rankGauge", rankGauge);
    f("resourceBar", resourceBar);
    f("decoBar", decoBar);
    f("decoLamp", decoLamp);
    f("decoLampLight", decoLampLight);
}
void Elem::CaptionInps::fields(engine::Fields& f) {
    f("root", root);
    f("sizeH", sizeH);
    f("label", label);
}
void Elem::BannerInps::fields(engine::Fields& f) {
    f("root", root);
    f("sizeH", sizeH);
    f("alertMark", alertMark);
    f("timeRoot", timeRoot);
    f("timeLbl", timeLbl);
    f("priorBannerName", priorBannerName);
    f("begunMsgLbl", begunMsgLbl);
    f("priorMsgLbl", priorMsgLbl);
    f("begunMsgRoot", begunMsgRoot);
    f("priorMsgRoot", priorMsgRoot);
    f("decoBar", decoBar);
    f("decoBarShadow", decoBarShadow);
}
void Elem::DecoCol::fields(engine::Fields& f) {
    f("hdrBar", hdrBar);
    f("hdrLamp", hdrLamp);
    f("hdrLampLight", hdrLampLight);
    f("bnrBar", bnrBar);
    f("bnrBarShadow", bnrBarShadow);
}
void Elem::fields(engine::Fields& f) {
    BaseHolders::Elem<ElemInfoBase>::fields(f);
    f("headerInsp_", headerInsp_);
    f("captionInsp_", captionInsp_);
    f("bannerInsp_", bannerInsp_);
    f("decoColList_", decoColList_, 8);
}

void Elem::firstInitialize(BaseHolders::SlidableDirectionType slidableDirection,
                           TexClusterForImage::ManagerRoot* texMngr) {
    BaseHolders::Elem<ElemInfoBase>::firstInitialize(slidableDirection, texMngr);
    // Kept for showHeader, which sets up the rank gauge only when it is first needed.
    texMngr_ = texMngr;
    headerInsp_.resourceBar->setup(texMngr);
    bannerInsp_.alertMark->setup(Common::MiniAlertMark::Body::Mode::ExclaMark);
}

float Elem::calcWidth() { return rectTransform()->size().y; } // each kind has its own

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const BaseHolders::Entry& entry) {
    const auto info = std::static_pointer_cast<ElemInfoBase>(entry);
    static const DecoCol plain;
    const size_t last = decoColList_.empty() ? 0 : decoColList_.size() - 1;
    // Exchanges take the last entry, and a mode beyond the list is cut down to it as well: with 4
    // entries, mode 2 takes entry 2, while mode 6 and the exchanges take entry 3. An empty list
    // falls back to plain, which is white throughout.
    const size_t at = info->IsGacha() ? std::min(size_t(info->GachaMode()), last) : last;
    const DecoCol& colours = decoColList_.empty() ? plain : decoColList_[at];

    // The reference cast throws std::bad_cast if the parent isn't a ScrollHolder. GachaMngr is
    // dereferenced for captions and banners too, so it has to be set whatever the row shows.
    showHeader(dynamic_cast<ElemInfoHeader*>(info.get()), *dynamic_cast<ScrollHolder&>(parent).GachaMngr, colours);
    showCaption(dynamic_cast<ElemInfoCaption*>(info.get()));
    showBanner(dynamic_cast<ElemInfoBannerBase*>(info.get()), colours);
    BaseHolders::Elem<ElemInfoBase>::reset(parent, entry);
}

static const char* titleOf(const ElemInfoHeader& info) {
    // Asked before the mode, because the heading of the exchanges carries Mode::Normal and would
    // get the title of the normal gachas.
    if (!info.isGacha) return "P_GCH_MSG_MENU_HDR_TTL_COS";
    switch (info.gachaMode) {
    case Mode::Normal: return "P_GCH_MSG_MENU_HDR_TTL_NML";
    case Mode::Special:
    case Mode::Retry: return "P_GCH_MSG_MENU_HDR_TTL_SP";
    case Mode::Accessory: return "P_GCH_MSG_MENU_HDR_TTL_ACS";
    case Mode::Season:
    case Mode::Box: return "P_GCH_MSG_MENU_HDR_TTL_SSN";
    case Mode::Tutorial: return "P_GCH_MSG_MENU_HDR_TTL_TUTO";
    }
    Diagnostics::Error::warn("invalid gacha modo : " + std::to_string(int(info.gachaMode)));
    return "";
}

void Elem::showHeader(const ElemInfoHeader* info, const GachaManager& manager, const DecoCol& colours) {
    // The pointer doubles as the flag: null switches the block off, which a row needs if it showed
    // a heading before.
    headerInsp_.root->setActive(info);
    if (!info) return;
    const bool withRank = info->isGacha && info->gachaMode == Mode::Normal;
    rectTransform()->setHeight(withRank ? headerInsp_.sizeHWithRG : headerInsp_.sizeHWithoutRG);
    headerInsp_.rankGauge->object()->setActive(withRank);
    if (withRank) {
        // Setup runs once, refresh at each reset. The const_cast is needed because
        // shared_from_this on a const manager gives a pointer to const; the call also requires
        // that a shared_ptr owns the manager, as the one in the holder does.
        if (!headerInsp_.rankGauge->IsInitialized)
            headerInsp_.rankGauge->setup(texMngr_, const_cast<GachaManager&>(manager).shared_from_this());
        headerInsp_.rankGauge->refresh();
    }
    headerInsp_.label->setText(Configs::getMessageStr(titleOf(*info)));
    headerInsp_.decoBar->setColour(colours.hdrBar);
    headerInsp_.decoLamp->setColour(colours.hdrLamp);
    headerInsp_.decoLampLight->setColour(colours.hdrLampLight);
    if (info->isGacha)
        headerInsp_.resourceBar->rebuild4Gacha(manager, info->gachaMode);
    else
        headerInsp_.resourceBar->rebuild4Exchgr(manager);
}

void Elem::showCaption(const ElemInfoCaption* info) {
    captionInsp_.root->setActive(info);
    if (!info) return;
    rectTransform()->setHeight(captionInsp_.sizeH);
    captionInsp_.label->setText(info->labelStr);
}

void Elem::showBanner(const ElemInfoBannerBase* info, const DecoCol& colours) {
    BannerInps& parts = bannerInsp_;
    parts.root->setActive(info);
    if (!info) return;
    rectTransform()->setHeight(parts.sizeH);
    const bool isBegun = info->IsBegun();
    if (isBegun) {
        expireLblUpdater_.setup(parts.timeRoot.get(), parts.timeLbl.get(), info->ExpireAt());
    } else {
        // Cleared as well as hidden, since update goes on calling the updater, which may still
        // have the time of the banner shown before.
        expireLblUpdater_.setup(nullptr, nullptr, 0);
        parts.timeRoot->setActive(false);
    }
    const std::string message = info->Message();
    // Both labels get the text below, but at most one root is active, and an empty message leaves
    // both off.
    parts.begunMsgRoot->setActive(!message.empty() && isBegun);
    parts.priorMsgRoot->setActive(!message.empty() && !isBegun);
    parts.begunMsgLbl->setText(message);
    parts.priorMsgLbl->setText(message);
    parts.decoBar->setColour(colours.bnrBar);
    parts.decoBarShadow->setColour(colours.bnrBarShadow);
}

void Elem::update(float dt) {
    expireLblUpdater_.update(dt);
    const auto banner = std::dynamic_pointer_cast<ElemInfoBannerBase>(Info());
    // Asked again at each update, so setOlder puts the mark out without a reset. The condition
    // becomes an amount of 1 or 0, and rows without a banner give 0.
    if (auto mark = bannerInsp_.alertMark->Body) mark->amount = banner && banner->IsBegun() && banner->IsNew();
    bannerInsp_.alertMark->update(dt);
    BaseHolders::Elem<ElemInfoBase>::update(dt);
}

BaseHolders::HoldingModeType Elem::HoldingMode() const {
    // Only a single banner that has begun follows the base class; packs, headings and captions get
    // NoChange.
    const auto banner = std::dynamic_pointer_cast<ElemInfoBannerOne>(Info());
    return banner && banner->IsBegun() ? BaseHolders::Elem<ElemInfoBase>::HoldingMode()
                                       : BaseHolders::HoldingModeType::NoChange;
}

std::string Elem::SpriteName() const {
    // A single banner that hasn't begun shows priorBannerName instead of its own image. A pack
    // keeps its own image even if none of its gachas has begun.
    const auto banner = std::dynamic_pointer_cast<ElemInfoBannerOne>(Info());
    return banner && !banner->IsBegun() ? bannerInsp_.priorBannerName : BaseHolders::Elem<ElemInfoBase>::SpriteName();
}

}
