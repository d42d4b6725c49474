/*
 * Shows the offers of one exchange group as a sorted scrolling list, with a banner, the time left
 * and the player's balances above it. Root::show clones a template and runs setup, which fills the
 * list through resetItemHolder; there each Offer that passes the filter becomes an ElemInfo. The
 * state flags of an ElemInfo are worked out once, from the offer and UserStatus, and Elem merely
 * reads them when it fills a row. They are thus a snapshot: after a purchase UserStatus has to be
 * updated first, and then Root::refresh rebuilds the rows. Taps and gem shop requests leave
 * through the callbacks given to show.
 */
#include "screens/shop/exchange/CatalogList.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/shop/RewardWin.h"
#include "screens/shop/exchange/ExchangeWins.h"
#include "screens/shop/exchange/ItemShop.h"
#include "tables/avatar/Accessory_BaseTableAccessor.h"
#include "tables/avatar/Costume_BaseTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/gear/Armament_Exchange_LimitTableAccessor.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "tables/items/Item_Exchange_GroupTableAccessor.h"
#include "ui/UIImageEx.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/marks/ResourceIcon.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/FullscreenWindow.h"
#include "ui/windows/TimeG.h"
#include "user/UserStatus.h"

namespace Common::ItemShop::CatalogList {

COMPONENT(Elem)
COMPONENT(ScrollHolder)
COMPONENT(Rsc)
COMPONENT(Root)

using base::Hash;
using Category = CatalogTableAccessor::Category;

// --- an offer

static bool isGot(Hash id) {
    const auto status = UserStatus::Instance();
    const auto* line = CatalogTableAccessor::lineOf(id);
    // An armament counts as got only if the limit table lists it and the player holds at least one
    // piece of the same limit group, which may be a different piece than this one. An armament
    // missing from the table can be exchanged again and again as far as this check goes. The table
    // is asked for the group only after containsKeyHash has said yes.
    auto reaches = [&](const auto& pieces) { // armaments of some groups can be had once
        const auto& limits = *Singleton<Armament_Exchange_LimitTableAccessor>::Instance();
        return limits.containsKeyHash(id) && pieces.getExgLmtGrpCnt(limits.getExchangeGroupId(id)) > 0;
    };
    // An id without a catalog line falls back to a value-initialised Category, so a null line is
    // never read.
    switch (line ? line->category : Category{}) {
    case Category::Character: return status->characterList.find(id);
    case Category::WeaponS:
    case Category::WeaponL: return reaches(status->weaponList);
    case Category::EquipA:
    case Category::EquipL: return reaches(status->equipmentList);
    case Category::Costume: return std::ranges::count(status->costumeList, id);
    case Category::Accessory: return std::ranges::count(status->accessoryList, id);
    default: return false;
    }
}

// Members are initialised in the order the struct declares them, not in the order written here, so
// id must stay declared before IsAlreadyGot, and IsLimitType before IsLimited. With remainCount 0
// and limitType 2, both IsLimited and IsSoldOut become true; with limitType 1, only IsSoldOut
// does. A negative remainCount sets neither.
ElemInfo::ElemInfo(Hash groupId, const Offer& offer)
    : id(StrId::cnv(offer.catalogId)),
      groupId(groupId),
      data(offer),
      IsResEnough(UserStatus::Instance()->getResourceCount(StrId::cnv(offer.materialId)) >= offer.costAmount),
      IsLimitType(offer.limitType != 1),
      IsLimited(IsLimitType && offer.remainCount == 0),
      IsSoldOut(offer.remainCount == 0),
      IsAlreadyGot(isGot(id)),
      IsLocked(offer.isLocked) {
    // Without a catalog line both texts stay empty; with a line but no short description only desc
    // does.
    if (const auto* line = CatalogTableAccessor::lineOf(id)) {
        name = Configs::getMessageStr(line->getName());
        if (const auto key = line->getShortDesc(); !key.empty()) desc = Configs::getMessageStr(key);
    }
}

// Adds large steps so that unavailable offers sink below the available ones, lower values coming
// first. An offer with sortPriority 5 stays at 5, becomes 10005 when locked and 40005 when already
// got. IsLimited implies IsSoldOut, so a used-up limit gives 5 + 20000 + 40000 = 60005. The bands
// stay apart only while the sortPriority values themselves span less than 10000.
float ElemInfo::SortPriority() const {
    return data.sortPriority + (IsLocked ? 10000.f : 0) + (IsLimited ? 20000.f : 0) +
           (IsAlreadyGot || IsSoldOut ? 40000.f : 0);
}

void Elem::fields(engine::Fields& f) {
    PageLayout::BaseHolders::Elem<ElemInfo>::fields(f);
    f("icon_", icon_);
    f("name_", name_);
    f("desc_", desc_);
    f("price_", price_);
    f("errorColor_", errorColor_);
    f("stock_", stock_);
    f("resourceIcon_", resourceIcon_);
    f("unlimited_", unlimited_);
    f("exchangelimit_", exchangelimit_);
    f("exchangelimitRoot_", exchangelimitRoot_);
    f("btnFrame_", btnFrame_);
    f("btnText_", btnText_);
    f("notEnouh_", notEnouh_);
    f("mask_", mask_);
    f("limitedText_", limitedText_);
    f("soldoutText_", soldoutText_);
    f("alreadyGotText_", alreadyGotText_);
    f("lockedText_", lockedText_);
    f("alertMark_", alertMark_);
}

void Elem::firstInitialize(PageLayout::BaseHolders::SlidableDirectionType slidableDirection,
                           TexClusterForImage::ManagerRoot* texMngr) {
    PageLayout::BaseHolders::Elem<ElemInfo>::firstInitialize(slidableDirection, texMngr);
    // Keeps the untinted frame colour. reset multiplies this copy instead of the current colour,
    // otherwise a grey row would get darker with each reset: 0.5, then 0.25.
    frameColour_ = btnFrame_->colour();
    icon_->setup(texMngr);
    alertMark_->setup(MiniAlertMark::Body::Mode::NewMark);
}

// Fills the row from its entry. Both outcomes of each condition are written out, so nothing shown
// for an earlier entry can remain when the same row is reset for another one.
void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const PageLayout::BaseHolders::Entry& entry) {
    PageLayout::BaseHolders::Elem<ElemInfo>::reset(parent, entry);
    const ElemInfo& info = *Info();
    icon_->load(info.id);
    // An amount of 1 shows the bare name; from 2 on the label and the number are appended.
    name_->setText(info.data.amount < 2 ? info.name
                                        : info.name + Configs::getMessageStr("ITEM_SHOP_MSG_AMOUNT_LBL") +
                                              std::to_string(info.data.amount));
    desc_->setText(info.desc);
    resourceIcon_->reset(StrId::cnv(info.data.materialId));
    price_->setValue(double(info.data.costAmount), true);
    price_->setColour(info.IsResEnough ? priceColor_ : errorColor_);
    // Too small a balance only greys the frame and text and colours the price. The row is not
    // masked, and Body::onSelect answers a tap on it with a toast.
    const engine::Colour look = info.IsResEnough ? engine::Colour::white() : engine::Colour{0.5f, 0.5f, 0.5f, 1};
    btnFrame_->setColour(frameColour_ * look);
    btnText_->setColour(look);
    notEnouh_->setActive(!info.IsResEnough);
    showStock(info);
    showMask(info);
    // The mark's Body may be null, in which case the new flag is not passed on.
    if (auto mark = alertMark_->Body) mark->amount = info.data.isNew;
}

