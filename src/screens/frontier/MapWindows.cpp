#include "screens/frontier/MapWindows.h"
#include "base/Format.h"
#include "core/RxEx.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/frontier/Shared.h"
#include "screens/party/PartyEditFullWindow.h"
#include "screens/party/PartyEditManager.h"
#include "screens/shop/GemShopWin.h"
#include "tables/CatalogTableAccessor.h"
#include "tables/DefinesTableAccessor.h"
#include "tables/FroMessageTableAccessor.h"
#include "tables/Frontier_MapTableAccessor.h"
#include "ui/SimpleDialog.h"
#include "ui/TimeG.h"
#include "ui/UIButtonEx.h"
#include "ui/UITextEx.h"
#include "ui/pages/FramePageController.h"
#include "user/Chara.h"
#include "user/Unit.h"
#include "user/UserStatus.h"

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

COMPONENT(GiftWin)
COMPONENT(SkipPartyWin)
COMPONENT(MapInfoWin)

using Sub::UI::SimpleWindow::SimpleDialog, Sub::UI::SimpleWindow::SimpleWindow;
using TexManager = TexClusterForImage::ManagerRoot;
using PartyTop::PartyEditManager;
using Mode = PartyEditManager::Mode;

// --- what a full gauge brings

void GiftWin::fields(engine::Fields& f) {
    f("icons_", icons_);
    f("buttons_", buttons_);
}

engine::Stream<int> GiftWin::choose(TexManager* texManager, std::vector<Gift> gifts) {
    return RxEx::makeFromCB<int>([=](std::function<void(int)> onChosen) {
        SimpleWindow::create<GiftWin>(
            FramePageController::WindowRoot(), "FrontierGiftWindow",
            {.size = engine::Vector2(640, 680), .showCloseButton = false, .showBodyFrame = false},
            [=](GiftWin* window) { window->setup(texManager, gifts, onChosen); });
    });
}

void GiftWin::setup(TexManager* texManager, const std::vector<Gift>& gifts, const std::function<void(int)>& onChosen) {
    for (size_t i = 0; i < buttons_.size(); i++) {
        const bool isThere = i < gifts.size();
        buttons_[i]->object()->setActive(isThere);
        if (!isThere) continue;
        icons_[i]->show(texManager, gifts[i].item, 1, false);
        buttons_[i]->setLabel(gifts[i].name);
        buttons_[i]->onClick.add([=, this] { confirm(gifts[i].index, gifts[i].name, onChosen); });
    }
}

void GiftWin::confirm(int index, const std::string& name, const std::function<void(int)>& onChosen) {
    SimpleDialog::ask(base::format(text("GIFT_ASK"), name)).bindTo(*this).subscribe([=, this](bool isYes) {
        if (isYes) close([=] { onChosen(index); });
    });
}

// --- who goes in the player's place

void SkipPartyWin::fields(engine::Fields& f) {
    f("desc_", desc_);
    f("name_", name_);
    f("faces_", faces_);
    f("previousButton_", previousButton_);
    f("nextButton_", nextButton_);
    f("editButton_", editButton_);
    f("goButton_", goButton_);
    f("closeButton_", closeButton_);
}

void SkipPartyWin::create(TexManager* texManager, int64_t tickets, std::function<void()> onSubmit) {
    SimpleWindow::create<SkipPartyWin>(FramePageController::WindowRoot(), "FrontierSkipPartyWindow",
                                       {.size = engine::Vector2(640, 560),
                                        .backButtonCallback = SimpleWindow::closing(),
                                        .showCloseButton = false,
                                        .showBodyFrame = false},
                                       [=](SkipPartyWin* window) { window->setup(texManager, tickets, onSubmit); });
}

void SkipPartyWin::setup(TexManager* texManager, int64_t tickets, const std::function<void()>& onSubmit) {
    const auto* ticket = Singleton<CatalogTableAccessor>::Instance()->get(base::hashName("ticket_012_01"));
    desc_->setText(
        base::format(text("SKIPREQUESTWIN_DESC"), ticket ? Configs::getMessageStr(ticket->getName()) : "", tickets));
    for (const auto& face : faces_) face->setup(texManager);
    const auto now = [] { return PartyEditManager::Instance()->showingNormalPartyIdx; };
    previousButton_->onClick.add([=, this] { show(now() - 1); });
    nextButton_->onClick.add([=, this] { show(now() + 1); });
    editButton_->onClick.add([=, this] {
        Common::FullscreenWindow::PartyEditFullWindow::show(texManager, Mode::Normal, now(), true,
                                                            [now, self = engine::Ref<SkipPartyWin>(this)] {
                                                                if (self) self->show(now());
                                                            });
    });
    goButton_->onClick.add([=, this] { close(onSubmit); });
    closeButton_->onClick.add([this] { close(); });
    show(now());
}

