/*
 * Runs the street: shows the row of buildings, opens a window for a tapped one, and spends on a
 * single building or, once points suffice, on the whole street. The screen's data() is the shared
 * state; server answers overwrite its facilities, product and points, and labels, plates and
 * background are then redrawn from it. setup() has to come first, then begin(), which goes into
 * checkInvestProduct(). That starts grow() when the points are enough, and build() ends there too.
 * Both routines are static and hold a Ref, which they test after waiting because the street may
 * have gone meanwhile.
 */
#include "screens/festa/StreetBody.h"
#include "app/Configs.h"
#include "core/RxEx.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "engine/Routine.h"
#include "net/webapi/caller/Festa.h"
#include "screens/festa/BuildingWin.h"
#include "screens/festa/Crowd.h"
#include "screens/festa/OneShotFx.h"
#include "sound/Player.h"
#include "tables/festa/FestaTableAccessor.h"
#include "tables/festa/Festa_ProductTableAccessor.h"
#include "ui/GaugeBar.h"
#include "ui/covers/LoadingMark.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "user/UserStatus.h"

namespace Pages::Frame::QuestTop::SubPages::FestaTop::Bodies::Street {

COMPONENT(Root)

using base::Hash;
using Common::LoadingEffect;
using engine::Routine, engine::Stream, engine::Unit;
using Products = Singleton<Festa_ProductTableAccessor>;

void Root::fields(engine::Fields& f) {
    Base::fields(f);
    f("titleLbl_", titleLbl_);
    f("totalPtLbl_", totalPtLbl_);
    f("nextPtLbl_", nextPtLbl_);
    f("curLvLbl_", curLvLbl_);
    f("nextGauge_", nextGauge_);
    f("bgMngr_", bgMngr_);
    f("bldMngr_", bldMngr_);
    f("bgCamera_", bgCamera_);
    f("namePlateMngr_", namePlateMngr_);
    f("mob_", mob_);
    f("bldDetailWin_", bldDetailWin_);
    f("townLvUpFx_", townLvUpFx_);
}

Stream<Unit> Root::setup(const Place& place) {
    const Stream<Unit> ready = Base::setup(place);
    const int slots = int(data().facilities.size());
    titleLbl_->setText(Configs::getMessageStr(Singleton<FestaTableAccessor>::Instance()->getName(data().fesId)));
    bgMngr_->setup(place.bundle);
    bldMngr_->setup(place.bundle, data().facilities);
    namePlateMngr_->setup(slots);
    namePlateMngr_->refresh(data().facilities);
    // Closing the window goes through select(-1) and not straight to hide(), so that footer,
    // plates and camera come back along with it.
    bldDetailWin_->setup({.submit = [this] { investFacility(); }, .close = [this] { select(-1); }});
    bgCamera_->setup(slots, bldMngr_->transform(), [this](int slot) { onTapped(slot); });
    mob_->setup(slots);
    playCrowd();
    bgCamera_->show(false); // an empty place would flash up
    // The camera comes on after two values, that of Base::setup() and then that of the background.
    // The latter arrives even if nothing could be loaded, so a missing picture can't keep the
    // street dark. The camera is captured as a Ref and tested, since it may be gone by then.
    return ready.flatMap([background = bgMngr_->show(product())](Unit) { return background; })
        .map([camera = bgCamera_](Unit done) {
            if (camera) camera->show(true);
            return done;
        });
}

void Root::destroyed() {
    // grow() keeps the running level-up effect here, so that leaving in the middle of it takes it
    // away as well.
    if (shownFx_) engine::destroyNow(shownFx_->object());
    Base::destroyed();
}

Hash Root::product() const { return StrId::cnv(data().product.ProductId()); }
void Root::playCrowd() { mob_->play(Products::Instance()->getMobCount(product())); }

void Root::update(float dt) {
    Base::update(dt);
    bgCamera_->update(dt);
    namePlateMngr_->update();
    mob_->update(dt);
}

// What was bought may have brought things to build with.
void Root::onShopBought() {
    WebApi::Caller::api_festa_get_info({{"festa_id", data().id()}})
        .bindTo(*this)
        .subscribe(Common::connecting([this](const WebApi::Decoder::Api::Festa::GetInfo& answer) {
            data().facilities = answer.Result().Facilities();
            data().product = answer.Result().Product();
            bgMngr_->show(product()).bindTo(*this).subscribe();
            namePlateMngr_->refresh(data().facilities);
        }));
}

// --- a building

void Root::select(int slot) {
    // Switching from one building to another comes here directly, without a select(-1) in between.
    // All lines up to the return must therefore work for both cases; those after it use the slot
    // as an index, which -1 can't be.
    selSlotIdx_ = slot;
    page().setFooterVis(slot < 0);
    bgCamera_->makeRoom(slot >= 0);
    namePlateMngr_->object()->setActive(slot < 0); // the window would cut through them
    if (slot < 0) return bldDetailWin_->hide();
    bldMngr_->select(slot);
    bgCamera_->snapTo(slot);
    bldDetailWin_->show(data().id(), slot, data().facilities[size_t(slot)]);
}

void Root::onTapped(int slot) {
    // With slot 2 selected, a tap on a built slot 3 moves the selection there. A tap on 2 again,
    // on an empty plot or beside the row (-1) closes the window, and with nothing selected it does
    // nothing.
    if (slot >= 0 && slot != selSlotIdx_ && bldMngr_->idOf(slot) != Hash()) {
        Sound::Player::playSE("button_positive");
        select(slot);
    } else if (selSlotIdx_ >= 0) {
        Sound::Player::playSE("system_dialog_close");
        select(-1);
    }
}

void Root::investFacility() {
    // Kept before select(-1) overwrites it. The window closes first, so it is also gone when the
    // festa turns out to have ended.
    const int slot = selSlotIdx_;
    select(-1);
    if (slot < 0 || checkFestaIsEnded()) return;
    // A scene ends the page's own routines.
    Stream<Unit>::fromRoutine([self = engine::Ref<Root>(this), slot](engine::Observer<Unit>, engine::CancelFlag) {
        return build(self, slot);
    })
        .bindTo(*this)
        .subscribe();
}

// What both kinds of investment tell.
template <class Result>
static void take(BackableData& data, const Result& result) {
    data.userFesData = result.UserFesta();
    data.facilities = result.Facilities();
    data.product = result.Product();
    UserStatus::Instance()->updateUserParams(result.Inventory(), result.Resource(), {});
}

static std::string riseOf(const std::optional<std::string>& now, const std::optional<std::string>& before) {
    // An empty string means that nothing has risen: the id is the same as before, or there is none
    // now.
    return now == before ? "" : now.value_or("");
}

Routine Root::build(engine::Ref<Root> self, int slot) {
    const DataPtr data = self->page().data();
    const auto before = data->facilities[size_t(slot)].FacilityId();
    const auto connecting = Common::showLoading(LoadingEffect::Type::Connecting);
    const auto answer = co_await WebApi::Caller::api_buildfesta_invest_facility(
        {{"festa_id", data->id()}, {"facility_id", before.value_or("")}});
    // Stored before self is tested: the data has its own pointer here, and what the server has
    // booked must show up there even if the street has been left.
    take(*data, answer.Result());
    const auto now = data->facilities[size_t(slot)];
    if (!self) co_return;
    // The plates wait for the building, so a new level isn't written above the old house.
    co_await self->bldMngr_->setBuilding(slot, StrId::cnv(now.FacilityId()), now.ReleaseTime(), true);
    if (!self) co_return;
    self->namePlateMngr_->refresh(data->facilities);
    connecting->end();
    {
        // The braces limit the mark's life: it has to be gone before the reward window opens.
        const Common::LoadingMark block(LoadingEffect::Type::Clear);
        co_await engine::seconds(0.8); // to see it grow
    }
    if (self && co_await showRewards(answer.Result().Rewards())) co_await showGachaPoints();
    if (!self) co_return;
    self->page().tellFacility(riseOf(now.FacilityId(), before));
    self->page().tellScenario(Main::EventId::GetReward);
    // The investment may have brought the points that the next level of the street needs.
    self->checkInvestProduct();
}

// --- the street as a whole

void Root::checkInvestProduct() {
    const auto& street = data().product;
    const int64_t points = data().userFesData.Point(), need = street.NeedFestaPoint();
    curLvLbl_->setValue(Products::Instance()->getLevel(product()));
    totalPtLbl_->setValue(double(points));
    const auto next = data().userFesData.NextReward();
    // Without a next reward, or when the festa isn't open, the gauge stands full and the return
    // keeps grow() from being started.
    if (!data().IsOpen() || !next || next.Point() == -1) {
        nextPtLbl_->setValue({});
        return nextGauge_->setValue(1);
    }
    const int64_t start = street.StartFestaPoint().value_or(0);
    nextPtLbl_->setValue(double(std::max<int64_t>(0, need - points)));
    // From 100 to 300 with 150 points gives 50 / 200 = 0.25, and 150 are still to come. Equal ends
    // would divide by zero, so they count as full.
    nextGauge_->setValue(need == start ? 1 : std::clamp(float(points - start) / float(need - start), 0.f, 1.f));
    if (points < need) return;
    Stream<Unit>::fromRoutine(
        [self = engine::Ref<Root>(this)](engine::Observer<Unit>, engine::CancelFlag) { return grow(self); })
        .bindTo(*this)
        .subscribe();
}

// Raises the street by one request and then calls checkInvestProduct() again, which starts another
// round while the points still suffice. Points for several levels are thus spent one level after
// another, each with its own rewards and effect.
Routine Root::grow(engine::Ref<Root> self) {
    const DataPtr data = self->page().data();
    const auto before = data->product.ProductId();
    const int64_t need = data->product.NeedFestaPoint();
    const auto connecting = Common::showLoading(LoadingEffect::Type::Connecting);
    const auto answer = co_await WebApi::Caller::api_buildfesta_invest_product({{"festa_id", data->id()}});
    connecting->end();
    take(*data, answer.Result());
    data->unreadSenaCnt = int(answer.Result().UnreadCount().value_or(data->unreadSenaCnt));
    if (!self) co_return;
    // Not waited for: the new background may arrive while the rewards are being shown.
    self->bgMngr_->show(self->product()).bindTo(*self).subscribe();
    self->namePlateMngr_->refresh(data->facilities);
    if (co_await showRewards(answer.Result().Rewards())) co_await showGachaPoints();
    if (self) co_await self->offerEpisode(StrId::cnv(answer.Result().NewUnreadScenarioId()));
    if (!self) co_return;
    // An answer that changes nothing would lead to the same request for ever.
    const bool hasRisen = data->product.NeedFestaPoint() != need;
    if (hasRisen)
        co_await RxEx::makeFromCB([self](std::function<void()> done) {
            self->shownFx_ = OneShotUIFx::show(self->townLvUpFx_, std::move(done));
        });
    if (!self) co_return;
    self->page().tellProduct(riseOf(data->product.ProductId(), before));
    self->page().tellScenario(Main::EventId::GetReward);
    self->playCrowd();
    if (hasRisen) self->checkInvestProduct();
}

}
