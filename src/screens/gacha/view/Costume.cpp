/*
 * Lets the player look through costumes and accessories, see them worn on the stage and exchange a
 * resource for them. When the manager's current exchange changes, the list is filled anew from its
 * elements and the prize table, and one item is selected. The selection drives both the detail
 * view with its button and the stage, where the states compare it with lastItemInfo_ to know when
 * to change the model. A confirmed exchange goes to the server, and its answer marks the item as
 * got, which the list and the button then read.
 */
#include "screens/gacha/view/Costume.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "core/time/ServerClock.h"
#include "engine/animation/Animator.h"
#include "engine/widgets/Canvas.h"
#include "net/webapi/caller/Gacha.h"
#include "net/webapi/records/Gacha.h"
#include "screens/gacha/view/GachaView.h"
#include "screens/gacha/view/MonitorUI.h"
#include "screens/shop/GemShopWin.h"
#include "sound/Player.h"
#include "tables/gacha/Gacha_ExchangeTableAccessor.h"
#include "tables/gacha/Gacha_Exchange_PrizeTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/LoadingMark.h"
#include "ui/marks/ResourceIcon.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleDialog.h"
#include "ui/windows/Toast.h"
#include "user/Chara.h"
#include "user/UserStatus.h"

namespace Pages::Frame::GachaTop::SubPages::GachaView::CategoryRoot {

COMPONENT(Costume)

using base::Hash;
using Category = CatalogTableAccessor::Category;
using Diagnostics::Error;
using Sub::UI::SimpleWindow::SimpleDialog;

// --- the list

namespace CostumeHolder {

COMPONENT(ElemAttachment)
COMPONENT(ScrollHolder)

std::shared_ptr<ElemInfo> ElemInfo::create(const GachaManager::Elem& elem, Hash movieChara, float sortPriority) {
    const auto* line = CatalogTableAccessor::lineOf(elem.catId);
    const bool isCostume = line && line->category == Category::Costume;
    // Other categories, and ids without a line in the catalog, end here with null;
    // refreshInfoView() leaves such an item out.
    if (!isCostume && !(line && line->category == Category::Accessory)) {
        Error::stop("invalid catalog id. catalog name:" + CatalogTableAccessor::nameOf(elem.catId));
        return nullptr;
    }
    Hash costume;
    std::vector<Hash> accessories;
    // Collects what is worn along with the item: the accessories, but just the first costume. An
    // accessory X with the attachments costume C, accessory B and costume D gives costume C and
    // accessories X, B. A costume K with the same attachments gives costume K and accessory B.
    for (Hash id : elem.attachmentIds) {
        const auto* more = CatalogTableAccessor::lineOf(id);
        if (more && more->category == Category::Accessory) accessories.push_back(id);
        if (more && more->category == Category::Costume && costume == Hash()) costume = id;
    }
    if (isCostume)
        costume = elem.catId;
    else
        accessories.insert(accessories.begin(), elem.catId);

    const std::shared_ptr<ElemInfo> info(new ElemInfo(Told{.id = elem.catId,
                                                           .sortPriority = sortPriority,
                                                           .name = Configs::getMessageStr(line->getName()),
                                                           .desc = Configs::getMessageStr(line->getDesc()),
                                                           .category = line->category}));
    info->costId = elem.costId;
    info->costAmt = elem.costAmt;
    info->attachmentIds = elem.attachmentIds;
    // Goes by index with attachmentIds: exchange() reads both at the same position, so they need
    // the same length.
    info->attachmentAmt = elem.attachmentAmt;
    info->movieChara = std::make_shared<UserData::Chara>(movieChara, 1, 0, 0, 0, costume, accessories, nullptr, nullptr,
                                                         nullptr, nullptr, Hash());
    const auto status = UserStatus::Instance();
    info->isAlreadyGot = std::ranges::count(isCostume ? status->costumeList : status->accessoryList, elem.catId);
    return info;
}

void ElemAttachment::fields(engine::Fields& f) {
    f("gotMark4Smpl_", gotMark4Smpl_);
    f("gotMark4Dtl_", gotMark4Dtl_);
    f("selFrame_", selFrame_);
}

// Reads the flags of the info on each update, so select() and exchange() change what is seen just
// by setting them. Each mode has its own mark for items already got, while the selection frame
// belongs to the simple mode.
void ElemAttachment::update(float, ShowMode showMode) {
    if (!info_) return;
    const bool isSimple = showMode == ShowMode::Simple, isGot = static_cast<const ElemInfo&>(*info_).isAlreadyGot;
    gotMark4Smpl_->setActive(isSimple && isGot);
    gotMark4Dtl_->setActive(!isSimple && isGot);
    selFrame_->setActive(isSimple && info_->isSelected);
}

void ScrollHolder::setup(TexClusterForImage::ManagerRoot* texMngr, std::function<void(bool)> onSelected) {
    ScrollHolder_Old::setup(texMngr, [this, onSelected](const Info& info) {
        // Compared before select() overwrites SelInfo. A tap on the same item calls onSelected
        // too, with false.
        const bool isChanged = info != SelInfo;
        select(std::static_pointer_cast<ElemInfo>(info));
        onSelected(isChanged);
    });
}

void ScrollHolder::select(const Item& item) {
    // The old flag is cleared before the new one is set, so selecting the same item again leaves
    // it selected. The item must not be null.
    if (SelInfo) SelInfo->isSelected = false;
    SelInfo = item;
    SelInfo->isSelected = true;
}

void ScrollHolder::push(const Item& item) {
    const auto key = [](const Common::CatalogHolder::ElemInfo& each) {
        // Pairs compare by the flag first, and false is less than true: an item not yet got with
        // priority 5 has a lower key than one already got with priority 1. The priority decides
        // between items with the same flag.
        return std::pair(static_cast<const ElemInfo&>(each).isAlreadyGot, each.sortPriority);
    };
    ScrollHolder_Old::push(item, true, [key](const auto& a, const auto& b, bool) { return key(a) < key(b) ? 1 : 0; });
}

void ScrollHolder::removeAll() {
    // Without this, autoSelectOne() would find the old item still selected and pick none from the
    // new list.
    SelInfo = nullptr;
    ScrollHolder_Old::removeAll();
}

void ScrollHolder::autoSelectOne() {
    // Doesn't call onSelected, so the caller has to refresh the detail view itself.
    if (!SelInfo && firstElemData()) select(std::static_pointer_cast<ElemInfo>(infoOf(firstElemData())));
}

}

// --- the category

void Costume::DetailView::fields(engine::Fields& f) {
    f("rootCG", rootCG);
    f("nameLbl", nameLbl);
    f("descLbl", descLbl);
    f("costAmtLbl", costAmtLbl);
    f("costIcon", costIcon);
    f("costValidCol", costValidCol);
    f("costInvalidCol", costInvalidCol);
    f("withOmakeMk", withOmakeMk, "FadeIn > Idle*");
}

void Costume::fields(engine::Fields& f) {
    Base::fields(f);
    f("detailView_", detailView_);
    f("holder_", holder_);
    f("submitBtn_", submitBtn_);
    f("fragmentAnim_", fragmentAnim_);
    f("omakeBtn_", omakeBtn_);
}

void Costume::show(GachaView::Main* parent, TexManager* texMngr) {
    Base::show(parent, texMngr);
    holder_->setup(texMngr, [this](bool isChanged) {
        if (!isChanged) return;
        Sound::Player::playSE("button_positive");
        refreshDetView();
    });
    // With nothing selected yet, this hides the details and disables the button until the first
    // list arrives.
    refreshDetView();
    submitBtn_->onClick.add([this] { onSubmit(); });
    if (omakeBtn_) omakeBtn_->onClick.add([this] { onClickDetail(); });
}

void Costume::update(float dt) {
    Base::update(dt);
    const auto exchange = GachaMngr()->CurExchgr();
    if (!exchange || exchange == lastExchInfo_) return;
    lastExchInfo_ = exchange;
    refreshInfoView();
}

void Costume::refreshInfoView() {
    const std::string table = Singleton<Gacha_ExchangeTableAccessor>::Instance()->getPrize(lastExchInfo_->id);
    if (table.empty()) return Error::warn("invalid EInfo");
    const Gacha_Exchange_PrizeTableAccessor prizes(table);
    holder_->removeAll();
    // The key at position i goes with the element at position i, so the order of both must agree.
    // With 5 keys and 3 elements, the loop runs 3 times.
    for (size_t i = 0; i < std::min(prizes.HashKeys().size(), lastExchInfo_->elems.size()); i++) {
        const Hash key = prizes.HashKeys()[i];
        if (auto info = CostumeHolder::ElemInfo::create(lastExchInfo_->elems[i], prizes.getMovieCharaId(key),
                                                        prizes.getSortPriority(key)))
            holder_->push(info);
    }
    holder_->autoSelectOne();
    refreshDetView();
}

Costume::TradeStatus Costume::getTradeStatus(const Item& item) {
    // Checked before the cost, so the other two results imply an item that isn't null;
    // refreshDetView() relies on this. With a cost of 300, having 299 is LackCost and having 300
    // is Enable.
    if (!item || item->isAlreadyGot) return TradeStatus::Invalid;
    return UserStatus::Instance()->getResourceCount(item->costId) < item->costAmt ? TradeStatus::LackCost
                                                                                  : TradeStatus::Enable;
}

void Costume::refreshDetView() {
    const Item& item = CurSelInfo();
    const TradeStatus status = getTradeStatus(item);
    detailView_.rootCG->setAlpha(item ? 1 : 0);
    // A lack of gems leaves the button on, because onSubmit() then opens the gem shop. A lack of
    // another resource turns it off.
    submitBtn_->setInteractable(
        status == TradeStatus::Enable ||
        (status == TradeStatus::LackCost && item->costId == Common::ResourceIcon::Static::GemCatId()));
    if (fragmentAnim_) fragmentAnim_->setActive(status == TradeStatus::Enable);
    // The texts keep their old values here, out of sight at alpha 0.
    if (!item) return;
    const auto* line = CatalogTableAccessor::lineOf(item->id);
    detailView_.nameLbl->setText(Configs::getMessageStr(line->getName()));
    detailView_.descLbl->setText(Configs::getMessageStr(line->getDesc()));
    detailView_.costIcon->reset(item->costId);
    detailView_.costAmtLbl->setValue(double(item->costAmt));
    detailView_.costAmtLbl->setColour(status == TradeStatus::LackCost ? detailView_.costInvalidCol
                                                                      : detailView_.costValidCol);
    if (!detailView_.withOmakeMk) return;
    detailView_.withOmakeMk->object()->setActive(!item->attachmentIds.empty());
    if (!item->attachmentIds.empty()) detailView_.withOmakeMk->play("FadeIn", 0, 0);
}

// --- the exchange

void Costume::onSubmit() {
    const Item item = CurSelInfo();
    if (!item) return;
    // By the rule for the button in refreshDetView(), a tap that gets here means a lack of gems.
    // The callback refreshes the view, as the player may have enough by then, and is tied to the
    // life of this object.
    if (getTradeStatus(item) != TradeStatus::Enable)
        return Common::GemShopWin::Body::create(texMngr_, engine::whileAlive(*this, [this] { refreshDetView(); }));
    // Goes by the server's clock, before the question is put. When the time equals expireAt, the
    // exchange may still go on.
    if (lastExchInfo_->expireAt < Timer::ServerClock::CurrentUTS()) {
        SimpleDialog::tell({.text = Configs::getMessageStr("P_GCH_MSG_TOP_GACHA_TIME_OVER"), .mayGoBack = false},
                           [] { FramePageController::transHomePage(false); });
        return;
    }
    using Shape = SimpleDialog::ButtonInfo::ShapeType;
    auto close = [](SimpleDialog*) { return true; };
    SimpleDialog::create(FramePageController::WindowRoot(), "",
                         base::format(Configs::getMessageStr("P_GCH_MSG_TOP_CR_COS_PLAY_CNFRM"), lastExchInfo_->Name(),
                                      CatalogTableAccessor::nameOf(item->costId), int(item->costAmt),
                                      CatalogTableAccessor::nameOf(item->id)),
                         SimpleDialog::Buttons{{Configs::getMessageStr("SYSTEM_MSG_DIALOG_NO"), close, Shape::Negative,
                                                true, "button_negative"},
                                               {Configs::getMessageStr("SYSTEM_MSG_DIALOG_YES"),
                                                [self = engine::Ref<Costume>(this), item](SimpleDialog*) {
                                                    // The view may be gone when the player answers,
                                                    // hence the check. The item was captured, so a later
                                                    // selection doesn't change which one is exchanged.
                                                    if (self) self->exchange(item);
                                                    return true;
                                                },
                                                Shape::Custom1, true, "button_confirm"}},
                         close);
}

void Costume::exchange(const Item& item) {
    using Answer = WebApi::Decoder::Api::Gacha::Exchange;
    auto tell = [](const char* format, Hash id, int64_t amount) {
        Common::Toast::Root::show(
            Common::Toast::Mode::Gorgeous,
            base::format(Configs::getMessageStr(format), CatalogTableAccessor::nameOf(id), amount), true);
    };
    WebApi::Caller::api_gacha_exchange(
        {{"gexch_id", gachaKeyOf(*lastExchInfo_)},
         {"catalog_id", Singleton<CatalogTableAccessor>::Instance()->getKeyFromHash(item->id)}},
        Common::connecting([tell, item, self = engine::Ref<Costume>(this)](const Answer& answer) {
            // The answer is handled even if the view is gone: the callback holds tell and item
            // itself, and just the refresh at the end needs self.
            const auto result = answer.Result();
            for (WebApi::Decoder::CommonRewardType reward : result.Rewards())
                tell("P_GCH_MSG_TOP_CR_COS_PLAY_RESULT", StrId::cnv(reward.CatalogId()), reward.Amount());
            for (size_t i = 0; i < item->attachmentIds.size(); i++)
                tell("P_GCH_MSG_TOP_CR_COS_PLAY_RESULT_OMAKE", item->attachmentIds[i], item->attachmentAmt[i]);
            UserStatus::Instance()->updateUserParams(result.Inventory(), result.Resource(),
                                                     WebApi::Decoder::CommonMaxResourceType());
            // Set before the refresh, which then finds TradeStatus::Invalid and turns the button
            // off.
            item->isAlreadyGot = true;
            if (self) self->refreshDetView();
        }));
}

// --- who wears it

std::shared_ptr<UserData::Chara> Costume::FirstChara() {
    // Also notes which item the stage is being dressed for; the states compare this with the
    // selection to see whether the model is out of date.
    lastItemInfo_ = CurSelInfo();
    return lastItemInfo_ ? lastItemInfo_->movieChara : nullptr;
}

void Costume::SMStateIdle::enter() { Tgt().Monitor()->doorIsOpen = true; }
void Costume::SMStateIdle::tick() {
    auto& target = static_cast<Costume&>(Tgt());
    if (target.followCurEntry && target.lastItemInfo_ != target.CurSelInfo()) transition(Root().WaitModel());
}
void Costume::SMStateWaitModel::enter() {
    Tgt().Monitor()->doorIsOpen = false;
    // Null differs from any selected item, so tick() asks for a model even if the player has gone
    // back to the one shown before.
    static_cast<Costume&>(Tgt()).lastItemInfo_ = nullptr;
}
void Costume::SMStateWaitModel::tick() {
    constexpr float ReloadDelay = 0.5f;
    auto& target = static_cast<Costume&>(Tgt());
    if (timeCnt_ > ReloadDelay && target.followCurEntry && target.lastItemInfo_ != target.CurSelInfo()) {
        // FirstChara() updates lastItemInfo_, so the next tick doesn't ask again for the same
        // item. Another selection during the load comes through here once more, and changeModel()
        // then replaces the running load.
        if (auto chara = target.FirstChara()) target.changeModel(chara, false, [&target] { target.refreshMonitor(); });
        return;
    }
    // With nothing selected lastItemInfo_ stays null, so the state goes on waiting with the door
    // closed.
    if (!target.IsLoadingNow() && target.lastItemInfo_) transition(Root().Idle());
}

}
