/*
 * Turns the gachas and exchanges of a GachaManager into list rows and keeps them sorted. autoBuild
 * makes the banners, headings and captions, and push finds the place of each by a key of category,
 * caption priority and body priority, so headings can be made after their banners. A tap comes in
 * through the callback that setup gives to the base list; select then updates the selection, if
 * the list has one, and passes the banner on. setup has to run before autoBuild, which reads
 * GachaMngr.
 */
#include "screens/gacha/list/MenuHolder.h"
#include "app/Configs.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "screens/gacha/list/MenuRow.h"
#include "tables/gacha/Gacha_CaptionTableAccessor.h"
#include "tables/gacha/Gacha_ExchangeTableAccessor.h"
#include "tables/gacha/Gacha_GroupTableAccessor.h"
#include "tables/gacha/Gacha_Group_PackTableAccessor.h"

namespace Pages::Frame::GachaTop::SubPages::Menu::Holder {

COMPONENT(ScrollHolder)

using base::Hash;

// The lowest float puts a heading or caption ahead of the banners below it, even of those with a
// negative priority.
constexpr float First = std::numeric_limits<float>::lowest();

// --- where an entry stands

int ElemInfoBase::SortPrioCate() const {
    if (!IsGacha()) return 3000;
    switch (GachaMode()) {
    case Mode::Tutorial: return 10;
    case Mode::Special:
    case Mode::Retry: return 50;
    case Mode::Normal: return 100;
    case Mode::Season:
    case Mode::Box: return 300;
    case Mode::Accessory: return 5000;
    }
    // An unknown mode gets 0 and so sorts above even the tutorial's 10.
    Diagnostics::Error::warn("invalid gacha mode : " + std::to_string(int(GachaMode())));
    return 0;
}

float ElemInfoBase::SortPrioCaption() const {
    return CaptionId() == Hash() ? First
                                 : Singleton<Gacha_CaptionTableAccessor>::Instance()->getSortPriority(CaptionId());
}

float ElemInfoHeader::SortPrioBody() const { return First; }
float ElemInfoCaption::SortPrioBody() const { return First; }

// --- what it tells

ElemInfoCaption::ElemInfoCaption(Hash capId, bool isGacha, Mode mode)
    : labelStr(Configs::getMessageStr(Singleton<Gacha_CaptionTableAccessor>::Instance()->getCaption(capId))),
      capId_(capId),
      isGacha_(isGacha),
      gachaMode(mode) {}

static Hash captionOf(const GachaManager::EntryInfo& gacha) {
    return StrId::cnv(Singleton<Gacha_GroupTableAccessor>::Instance()->getCaptionId(gacha.id));
}

// The initialiser of isNew_ reads info and not entry, which has been moved from by then.
ElemInfoBannerOne::ElemInfoBannerOne(GachaManager::EntryPtr entry) : info(std::move(entry)), isNew_(info->IsNew) {
    if (gacha()) capId_ = captionOf(*info);
    spriteName_ = gacha() ? Singleton<Gacha_GroupTableAccessor>::Instance()->getBanner(info->id)
                          : Singleton<Gacha_ExchangeTableAccessor>::Instance()->getBanner(info->id);
}

ElemInfoBannerPack::ElemInfoBannerPack(const Members& members)
    : repInfo_(members.front()),
      mode_(members.front()->mode),
      capId_(captionOf(*members.front())),
      expireAt_(std::numeric_limits<int64_t>::max()) {
    spriteName_ = Singleton<Gacha_Group_PackTableAccessor>::Instance()->getBanner(members.front()->groupPackId);
    float highest = 0;
    // One new or begun member is enough for the whole pack. The time is the earliest of those
    // shown (500 and 300 give 300), and the message is that of the highest positive sortPrio, the
    // first one on a tie: 10, 30, 30 takes the second member's.
    for (const auto& member : members) {
        isNew_ |= member->IsNew;
        isBegun_ |= member->isBegun;
        if (member->isShowExpireAt) expireAt_ = std::min(expireAt_, member->expireAt);
        if (member->sortPrio > highest) {
            highest = member->sortPrio;
            message_ = member->message;
        }
    }
}

void ElemInfoBannerPack::setOlder() { throw std::logic_error("a pack isn't marked as seen: its gachas are"); }

// --- the list

void ScrollHolder::fields(engine::Fields& f) {
    RowList::fields(f);
    f("isSelectable_", isSelectable_);
}

void ScrollHolder::setup(TexClusterForImage::ManagerRoot* texMngr, OnTapped action,
                         std::shared_ptr<GachaManager> gachaMngr) {
    GachaMngr = std::move(gachaMngr);
    setupCore({.texMngr = texMngr,
               .elementPrefab = row_,
               .blankElementAlign = BlanckElementAlignType::BottomXBottomY,
               .slidableDirection = Common::PageLayout::BaseHolders::SlidableDirectionType::BothUpDown,
               .onShortTapped = [this, action](const Info& info) {
                   if (auto banner = std::dynamic_pointer_cast<ElemInfoBannerBase>(info)) select(banner, action);
               }});
}

void ScrollHolder::select(const Banner& banner, const OnTapped& action) {
    if (!banner->IsBegun()) return;
    // Has to be compared before SelInfo is replaced. Tapping the selected banner again still runs
    // the action, but with false.
    const bool isChanged = isSelectable_ && banner != SelInfo;
    if (isSelectable_) {
        if (SelInfo) SelInfo->isSelected = false;
        SelInfo = banner;
        SelInfo->isSelected = true;
    }
    action(banner, isChanged);
}

void ScrollHolder::push(const Info& entry) {
    if (isSelectable_ && entry->isSelected) {
        if (SelInfo) SelInfo->isSelected = false;
        SelInfo = std::dynamic_pointer_cast<ElemInfoBannerOne>(entry);
    }
    // In category 100 a heading has (100, lowest, lowest), a banner without caption (100, lowest,
    // 20), a caption of priority 5 (100, 5, lowest) and its banner (100, 5, 8), which is also
    // their order on the list. Captions of one category need different priorities to keep their
    // banners apart, as the id isn't part of the key.
    auto key = [](const ElemInfoBase& info) {
        return std::tuple(info.SortPrioCate(), info.SortPrioCaption(), info.SortPrioBody());
    };
    const auto own = key(*entry);
    // Walks back from the end past the rows with a greater key, so rows with equal keys stay in
    // the order they were pushed. This relies on the list being sorted already.
    auto* before = lastElemData();
    while (before && own < key(*infoOf(before))) before = before->PrevElem();
    pushAfter(before, entry);
}

void ScrollHolder::autoBuild() {
    removeAll();
    std::map<Mode, std::vector<Hash>> captions; // of the headings that there are
    base::OrderedMap<Hash, ElemInfoBannerPack::Members> packs;
    for (const auto& gacha : GachaMngr->GachaList) {
        if (gacha->isFestaOnly) continue;
        if (gacha->groupPackId != Hash()) {
            auto& members = packs[gacha->groupPackId];
            members.push_back(gacha);
            // Later members add no heading or caption: the first one decides, and
            // ElemInfoBannerPack takes its mode and caption from the same member.
            if (members.size() > 1) continue;
        } else {
            push(std::make_shared<ElemInfoBannerOne>(gacha));
        }
        // Special and Retry share category 50, Season and Box 300, so each pair is folded into one
        // mode; otherwise two headings would stand together above the same banners.
        const Mode mode = gacha->mode == Mode::Retry ? Mode::Special
                          : gacha->mode == Mode::Box ? Mode::Season
                                                     : gacha->mode;
        // Creates the key even if the gacha has no caption, because the loop over captions below
        // makes a heading from each key.
        auto& own = captions[mode];
        if (const Hash caption = captionOf(*gacha); caption != Hash() && !std::ranges::count(own, caption))
            own.push_back(caption);
    }
    for (const auto& exchange : GachaMngr->ExchgrList) push(std::make_shared<ElemInfoBannerOne>(exchange));
    for (const auto& [id, members] : packs) push(std::make_shared<ElemInfoBannerPack>(members));
    for (const auto& [mode, ids] : captions) push(ElemInfoHeader::make4Gacha(mode));
    if (!GachaMngr->ExchgrList.empty()) push(ElemInfoHeader::make4Exchgr());
    for (const auto& [mode, ids] : captions)
        for (Hash id : ids) push(std::make_shared<ElemInfoCaption>(id, true, mode));
}

}
