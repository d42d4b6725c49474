#include "screens/festa/Body.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "app/RestartSceneRoot.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "core/RxEx.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "screens/shop/GachaPtWin.h"
#include "screens/shop/RewardWin.h"
#include "screens/shop/exchange/ItemShop.h"
#include "tables/festa/FestaTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/marks/MiniAlertMark.h"
#include "ui/pages/FramePageController.h"
#include "ui/windows/SimpleDialog.h"
#include "ui/windows/Toast.h"
#include "ui/windows/WebViewManager.h"
#include <set>

namespace Pages::Frame::QuestTop::SubPages::FestaTop::Bodies {

COMPONENT(Base)

using engine::Stream, engine::Unit;
using Festas = Singleton<FestaTableAccessor>;

void Base::fields(engine::Fields& f) {
    f("banner_", banner_);
    f("buttons_", buttons_);
    f("btlBtn_", btlBtn_);
    f("scenaBtn_", scenaBtn_);
    f("scenaAlMk_", scenaAlMk_);
    f("rewardBtn_", rewardBtn_);
    f("detailBtn_", detailBtn_);
    f("shopBtn_", shopBtn_);
}

Stream<engine::Ref<Base>> Base::load(engine::RectTransform* parent, Place place) {
    const std::string name = Festas::Instance()->getBodyPrefab(place.page->data()->fesId);
    place.bundle = Configs::AssetPathConverter()->convertAssetBundlePath(name);
    return IO::AsyncAssetLoader::loadAssetBundleAssetAsync<engine::Object>(place.bundle, name)
        .flatMap([parent = engine::Ref<engine::RectTransform>(parent), place](const engine::Ref<engine::Object>& made) {
            engine::Ref<Base> body;
            if (made && parent) body = engine::instantiate(made.get(), parent.get())->get<Base>();
            if (!body) return Stream<engine::Ref<Base>>::value({});
            return body->setup(place).map([body](Unit) { return body; });
        });
}

Stream<Unit> Base::setup(const Place& place) {
    page_ = place.page;
    if (banner_) {
        const std::string picture = Festas::Instance()->getTopBanner(data().fesId);
        banner_->setup(place.texManager);
        banner_->load(picture, picture);
    }
    setupButtons(place);
    if (buttons_) page_->takeButtons(*buttons_);
    return Stream<Unit>::value({});
}

void Base::setupButtons(const Place& place) {
    const std::string id = data().id();
    const auto openPage = [id](const char* path, const std::string& title) {
        return [path = path + id, title] { WebView::Manager::create(path, title, nullptr); };
    };
    if (rewardBtn_)
        rewardBtn_->onClick.add(openPage("/web/festa/top?festa_id=", Configs::getMessageStr("WEBVIEW_MSG_REWARD")));
    if (detailBtn_)
        detailBtn_->onClick.add(openPage("/web/festa/detail?festa_id=",
                                         Configs::getMessageStr("P_QUESTTOP_MSG_FESTOP_RULE_WEBVIEW_TITLE")));
    if (shopBtn_) {
        shopBtn_->object()->setActive(Festas::Instance()->getShowShopButton(data().fesId));
        shopBtn_->onClick.add([this, textures = place.texManager] {
            Common::ItemShop::Body::show(textures, [self = engine::Ref<Base>(this)](bool isBoughtAnything) {
                Game::gcCollect();
                if (self && isBoughtAnything) self->onShopBought();
            });
        });
    }
    if (btlBtn_) {
        btlBtn_->onClick.add([this, go = place.onBattle] { go(data().fesId); });
        btlBtn_->OnClickDisabled.add([] { Common::Toast::tell("P_QUESTTOP_MSG_FESTOP_BTLBTN_ENDED_TOAST"); });
        btlBtn_->setInteractable(false);
    }
    if (scenaBtn_) {
        scenaBtn_->onClick.add([this, go = place.onScena] { go(data().fesId); });
        scenaAlMk_->setup(Common::MiniAlertMark::Body::Mode::AlertMark);
    }
}

void Base::update(float dt) {
    if (btlBtn_) btlBtn_->setInteractable(data().IsOpen());
    if (!scenaBtn_ || !scenaAlMk_->Body) return;
    scenaAlMk_->Body->amount = data().unreadSenaCnt;
    scenaAlMk_->update(dt);
}

bool Base::checkFestaIsEnded() const {
    if (!data().IsEnd()) return false;
    Main::showEnded();
    return true;
}

// --- what something has brought

// What only unlocks something isn't shown.
Stream<bool> Base::showRewards(const WebApi::Records<WebApi::Decoder::CommonRewardType>& rewards) {
    Common::RewardWin::Rwd shown(rewards);
    std::erase_if(shown.entries, [](const Common::RewardWin::Rwd::Entry& entry) {
        const auto* line = CatalogTableAccessor::lineOf(entry.catalogId);
        return !line || line->category == CatalogTableAccessor::Category::UnlockItem;
    });
    if (shown.entries.empty()) return Stream<bool>::value(false);
    return Common::RewardWin::withoutTapsBefore(RxEx::makeFromCB([shown](std::function<void()> done) {
               Common::RewardWin::Body::create(Configs::getMessageStr("P_QUESTTOP_MSG_FESTOP_GET_REWARD_TTL"),
                                               Game::TexManager(), shown, {.onClose = std::move(done)});
           }))
        .map([](Unit) { return true; });
}

Stream<Unit> Base::showGachaPoints() {
    return RxEx::makeFromCB([](std::function<void()> done) {
        Singleton<Common::GachaPtWin::Manager>::Instance()->tryOpenWindow([done](bool) { done(); });
    });
}

// The server names the first unread one each time. Who has declined it finds it in the list, and isn't asked again.
static std::set<base::Hash> declined_g;

Stream<Unit> Base::offerEpisode(base::Hash scenaId) {
    if (scenaId == base::Hash() || declined_g.contains(scenaId)) return Stream<Unit>::value({});
    return Sub::UI::SimpleWindow::SimpleDialog::ask(
               {Configs::getMessageStr("P_QUESTTOP_MSG_FESTOP_OPEN_NEW_SCENA_DIAG")})
        .flatMap([page = page_, scenaId](bool isYes) {
            if (!isYes) {
                if (declined_g.empty()) Restart::SceneRoot::addStaticResetProcess([] { declined_g.clear(); });
                declined_g.insert(scenaId);
            }
            if (!isYes || !page) return Stream<Unit>::value({});
            return page->playUnread(scenaId).map([page](Unit) {
                if (page) page->tellScenario(Main::EventId::ShowReward);
            });
        });
}

}
