#include "screens/home/analyze/ResultWindow.h"
#include "app/Configs.h"
#include "app/OptionParameters.h"
#include "base/Format.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "engine/RectTransform.h"
#include "net/webapi/records/CommonReward.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/shop/RewardWin.h"
#include "sound/Player.h"
#include "tables/DefinesTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/controls/FavBtn.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/marks/ResourceIcon.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleDialog.h"
#include "ui/windows/Toast.h"
#include "user/UserStatus.h"

namespace Pages::Frame::HomeTop::AnalyzeWin::ResultWindow {

COMPONENT(Elem)
COMPONENT(ScrollHolder)
COMPONENT(MultiBody)

using base::Hash;
using Category = CatalogTableAccessor::Category;
using Sub::UI::SimpleWindow::SimpleDialog, Sub::UI::SimpleWindow::SimpleWindow;
using namespace Common::PageLayout::BaseHolders;

// --- a reward

static auto pieceOf(const auto& list, std::optional<int64_t> number) {
    return number ? list.getUnique(*number, false) : nullptr;
}

ElemInfo::ElemInfo(const WebApi::Decoder::CommonRewardType& reward)
    : id(StrId::cnv(reward.CatalogId())), amount(reward.Amount()) {
    const Category category = CatalogTableAccessor::categoryOf(id);
    const auto user = UserStatus::Instance();
    if (category == Category::WeaponS || category == Category::WeaponL)
        data = wepData = pieceOf(user->weaponList, reward.Number());
    if (category == Category::EquipA || category == Category::EquipL)
        data = equipData = pieceOf(user->equipmentList, reward.Number());
}

void Elem::fields(engine::Fields& f) {
    Common::PageLayout::BaseHolders::Elem<ElemInfo>::fields(f);
    f("icon_", icon_);
    f("amount_", amount_);
    f("favBtn_", favBtn_);
}

void Elem::firstInitialize(SlidableDirectionType slidableDirection, TexManager* texMngr) {
    Common::PageLayout::BaseHolders::Elem<ElemInfo>::firstInitialize(slidableDirection, texMngr);
    icon_->setup(texMngr);
    favBtn_->setup([this] { showIcon(); });
}

void Elem::showIcon() { Info()->data ? icon_->load(Info()->data.get()) : icon_->load(Info()->id); }

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Entry& info) {
    Common::PageLayout::BaseHolders::Elem<ElemInfo>::reset(parent, info);
    showIcon();
    const int64_t amount = Info()->amount;
    amount_->setText(std::to_string(amount));
    if (amount >= 10000) {
        const float scale = amount >= 100000 ? 0.75f : 0.875f;
        amount_->transform()->setLocalScale({scale, scale, 1});
    }
    favBtn_->setTgt(std::dynamic_pointer_cast<UserData::Arma>(Info()->data));
}

void ScrollHolder::setup(TexManager* texMngr, std::function<void(const Info&)> onTapped) {
    setupCore({.texMngr = texMngr,
               .elementPrefab = row_,
               .scrollDirection = ScrollDirectionType::Horizontal,
               .pivot = PivotType::Top,
               .blankElementAlign = BlanckElementAlignType::TopXBottomY,
               .defaultElementWidth = 0,
               .defaultLineCount = 1,
               .maxLineCount = 1,
               .minLineCount = 1,
               .holdingMode = HoldingModeType::Select,
               .slidableDirection = SlidableDirectionType::BothUpDown,
               .onShortTapped = std::move(onTapped)});
}

void ScrollHolder::openDetail(const Info& info) {
    haltControl();
    const Category category = CatalogTableAccessor::categoryOf(info->id);
    if (category == Category::Character) return Diagnostics::Error::stop("解析でキャラが出るのはおかしい");
    using Reward = Common::RewardWin::ElemInfo;
    Common::RewardWin::ScrollHolder::openDetail(info->data ? Reward(info->data, info->amount)
                                                           : Reward(info->id, info->amount));
}

void ScrollHolder::onTapped(const InputSystem::FingerInput::TappedParam& param, InnerElemData* elem) {
    if (!elem || !param.isShortTap) return ScrollHolderSingle::onTapped(param, elem);
    ::Sound::Player::playSE("button_positive");
    openDetail(infoOf(elem));
}