// A negative remainCount means there is no limit, and the unlimited text replaces the number. Zero
// still counts as limited and shows 0.
void Elem::showStock(const ElemInfo& info) {
    const bool isLimited = info.data.remainCount >= 0;
    unlimited_->object()->setActive(!isLimited);
    stock_->object()->setActive(isLimited);
    if (isLimited) stock_->setValue(double(info.data.remainCount));
    // The reset time appears only if there is a text for it and the limit type is not 1; either
    // condition alone keeps the block hidden.
    const std::string back = TimeG::ExpireChecker::getRemDuraStr(info.data.resetAt);
    exchangelimit_->setText(back);
    exchangelimitRoot_->setActive(!back.empty() && info.IsLimitType);
}

void Elem::showMask(const ElemInfo& info) {
    mask_->setActive(info.IsVisibleMask());
    // All four texts are hidden first, since the row may still show the one chosen for its
    // previous entry.
    for (const auto& text : {limitedText_, soldoutText_, alreadyGotText_, lockedText_})
        text->object()->setActive(false);
    if (!info.IsVisibleMask()) return;
    // Several flags can be true at once, so the order decides which text wins. IsLimited has to be
    // tested before IsSoldOut: a used-up limit sets both, and the limit text would otherwise never
    // appear. A locked offer brings its own message key with it.
    const auto& [text, key] = info.IsLocked    ? std::pair(lockedText_, info.data.lockMessage)
                              : info.IsLimited ? std::pair(limitedText_, std::string("ITEM_SHOP_MSG_LIMITED_LBL"))
                              : info.IsSoldOut ? std::pair(soldoutText_, std::string("ITEM_SHOP_MSG_SOLDOUT_LBL"))
                                               : std::pair(alreadyGotText_, std::string("ITEM_SHOP_MSG_ALREADY_LBL"));
    // A locked offer may have no message; the mask then stays visible without a text.
    if (key.empty()) return;
    text->setText(Configs::getMessageStr(key));
    text->object()->setActive(true);
}