void SkipPartyWin::show(int party) {
    const auto manager = PartyEditManager::Instance();
    manager->showingNormalPartyIdx = party;
    previousButton_->object()->setActive(party > 0);
    nextButton_->object()->setActive(party + 1 < PartyEditManager::PartySetting().getPartyCount(Mode::Normal));
    name_->setText(base::format(text("SKIPREQUESTWIN_PARTY"), party + 1));
    for (size_t slot = 0; slot < faces_.size(); slot++) {
        const auto unit = manager->getPartySlot(Mode::Normal, party, int(slot));
        const bool isThere = unit && unit->Character();
        faces_[slot]->object()->setActive(isThere);
        if (isThere) faces_[slot]->load(*unit->Character());
    }
}

// --- a map

void MapInfoWin::fields(engine::Fields& f) {
    f("name_", name_);
    f("rest_", rest_);
    f("clearRewards_", clearRewards_);
    f("completeRewards_", completeRewards_);
    f("skipRoot_", skipRoot_);
    f("goldButton_", goldButton_);
    f("gemButton_", gemButton_);
    f("closeButton_", closeButton_);
}

void MapInfoWin::create(TexManager* texManager, const std::shared_ptr<const MapData>& map, OnSkip onSkip) {
    SimpleWindow::create<MapInfoWin>(FramePageController::WindowRoot(), "FrontierMapInfoWindow",
                                     {.size = engine::Vector2(640, 720),
                                      .backButtonCallback = SimpleWindow::closing(),
                                      .showCloseButton = false,
                                      .showBodyFrame = false},
                                     [=](MapInfoWin* window) { window->setup(texManager, *map, onSkip); });
}

static void showRewards(const std::vector<engine::Ref<RewardIcon>>& icons, TexManager* texManager,
                        const Changes::Rewards& rewards, bool isGot) {
    for (size_t i = 0; i < icons.size(); i++) {
        const bool isThere = rewards && i < rewards.size();
        icons[i]->show(texManager, isThere ? StrId::cnv(rewards[i].CatalogId()) : base::Hash(),
                       isThere ? rewards[i].Amount() : 0, isGot);
    }
}

void MapInfoWin::setup(TexManager* texManager, const MapData& map, const OnSkip& onSkip) {
    const auto maps = Singleton<Frontier_MapTableAccessor>::Instance();
    const auto& resource = UserStatus::Instance()->resource;
    name_->setText(Singleton<FroMessageTableAccessor>::Instance()->getMessage(maps->getName(map.id()), map.id()));
    rest_->setText(Common::TimeG::ExpireChecker::getRemDuraStr(map.endAt.value_or(0)));
    showRewards(clearRewards_, texManager, map.clearRewards, map.isClear());
    showRewards(completeRewards_, texManager, map.completeRewards, map.isComplete());

    const int64_t gold = int64_t(maps->getGiveUpCost(map.id()));
    const int64_t gems = Singleton<DefinesTableAccessor>::Instance()->frontierGiveupPrice;
    const bool canSkip = !map.isClear();
    const std::string whyNot = text(canSkip ? "TOAST_NOT_ENOUGH_GOLD" : "TOAST_NO_NEED_MAP_SKIP");
    skipRoot_->setActive(maps->getCanGiveUp(map.id()));
    goldButton_->setLabel(base::format(text("MAP_SKIP_GOLD"), gold));
    gemButton_->setLabel(base::format(text("MAP_SKIP_GEM"), gems));
    goldButton_->setInteractable(canSkip && resource.Gold() >= gold);
    gemButton_->setInteractable(canSkip);
    for (const auto& button : {goldButton_, gemButton_}) button->OnClickDisabled.add([whyNot] { toast(whyNot); });
    const auto ask = [=, this](bool withGold, int64_t price) {
        SimpleDialog::ask(
            base::format(text(withGold ? "PAYMENT_MAP_GOLD_SKIP_DESC" : "PAYMENT_MAP_GEM_SKIP_DESC"), price),
            text("PAYMENT_MAP_SKIP_TITLE"))
            .bindTo(*this)
            .subscribe([=, this](bool isYes) {
                if (isYes) close([=] { onSkip(withGold); });
            });
    };
    goldButton_->onClick.add([=] { ask(true, gold); });
    gemButton_->onClick.add([=] {
        if (UserStatus::Instance()->resource.Gem() < gems)
            Common::GemShopWin::Body::create(texManager);
        else
            ask(false, gems);
    });
    closeButton_->onClick.add([this] { close(); });
}

}