void ScrollHolder::onHolding(const InputSystem::FingerInput::DraggedParam& param, InnerElemData* elem) {
    if (!elem || !param.isCompHoldFirst) return ScrollHolderSingle::onHolding(param, elem);
    openDetail(infoOf(elem));
}

// --- the window

void MultiBody::fields(engine::Fields& f) {
    f("iconListRectTransform_", iconListRectTransform_);
    f("root_", root_);
    f("holder_", holder_);
    f("bonus_", bonus_);
    f("closeBtn_", closeBtn_);
}

void MultiBody::create(TexMngr* texMngr, engine::RectTransform* parent, Rewards rewards,
                       std::function<void()> onClose) {
    SimpleWindow::create<MultiBody>(
        parent, "AnalyzeMultiResult",
        {.size = engine::Vector2(676, 722.7f), .showCloseButton = false, .showBodyFrame = false},
        [=](MultiBody* body) { body->setup(texMngr, rewards, onClose); });
}

void MultiBody::setup(TexMngr* texMngr, const Rewards& rewards, std::function<void()> onClose) {
    using Common::ResourceIcon::Static;
    onClose_ = std::move(onClose);
    for (const auto& reward : rewards) {
        const Hash id = StrId::cnv(reward.CatalogId());
        if (CatalogTableAccessor::categoryOf(id) != Category::Resource) continue;
        hasGold_ |= id == Static::GoldCatId();
        hasEnergy_ |= id == Static::EnergyCatId();
    }
    const float room = iconListRectTransform_->parent()->object()->rect()->size().x;
    iconListRectTransform_->setSizeDelta(
        {std::min(float(rewards.size()) * ITEM_WIDTH, room), iconListRectTransform_->sizeDelta().y});
    holder_->setup(texMngr, [](const auto&) {});
    for (const auto& reward : rewards) holder_->pushFront(std::make_shared<ElemInfo>(reward));
    const auto& bonus = Singleton<DefinesTableAccessor>::Instance()->analyzeBulkBonus;
    if (rewards.size() > 1) {
        const int value = bonus.empty() ? 0 : bonus[std::min(rewards.size(), bonus.size()) - 1];
        bonus_->setText(base::format(Configs::getMessageStr("P_RECYCLE_MSG_ANALYZE_BULK_BONUS_MESSAGE"), value));
    } else {
        bonus_->setText("");
        root_->setSizeDelta(root_->sizeDelta() - engine::Vector2(0, bonus_->rectTransform()->size().y));
    }
    ::Sound::Player::playSE("relic_auth_result_dialog");
    closeBtn_->onClick.add([this] { leave(); });
    confirmBy(closeBtn_);
}

void MultiBody::finish() {
    if (const auto told = onClose_) told();
    close(nullptr, false);
}

// Before she goes, she hears what is full.
void MultiBody::leave() {
    const auto& owned = UserStatus::Instance()->resource;
    const bool isEnergyOver = hasEnergy_ && owned.Energy() >= owned.EnergyMax();
    const bool isGoldOver = hasGold_ && owned.Gold() >= owned.GoldMax();
    if (!isEnergyOver && !isGoldOver) return finish();
    const std::string title = Configs::getMessageStr(!isGoldOver     ? "SYSTEM_MSG_OVERFLOW_ENERGY_TITLE"
                                                     : !isEnergyOver ? "SYSTEM_MSG_OVERFLOW_GOLD_TITLE"
                                                                     : "SYSTEM_MSG_OVERFLOW_GOLD_ENERGY_TITLE"),
                      text = Configs::getMessageStr(!isGoldOver     ? "SYSTEM_MSG_OVERFLOW_ENERGY_DESC"
                                                    : !isEnergyOver ? "SYSTEM_MSG_OVERFLOW_GOLD_DESC"
                                                                    : "SYSTEM_MSG_OVERFLOW_GOLD_ENERGY_DESC");
    if (!Singleton<Config::OptionParameters>::Instance()->IsGoldAnimaOverflowWin.value()) {
        Common::Toast::Root::show(Common::Toast::Mode::Normal, text, false);
        return finish();
    }
    SimpleDialog::tell({text, title, rectTransform()}, engine::whileAlive(*this, [this] { finish(); }));
}

}
