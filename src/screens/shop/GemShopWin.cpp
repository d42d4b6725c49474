/*
 * Builds the gem shop window, its list of products and the short message window that Result opens.
 * Both public ways to create the shop pack their arguments into Options, and setup() wires the
 * buttons, gives the list a tap handler that leads to onCheckAndPayment(), and fills the list from
 * the payment table with what is on sale now. Each row then lays itself out from its ElemInfo in
 * Elem::reset(), by default higher where there is a bonus. The callbacks for closing are kept in
 * the body, because close() needs them later.
 */
#include "screens/shop/GemShopWin.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "core/time/ServerClock.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "engine/widgets/Image.h"
#include "screens/shop/GemPurchase.h"
#include "tables/items/CatalogTableAccessor.h"
#include "tables/items/Payment_ElementTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/WebViewManager.h"

namespace Common::GemShopWin {

COMPONENT(Body)
COMPONENT(Result)

using base::Hash;

// --- a product

namespace Holder {

COMPONENT(Elem)
COMPONENT(ScrollHolder)

void Elem::VisSwitcher::fields(engine::Fields& f) {
    f("include", include);
    f("obj", obj);
}

void Elem::fields(engine::Fields& f) {
    PageLayout::BaseHolders::Elem<ElemInfo>::fields(f);
    f("nameLbl_", nameLbl_);
    f("price_", price_);
    f("priceZAV_", priceZAV_);
    f("breakdown_", breakdown_);
    f("breakdownColor_", breakdownColor_);
    f("bonusImage_", bonusImage_);
    f("bonusIcons_", bonusIcons_);
    f("bonusNameLbl_", bonusNameLbl_);
    f("bonusAmountLbl_", bonusAmountLbl_);
    f("bonusLimitLbl_", bonusLimitLbl_);
    f("visFreeGem_", visFreeGem_);
    f("visBonus_", visBonus_);
    f("normalHeight_", normalHeight_);
    f("bonusHeight_", bonusHeight_);
}

// Gives an empty text as soon as there are no free gems, whatever the paid amount. Otherwise the
// message gets the two amounts and an opening and a closing colour tag as its arguments, so the
// wording decides which part is coloured.
std::string Elem::calcBreakdown(int paid, int free, engine::Colour colour) {
    if (free == 0) return "";
    // Room for eight hex digits and the closing zero.
    char code[9];
    // Clamping keeps a channel within 0 to 255, so that it fits two digits. The result is cut, not
    // rounded: 0.5 gives 127, written 7f.
    auto part = [](float channel) { return unsigned(std::clamp(channel, 0.f, 1.f) * 255); };
    snprintf(code, sizeof code, "%02x%02x%02x%02x", part(colour.r), part(colour.g), part(colour.b), part(colour.a));
    return base::format(Configs::getMessageStr("GEM_SHOP_MSG_ITEM_BREAKDOWN"), paid, free,
                        "<color=#" + std::string(code) + ">", "</color>");
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const PageLayout::BaseHolders::Entry& entry) {
    // The cast is unchecked, so whatever is pushed into this list must be an ElemInfo. The
    // reference stays valid during the call because the entry itself still holds the product.
    const ElemInfo& info = *std::static_pointer_cast<ElemInfo>(entry);
    const bool hasBonus = info.bonusId != Hash();
    // Despite its name this is the height of the row, and calcWidth() reports it to the list. It
    // is set ahead of the base reset, so that a question from there on gets the value for this
    // product and not the one before it.
    width_ = hasBonus ? bonusHeight_ : normalHeight_;
    PageLayout::BaseHolders::Elem<ElemInfo>::reset(parent, entry);
    rectTransform()->setHeight(width_);

    nameLbl_->setText(info.name);
    breakdown_->setText(calcBreakdown(info.pgem, info.fgem, breakdownColor_));
    price_->object()->setActive(true);
    // May be missing. Where it exists it is hidden for every product, and only price_ gets a
    // value.
    if (priceZAV_) priceZAV_->object()->setActive(false);
    price_->setValue(info.price);
    // An object is shown when the condition equals its include flag, so one list can hold objects
    // for a case and for its opposite. With 0 free gems, those in visFreeGem_ with include false
    // are shown and those with true are hidden.
    auto show = [](const std::vector<VisSwitcher>& switchers, bool isSo) {
        for (const VisSwitcher& each : switchers)
            if (each.obj) each.obj->setActive(isSo == each.include);
    };
    show(visFreeGem_, info.fgem > 0);
    show(visBonus_, hasBonus);
    // The bonus texts and picture are written only here, so without a bonus they keep their former
    // content, and visBonus_ is what can take them out of sight.
    if (hasBonus) showBonus(info);
}

void Elem::showBonus(const ElemInfo& info) {
    if (bonusImage_) { // more than there are pictures for look like the most
        // Counted from one, with 0 for no picture. With three pictures, an amount of 2 takes the
        // second, 5 the third, and -1 none, because it is raised to 0 before the cast to an
        // unsigned type. An empty list gives 0 as well, so the index below can't wrap around.
        const size_t icon = std::min(size_t(std::max(info.bonusAmount, 0)), bonusIcons_.size());
        bonusImage_->setEnabled(icon > 0);
        if (icon > 0) {
            bonusImage_->setSprite(bonusIcons_[icon - 1].get());
            bonusImage_->setNativeSize();
        }
    }
    bonusNameLbl_->setText(CatalogTableAccessor::nameOf(info.bonusId));
    bonusAmountLbl_->setText(std::to_string(info.bonusAmount));
    // The parent of the label is switched, so that whatever surrounds the text disappears with it
    // when no end is to be shown.
    bonusLimitLbl_->transform()->parent()->object()->setActive(info.expireAt.has_value());
    bonusLimitLbl_->setText(ExpireCheck::getDurationText(info.expireAt.value_or(0)));
}

}

// --- the window

void Body::fields(engine::Fields& f) {
    f("closeBtn_", closeBtn_);
    f("itemHolder_", itemHolder_);
    f("webviewButton_", webviewButton_, 3);
    f("emptyText_", emptyText_);
}

void Body::create(TexMngr* texMngr, Action onClose, engine::RectTransform* parent, OnClosed onClosed) {
    create({false, texMngr, std::move(onClose), parent, std::move(onClosed)});
}
void Body::createForSeasonal(TexMngr* texMngr, Action onClose, engine::RectTransform* parent, OnClosed onClosed) {
    create({true, texMngr, std::move(onClose), parent, std::move(onClosed)});
}

void Body::create(const Options& options) {
    // The back button doesn't pass through Body::close(), so it hands on onClosed but doesn't run
    // onClose.
    auto back = [onClosed = options.onClosed](SimpleWindow* window) { window->close(false, onClosed); };
    // The options are captured by value, so the setup callback doesn't depend on the caller's
    // object still being there.
    SimpleWindow::create<Body>(
        options.parent ? options.parent : Pages::FramePageController::WindowRoot(), "GemShopWindow",
        {.size = engine::Vector2(), .backButtonCallback = back, .showCloseButton = false, .showBodyFrame = false},
        [options](Body* body) { body->setup(options); });
}

void Body::setup(const Options& options) {
    parent_ = options.parent ? options.parent : Pages::FramePageController::WindowRoot();
    texManager_ = options.texMngr;
    onClose_ = options.onClose;
    onClosed_ = options.onClosed;
    // Must be set before the empty text is chosen and before resetItemHolder(), which filters by
    // it.
    isSeasonal_ = options.isSeasonal;
    closeBtn_->onClick.add([this] { close(); });
    emptyText_->setText(
        Configs::getMessageStr(isSeasonal_ ? "GEM_SHOP_MSG_LISTEMPTY_SEASONAL" : "GEM_SHOP_MSG_LISTEMPTY"));
    itemHolder_->setup(texManager_, [this](const ProductPtr& product) { onCheckAndPayment(product); });
    resetItemHolder();
    static constexpr const char* pages[] = {"currency", "commercial", "fund"};
    // Buttons and pages are paired by position up to the shorter of the two. With two buttons,
    // "fund" gets none; a fourth button would get no handler.
    for (size_t i = 0; i < std::min(webviewButton_.size(), std::size(pages)); i++)
        webviewButton_[i]->onClick.add([page = pages[i]] {
            Game::gcCollect();
            WebView::Manager::create(page, nullptr);
        });
}

// onClose_ runs while the window is still open, and onClosed_ is handed to the window. Without a
// parent window nothing is closed and onClosed_ is not handed on.
void Body::close() {
    Game::gcCollect();
    if (onClose_) onClose_();
    if (Parent()) Parent()->close(false, onClosed_);
}

// Only an amount of exactly 1 gets the bare name. The list passes paid and free gems together, so
// 50 paid and 10 free give the message with 60.
std::string Body::calcName(Hash catId, int amount) {
    return amount == 1 ? CatalogTableAccessor::nameOf(catId)
                       : base::format(Configs::getMessageStr("GEM_SHOP_MSG_ITEM_NAME"),
                                      CatalogTableAccessor::nameOf(catId), amount);
}

void Body::resetItemHolder() {
    itemHolder_->object()->setActive(true);
    // Emptied first, so that a second call doesn't list the products twice.
    itemHolder_->removeAll();
    const auto& products = *Singleton<Payment_ElementTableAccessor>::Instance();
    // Read once for the whole pass, so that every product is judged by the same moment.
    const base::DateTime now = Timer::ServerClock::CurrentJP();
    auto time = [](std::string_view text) { return Timer::Statics::getJPTimeFromTableStr(text); };
    for (Hash key : products.HashKeys()) {
        const base::DateTime end = time(products.getEndAt(key));
        if (!Timer::Statics::isIn(now, time(products.getStartAt(key)), end)) continue;
        // The seasonal shop leaves out what has no bonus, but the ordinary one also lists what has
        // one.
        if (isSeasonal_ && products.getBonusId(key) == Hash()) continue;
        auto product = std::make_shared<Holder::ElemInfo>();
        product->cId = products.getCatId(key);
        product->sortPriority = products.getSortPriority(key);
        product->spriteName_ = products.getIcon(key);
        product->pgem = int(products.getPgem(key));
        product->fgem = int(products.getFgem(key));
        // This price and the product id below both come from the Android columns and belong
        // together: change one and the other has to follow.
        product->price = int(products.getAndroid_yen_tax(key));
        product->bonusId = products.getBonusId(key);
        product->bonusAmount = int(products.getBonusAmount(key));
        // The flag decides only whether the end is shown. A product without it still leaves the
        // list at its end, by the check above.
        if (products.getShowEndAt(key)) product->expireAt = Timer::Statics::getUTS(end);
        product->productId = products.getAndroid_productId(key);
        product->name = calcName(product->cId, product->pgem + product->fgem);
        itemHolder_->push(product);
    }
    // Asked of the list after all pushes, so the text also appears when the table has products but
    // none passed the filters.
    emptyText_->object()->setActive(!itemHolder_->firstElemData());
}

// --- after a purchase

void Result::fields(engine::Fields& f) {
    f("closeBtn_", closeBtn_);
    f("title_", title_);
    f("desc_", desc_);
}

void Result::create(Body::OnClosed onClosed, engine::RectTransform* parent) {
    using Sub::UI::SimpleWindow::SimpleWindow;
    // Shared by the back button and the close button, so onClosed is handed on either way.
    auto leave = [onClosed](SimpleWindow* window) { window->close(false, onClosed); };
    SimpleWindow::create<Result>(
        parent ? parent : Pages::FramePageController::WindowRoot(), "GemShopResultWin",
        {.size = engine::Vector2(), .backButtonCallback = leave, .showCloseButton = false, .showBodyFrame = false},
        [leave](Result* body) {
            body->closeBtn_->onClick.add([=] { leave(body->Parent()); });
            body->title_->setText(Configs::getMessageStr("GEM_SHOP_MSG_PAY_SUCCESS_TITLE"));
            body->desc_->setText(Configs::getMessageStr("GEM_SHOP_MSG_PAY_SUCCES"));
        });
}

}