void Elem::update(float dt) {
    PageLayout::BaseHolders::Elem<ElemInfo>::update(dt);
    alertMark_->update(dt);
}

// --- the list

void ScrollHolder::push(const Info& info) {
    // Inserts in order by walking back from the tail past the entries with a higher priority.
    // Pushing 20 into 10, 20, 40010 passes 40010 and stops at the existing 20, so equal offers
    // keep the order in which they were pushed. If the walk runs off the front, or the list is
    // empty, before is null and the new entry belongs first. This relies on the list being sorted
    // already.
    auto* before = lastElemData();
    while (before && infoOf(before)->SortPriority() > info->SortPriority()) before = before->PrevElem();
    pushAfter(before, info);
}

void ScrollHolder::onHolding(const InputSystem::FingerInput::DraggedParam& param,
                             PageLayout::BaseHolders::InnerElemData* elem) {
    // Only the first report of a completed hold on a row opens the detail window; other reports,
    // and holds outside a row, go to the base class.
    if (!elem || !param.isCompHoldFirst) return ScrollHolderSingle::onHolding(param, elem);
    const Info info = infoOf(elem);
    haltControl();
    RewardWin::ScrollHolder::openDetail(RewardWin::ElemInfo(info->id, info->data.amount));
}

// --- what she has

void Rsc::fields(engine::Fields& f) {
    f("icon_", icon_);
    f("resource_", resource_);
    f("addGemButton_", addGemButton_);
}

void Rsc::setup(Hash resource, OnGemShop onGemShop) {
    // Must be set before refresh, which looks up the balance by id_.
    id_ = resource;
    icon_->reset(resource);
    refresh();
    addGemButton_->object()->setActive(resource == base::hashName("gem"));
    // Handlers are added, not replaced, so a second setup of the same slot would make one tap open
    // the gem shop twice.
    addGemButton_->onClick.add(std::move(onGemShop));
}

// Reads the balance anew on each call; the number does not follow UserStatus by itself.
void Rsc::refresh() { resource_->setValue(double(UserStatus::Instance()->getResourceCount(id_))); }

// --- the block

void Root::fields(engine::Fields& f) {
    f("banner_", banner_);
    f("expireAt_", expireAt_);
    f("expireAtBase_", expireAtBase_);
    f("resources_", resources_, RESOURCES_MAX);
    f("holder_", holder_);
    f("filterButton_", filterButton_);
    f("filterIcon_", filterIcon_);
    f("emptyObj_", emptyObj_);
}

Root* Root::show(const Root* blockTemplate, engine::RectTransform* parent, TexClusterForImage::ManagerRoot* texMngr,
                 const Group& group, bool isBack, OnSelected onSelected, OnGemShop onGemShop) {
    Root* root = engine::instantiate(blockTemplate, parent);
    root->object()->setActive(true);
    // Has to precede setup, which takes the group's id, expiry and offers from data_.
    root->data_ = group;
    root->showCore(false, !isBack, 0);
    root->setup(texMngr, std::move(onSelected), std::move(onGemShop));
    return root;
}

// Gives the resources to show for a group, cut to the number of slots: a table list of six yields
// its first four. A group without a list yields an empty vector.
static std::vector<Hash> resourcesOf(Hash group) {
    std::vector<Hash> ids;
    if (const auto list = Singleton<Item_Exchange_GroupTableAccessor>::Instance()->getResource(group))
        for (int i = 0; i < std::min(list.Count(), Root::RESOURCES_MAX); i++) ids.push_back(list[i]);
    return ids;
}

