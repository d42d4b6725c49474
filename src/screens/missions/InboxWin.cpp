#include "screens/missions/InboxWin.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "base/Format.h"
#include "base/Text.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "core/time/ServerClock.h"
#include "engine/RectTransform.h"
#include "net/webapi/caller/Home.h"
#include "net/webapi/records/CommonInventory.h"
#include "net/webapi/records/CommonMission.h"
#include "net/webapi/records/CommonPlayer.h"
#include "net/webapi/records/Home.h"
#include "screens/shop/GachaPtWin.h"
#include "sound/Player.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/controls/TwoStateBtn.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/Way.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleDialog.h"
#include "user/UserStatus.h"

namespace Common::InboxWin {

COMPONENT(Body)

using base::Hash;
using Category = CatalogTableAccessor::Category;
using Configs = ::Configs;
using Sub::UI::SimpleWindow::SimpleDialog;
using namespace WebApi::Decoder::Api;

static const Pages::Way way{"Inbox", [] { Body::show(Game::TexManager(), nullptr); }};

// --- a present

namespace Holder {

COMPONENT(Elem)
COMPONENT(ScrollHolder)

bool ElemInfo::isReceivable() const { return !expireAt || Timer::ServerClock::CurrentUTS() < *expireAt; }

std::string ElemInfo::calcName(Hash catId, int64_t amount) {
    const auto* line = CatalogTableAccessor::lineOf(catId);
    const bool isResource = line && line->category == Category::Resource;
    if (!isResource && amount == 1) return CatalogTableAccessor::nameOf(catId);
    return base::format(
        Configs::getMessageStr(isResource ? "INBOX_MSG_NAME_OF_RESOURCE" : "INBOX_MSG_NAME_WITH_AMOUNT"),
        CatalogTableAccessor::nameOf(catId), amount);
}

void Elem::fields(engine::Fields& f) {
    PageLayout::BaseHolders::Elem<ElemInfo>::fields(f);
    f("nameLbl_", nameLbl_);
    f("descLbl_", descLbl_);
    f("timerLbl_", timerLbl_);
    f("normalColor_", normalColor_);
    f("expireColor_", expireColor_);
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const PageLayout::BaseHolders::Entry& info) {
    PageLayout::BaseHolders::Elem<ElemInfo>::reset(parent, info);
    nameLbl_->setText(Info()->name);
    descLbl_->setText(Info()->desc);
    timerLbl_->setText("");
}

void Elem::update(float dt) {
    PageLayout::BaseHolders::Elem<ElemInfo>::update(dt);
    if (Info()) showTimer();
}

void Elem::showTimer() {
    const ElemInfo& info = *Info();
    if (!info.expireAt) return timerLbl_->setText(Configs::getMessageStr("INBOX_MSG_TIMER_TTL_NON"));
    const auto* line = CatalogTableAccessor::lineOf(info.cId);
    const bool expires = line && (line->category == Category::ExpPresent || line->category == Category::ExpTicket ||
                                  line->category == Category::PromoTicket);
    timerLbl_->setColour(expires ? expireColor_ : normalColor_);
    const std::string key = expires ? "INBOX_MSG_EXPIRE_TTL_" : "INBOX_MSG_TIMER_TTL_";
    auto show = [&](const char* unit, int64_t count) {
        timerLbl_->setText(base::format(Configs::getMessageStr(key + unit), count));
    };
    constexpr int64_t Minute = 60, Hour = 60 * Minute, Day = 24 * Hour;
    const int64_t left = *info.expireAt - Timer::ServerClock::CurrentUTS();
    if (left > Day) return show("DAY", left / Day);
    if (left > Hour) return show("HOUR", left / Hour);
    if (left > 0) return show("MIN", (left + Minute - 1) / Minute);
    timerLbl_->setText(Configs::getMessageStr(key + "OVER"));
}

}

// --- the window

void Body::fields(engine::Fields& f) {
    f("totalCntInfo_", totalCntInfo_);
    f("getAllBtn_", getAllBtn_);
    f("getSelBtn_", getSelBtn_);
    f("selModeSwitch_", selModeSwitch_);
    f("nonSelModeRoot_", nonSelModeRoot_);
    f("selModeRoot_", selModeRoot_);
    f("holder_", holder_);
}

static Body::Presents presentsOf(const Inbox::GetReceivables& answer) {
    Body::Presents presents;
    for (const auto each : answer.Result().Receivables()) {
        auto present = std::make_shared<Holder::ElemInfo>();
        present->uniId = each.Number();
        present->cId = StrId::cnv(each.CatalogId());
        present->amount = each.Amount();
        present->name = Holder::ElemInfo::calcName(present->cId, present->amount);
        present->desc = each.Message().value_or("");
        present->expireAt = each.ExpireAt();
        presents.push_back(present);
    }
    return presents;
}

FullscreenWindow::RootFrame* Body::show(TexClusterForImage::ManagerRoot* texMngr, OnTakeAny onTakeAny) {
    return showCore(
        "InboxWindow", Configs::getMessageStr("INBOX_MSG_TITLE"),
        toLazyLoading(WebApi::Caller::api_inbox_get_receivables().map(presentsOf), 1),
        [=](Body* body, const Presents& presents) { body->setup(presents, texMngr, onTakeAny); }, nullptr, true);
}

void Body::setup(const Presents& presents, TexClusterForImage::ManagerRoot* texMngr, OnTakeAny onTakeAny) {
    onTakeAny_ = std::move(onTakeAny);
    holder_->setup(texMngr, [this](const Present& present) { onTapped(present); });
    for (const Present& present : presents) holder_->pushBack(present);
    selModeRoot_->setActive(false);
    selModeSwitch_->setup(false, [this](bool isOn) { onModeChanged(isOn); });
    getAllBtn_->onClick.add([this] { receive(holder_->Elements()); });
    getSelBtn_->onClick.add([this] { receive(selected()); });
    refreshAmountView();
}

Body::Presents Body::selected() const {
    Presents all = holder_->Elements();
    std::erase_if(all, [](const Present& present) { return !present->isSelected; });
    return all;
}

void Body::refreshAmountView() {
    const int amount = TotalAmount();
    getAllBtn_->setInteractable(amount > 0);
    getSelBtn_->setInteractable(!selected().empty());
    totalCntInfo_->setText(amount ? base::format(Configs::getMessageStr("INBOX_MSG_RECEIVABLE"), amount)
                                  : Configs::getMessageStr("INBOX_MSG_NOTHING_MARK"));
}

void Body::onTapped(const Present& present) {
    if (!selModeSwitch_->Current()) {
        ::Sound::Player::playSE("button_positive");
        return receive({present});
    }
    present->isSelected = !present->isSelected;
    ::Sound::Player::playSE(present->isSelected ? "button_switch_on" : "button_switch_off");
    refreshAmountView();
}

void Body::onModeChanged(bool isOn) {
    selModeRoot_->setActive(isOn);
    nonSelModeRoot_->setActive(!isOn);
    if (isOn) return;
    for (const Present& present : holder_->Elements()) present->isSelected = false;
    refreshAmountView();
}

// --- taking them

struct Body::Outcome {
    std::vector<std::string> notes; // one dialog after the other
    std::vector<int64_t> left;      // the numbers of those that can't be had
    bool hasAny = false;
};

std::vector<std::string> notesOf(const std::vector<Turned>& all) {
    std::vector<Turned> kinds;
    for (const Turned& each : all) {
        const auto same = std::ranges::find_if(
            kinds, [&](const Turned& kind) { return kind.from == each.from && kind.into == each.into; });
        if (same == kinds.end()) {
            kinds.push_back(each);
        } else {
            same->amount += each.amount;
            same->value += each.value;
        }
    }
    std::vector<std::string> notes;
    for (const Turned& kind : kinds)
        notes.push_back(base::format(Configs::getMessageStr("INBOX_MSG_RCV_RET_CNV"),
                                     Holder::ElemInfo::calcName(kind.from, kind.amount),
                                     Holder::ElemInfo::calcName(kind.into, kind.value)));
    return notes;
}

static engine::Routine tellAll(engine::Ref<engine::RectTransform> parent, std::vector<std::string> notes) {
    for (const std::string& note : notes) co_await SimpleDialog::tell({note, "", parent.get()});
    Singleton<GachaPtWin::Manager>::Instance()->tryOpenWindow(nullptr);
}

static std::string reasonOf(const std::string& reason) {
    return Configs::getMessageStr("INBOX_MSG_FAILED_" + base::toUpper(reason));
}

// One that was sent alone is told by its name.
static std::string summaryOfOne(const Inbox::Receive::ResultType& result, const Holder::ElemInfo& sent) {
    auto text = [](const char* key) { return Configs::getMessageStr(key); };
    if (!result.Receiveds().empty()) return base::format(text("INBOX_MSG_RCV_RET_ONE"), sent.name);
    if (const auto turned = result.Converteds(); turned && !turned.empty()) {
        const auto into = turned[0].ConvertItem();
        return base::format(text("INBOX_MSG_RCV_RET_ONE"),
                            Holder::ElemInfo::calcName(StrId::cnv(into.ItemId()), into.Amount()));
    }
    if (!result.Faileds().empty())
        return base::format(text("INBOX_MSG_RCV_RET_ONE_NO"), sent.name,
                            reasonOf(result.Faileds()[0].FailedReason().value_or("")));
    Diagnostics::Error::warn("invalid web-api responce: uid=" + std::to_string(sent.uniId));
    return base::format(text("INBOX_MSG_RCV_RET_ONE_NO"), sent.name, reasonOf("unknown"));
}

static std::string summaryOfAll(const Inbox::Receive::ResultType& result, bool isSelection) {
    const auto turned = result.Converteds();
    const bool hasSome = !result.Receiveds().empty() || (turned && !turned.empty());
    std::string text = Configs::getMessageStr(!hasSome      ? "INBOX_MSG_RCV_RET_ALL_NO"
                                              : isSelection ? "INBOX_MSG_RCV_RET_SEL"
                                                            : "INBOX_MSG_RCV_RET_ALL");
    std::vector<std::string> reasons;
    for (const auto failed : result.Faileds()) {
        const std::string reason = failed.FailedReason().value_or("");
        if (std::ranges::count(reasons, reason)) continue;
        if (reasons.empty()) text += "\n";
        reasons.push_back(reason);
        text += "\n" + base::format(Configs::getMessageStr("INBOX_MSG_RCV_RET_SEL_RSN"), reasonOf(reason));
    }
    return text;
}

void Body::receive(const Presents& presents) {
    Presents sent = presents;
    std::erase_if(sent, [](const Present& present) { return !present->isReceivable(); });
    const bool isSelection = selModeSwitch_->Current();
    if (sent.empty()) {
        const bool isOne = presents.size() == 1 && !isSelection;
        SimpleDialog::tell({isOne ? base::format(Configs::getMessageStr("INBOX_MSG_RCV_TIMEOUT"),
                                                 CatalogTableAccessor::nameOf(presents[0]->cId))
                                  : Configs::getMessageStr("INBOX_MSG_RCV_RET_ALL_NO"),
                            "", Parent()->rectTransform()});
        return;
    }
    std::vector<base::Value> numbers;
    for (const Present& present : sent) numbers.emplace_back(present->uniId);
    auto mark = showLoading(LoadingEffect::Type::Connecting);
    WebApi::Caller::api_inbox_receive({{"numbers", numbers}}, [=, self = engine::Ref<Body>(this)](
                                                                  const Inbox::Receive& answer) {
        const auto result = answer.Result();
        UserStatus::Instance()->updateUserParams(result.Inventory(), result.Resource(),
                                                 WebApi::Decoder::CommonMaxResourceType());
        mark->end();
        if (!self) return;
        Outcome outcome;
        for (const auto failed : result.Faileds()) outcome.left.push_back(failed.Number());
        std::vector<Turned> turned;
        if (const auto converted = result.Converteds())
            for (const auto each : converted)
                turned.push_back({StrId::cnv(each.CatalogId()), StrId::cnv(each.ConvertItem().ItemId()), each.Amount(),
                                  each.ConvertItem().Amount()});
        outcome.notes = notesOf(turned);
        outcome.notes.push_back(sent.size() == 1 ? summaryOfOne(result, *sent[0]) : summaryOfAll(result, isSelection));
        outcome.hasAny = outcome.left.size() < sent.size();
        self->take(sent, outcome);
    });
}

void Body::take(const Presents& sent, const Outcome& outcome) {
    for (const Present& present : holder_->Elements()) {
        present->isSelected = false; // those that stay were told of
        if (std::ranges::count(sent, present) && !std::ranges::count(outcome.left, present->uniId))
            holder_->remove(present);
    }
    refreshAmountView();
    engine::Stream<engine::Unit>::fromRoutine([parent = engine::Ref<engine::RectTransform>(Parent()->rectTransform()),
                                               notes = outcome.notes](auto, auto) {
        return tellAll(parent, notes);
    }).subscribe();
    if (outcome.hasAny && onTakeAny_) onTakeAny_(this);
}

}