void Root::setup(TexClusterForImage::ManagerRoot* texMngr, OnSelected onSelected, OnGemShop onGemShop) {
    const auto& groups = *Singleton<Item_Exchange_GroupTableAccessor>::Instance();
    const Hash group = StrId::cnv(data_.id);
    const std::string banner = groups.getTopBanner(group);
    if (!banner_->IsInitiaized()) banner_->setup(texMngr);
    banner_->load(banner, banner);
    expireAt_->setText(Body::getDurationText(data_.expireAt));
    expireAtBase_->setActive(data_.expireAt != 0);
    const std::vector<Hash> resources = resourcesOf(group);
    for (size_t i = 0; i < resources_.size(); i++) {
        // Slots beyond the group's resources are hidden and never set up. The click handler reads
        // data_ when tapped, so after a refresh it passes on the newer group.
        resources_[i]->object()->setActive(i < resources.size());
        if (i < resources.size()) resources_[i]->setup(resources[i], [this, onGemShop] { onGemShop(data_); });
    }
    emptyObj_->setActive(false);
    holder_->setup(texMngr, std::move(onSelected));
    resetItemHolder(0, {});
    const auto filters = groups.getFilterId(group);
    // Hiding the button for a missing or empty filter list is also what lets openFilter use the
    // list without a null check.
    filterButton_->object()->setActive(filters && filters.Count() > 0);
    filterButton_->onClick.add([this, texMngr] { openFilter(texMngr); });
}

void Root::openFilter(TexClusterForImage::ManagerRoot* texMngr) {
    const auto filters = Singleton<Item_Exchange_GroupTableAccessor>::Instance()->getFilterId(StrId::cnv(data_.id));
    std::vector<Hash> ids;
    for (int i = 0; i < filters.Count(); i++) ids.push_back(filters[i]);
    const auto& frames = FullscreenWindow::RootFrame::AllRoots();
    // The filter window may still call back after this block is gone, hence whileAlive. A new
    // filter starts the list at the top, and resetting is the same call with an empty Hash.
    auto rebuild = engine::whileAlive(*this, [this](Hash filter) { resetItemHolder(0, filter); });
    FilterWin::Body::create(texMngr, frames.empty() ? nullptr : frames.front()->rectTransform(),
                            {ids, filterId_, rebuild, [rebuild] { rebuild(Hash()); }});
}

// Rebuilds all rows from data_, which also works out their flags afresh from UserStatus.
void Root::resetItemHolder(float viewPos, Hash filterId) {
    filterId_ = filterId;
    filterIcon_->setActive(filterId != Hash());
    // Has to be read before removeAll, because the old position belongs to the list that is about
    // to be emptied. With the view at 300, a viewPos of -1 returns to 300 and 0 goes to the top.
    const float last = holder_->ViewPos();
    holder_->removeAll();
    for (const Offer& offer : data_.items)
        if (!isExclude(filterId, StrId::cnv(offer.catalogId)))
            holder_->push(std::make_shared<ElemInfo>(StrId::cnv(data_.id), offer));
    holder_->resetViewPos(viewPos < 0 ? last : viewPos);
    // Judged after filtering, so a filter that matches nothing shows the empty notice even though
    // the group has offers.
    emptyObj_->setActive(!holder_->firstElemData());
}

// Takes the new state of the same group and keeps the chosen filter. Balances and rows are
// renewed; the banner, the time left and the resource icons stay as setup made them.
void Root::refresh(const Group& group) {
    data_ = group;
    for (size_t i = 0; i < std::min(resources_.size(), resourcesOf(StrId::cnv(group.id)).size()); i++)
        resources_[i]->refresh();
    resetItemHolder(-1, filterId_);
}

// Finds whom an item belongs to, by asking the base table of its category. Categories not listed
// here give an empty Hash.
static Hash getActressId(Hash id) {
    const auto* line = CatalogTableAccessor::lineOf(id);
    switch (line ? line->category : Category{}) {
    case Category::Character: return Singleton<Chara_BaseTableAccessor>::Instance()->getActressId(id);
    case Category::WeaponS:
    case Category::WeaponL: return Singleton<Weapon_BaseTableAccessor>::Instance()->getActressId(id);
    case Category::EquipA:
    case Category::EquipL: return Singleton<Equipment_BaseTableAccessor>::Instance()->getActressId(id);
    case Category::Costume: return Singleton<Costume_BaseTableAccessor>::Instance()->getActressId(id);
    case Category::Accessory: return Singleton<Accessory_BaseTableAccessor>::Instance()->getActressId(id);
    default: return {};
    }
}

bool Root::isExclude(Hash filterId, Hash catId) {
    // Compares owners, not ids, so a character picked as the filter also keeps that character's
    // weapons and costumes. An offer with no owner, such as gold, has an empty id and drops out
    // once a filter with an owner is set.
    return filterId != Hash() && getActressId(filterId) != getActressId(catId);
}

}
