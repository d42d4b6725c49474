/*
 * Shows a festa as a street that the player drags sideways: a camera, a row of buildings, a
 * background and a name plate for each plot. Slot i stands at x = -i in the row, and the camera,
 * the hit test, the buildings and the plates all rely on this. BgCamera turns finger input into a
 * position along the row and reports the tapped slot. Buildings and Background load their parts
 * asynchronously, so each notes what was asked for last and drops a result that has been
 * overtaken. NamePlates projects the place of each slot onto the screen to keep its plate there.
 */
#include "screens/festa/Street.h"
#include "app/Configs.h"
#include "assets/AsyncAssetLoader.h"
#include "base/Format.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "core/time/ServerClock.h"
#include "engine/Report.h"
#include "engine/animation/Animator.h"
#include "engine/machine/Screen.h"
#include "math/Statics.h"
#include "screens/festa/BuildingWin.h"
#include "tables/festa/Festa_FacilityTableAccessor.h"
#include "tables/festa/Festa_ProductTableAccessor.h"
#include "ui/UIImageEx.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/text/UITextEx.h"
#include <cmath>

namespace Pages::Frame::QuestTop::SubPages::FestaTop::Bodies {

COMPONENT(BgCamera)

using base::Hash;
using engine::Routine, engine::Stream, engine::Unit, engine::Vector2, engine::Vector3;

// --- the view

void BgCamera::fields(engine::Fields& f) {
    f("camera_", camera_);
    f("piChecker_", piChecker_);
    f("dragShiftSpd_", dragShiftSpd_);
    f("posShiftSpdHL_", posShiftSpdHL_);
    f("posOverLimitMgn_", posOverLimitMgn_);
    f("posCSETL_", posCSETL_);
    f("snapSlotHL_", snapSlotHL_);
    f("roomHeight_", roomHeight_);
}

void BgCamera::setup(int slotNum, engine::Transform* row, std::function<void(int)> onTapped) {
    slotNum_ = slotNum;
    row_ = row;
    onTapped_ = std::move(onTapped);
    vSmplr_.fill(0);
    // The position counts in slots: five of them give a range from 0 to 4, with a margin beyond
    // either end.
    range_ = PMath::SmoothLimitedRangeMovable<float>::create(0, float(slotNum) - 1, posOverLimitMgn_, posOverLimitMgn_,
                                                             posShiftSpdHL_, posCSETL_);
}

void BgCamera::show(bool isShown) { camera_->setEnabled(isShown); }

static constexpr float PlateBottom = -0.55f; // below the ground, where a stall is named

// Gives the slot under a screen point, or -1 where there is none, so the receiver of a tap must
// expect -1.
int BgCamera::slotAt(Vector2 screen) const {
    const Vector3 row = row_->position();
    const engine::Ray ray = camera_->screenRay(screen);
    // Where the ray meets the plane of the row, measured from the row's own origin.
    const Vector3 hit = ray.at((row.z - ray.origin.z) / ray.direction.z) - row;
    // Each slot is one unit wide around its centre at -slot. A hit at x = -2.3 gives floor(2.8),
    // slot 2; one at 0.7 gives floor(-0.2) = -1, which is outside.
    const float slot = std::floor(0.5f - hit.x);
    return hit.y > PlateBottom && slot >= 0 && slot < float(slotNum_) ? int(slot) : -1;
}

void BgCamera::update(float dt) {
    // The speed sample below divides by dt.
    if (dt <= 0) return;
    fInput_.update(piChecker_->IsPointerInsideLast());
    if (fInput_.IsLastDragged) {
        const auto& finger = fInput_.LastDraggedParam;
        // The finger's way as a share of the screen's width, scaled by the aspect. With a factor
        // of 1, 200 of 1000 pixels at an aspect of 2 shift the view by 0.4 slots.
        const float shift =
            dragShiftSpd_ * (finger.dstPos.x - finger.srcPos.x) / float(engine::Screen::width()) * camera_->aspect();
        vSmplr_.addSample(shift / dt);
        range_->update(dt, shift, false);
        // The finger wins over a snap under way, which would otherwise pull the row back after the
        // drag.
        snapTgt_.reset();
    } else if (fInput_.IsLastTapped) {
        // On release the row takes on the average speed of the drag. The samples are then cleared,
        // so a tap without a drag hands over 0 and stops the row.
        range_->Speed(vSmplr_.Average());
        vSmplr_.fill(0);
        range_->update(dt, 0, true);
        snapTgt_.reset();
        if (fInput_.LastTappedParam.isShortTap) onTapped_(slotAt(fInput_.LastTappedParam.beginPos));
    } else if (snapTgt_) {
        // The share of the distance that stays after dt. If dt equals the half-life, a row at 1
        // with its target at 3 moves by 1, to 2.
        const float rest = PMath::Statics::calcRateByHalfLife(snapSlotHL_, dt);
        range_->update(dt, (*snapTgt_ - range_->pos) * (1 - rest), false);
    } else {
        range_->update(dt, 0, true);
    }
    const float height = needsRoom_ ? -roomHeight_ : 0;
    height_ = height + (height_ - height) * PMath::Statics::calcRateByHalfLife(snapSlotHL_, dt);
    // Negated because the slots run towards negative x.
    transform()->setLocalPosition({-range_->pos, height_, 0});
}

namespace Street {

COMPONENT(Building)
COMPONENT(Buildings)
COMPONENT(Background)
COMPONENT(NamePlate)
COMPONENT(NamePlates)

// Null, and reported, where there is none: the street goes on without it.
static Stream<engine::Ref<engine::Object>> load(const std::string& bundle, const std::string& name) {
    return IO::AsyncAssetLoader::loadAssetBundleAssetAsync<engine::Object>(bundle, name)
        .map([name](const engine::Ref<engine::Object>& made) {
            if (!made) Diagnostics::Error::stop("the street has no \"" + name + "\"");
            return made;
        })
        .catchError([](std::exception_ptr error) {
            // The error becomes a null value, so a routine that waits for the part goes on instead
            // of failing with it.
            engine::report(error, "loading a part of the street");
            return Stream<engine::Ref<engine::Object>>::value({});
        });
}

// --- buildings

void Building::fields(engine::Fields& f) {
    f("rootIdle_", rootIdle_);
    f("rootWait_", rootWait_);
    f("mainAnim_", mainAnim_);
}

void Building::setup(int64_t releaseTime, bool isUpg) {
    // The time is compared in this call alone; setting up again is what moves a building from
    // waiting to ready.
    const bool isReady = Timer::ServerClock::CurrentUTS() >= releaseTime;
    rootIdle_->setActive(isReady);
    rootWait_->setActive(!isReady);
    if (!isUpg) return;
    mainAnim_->update(0);
    mainAnim_->play("Upgrade", 0, 0);
    mainAnim_->update(0); // or its first frame shows the building as it will be
}

void Building::playSelectAnim() { mainAnim_->play("Select", 0, 0); }

void Buildings::setup(const std::string& bundle, const Facilities& facilities) {
    bundle_ = bundle;
    // The slots must exist before the loads start, as put indexes them straight away.
    slots_.assign(facilities.size(), {});
    for (size_t i = 0; i < slots_.size(); ++i)
        setBuilding(int(i), StrId::cnv(facilities[i].FacilityId()), facilities[i].ReleaseTime(), false)
            .bindTo(*this)
            .subscribe();
}

void Buildings::select(int slot) {
    // The slot must be a real one, since at() throws for the -1 of a missed tap. A plot without a
    // building is simply passed over.
    if (Building* body = slots_.at(size_t(slot)).body.get()) body->playSelectAnim();
}

Stream<Unit> Buildings::setBuilding(int slot, Hash id, int64_t releaseTime, bool isUpg) {
    return Stream<Unit>::fromRoutine(
        [=, self = engine::Ref<Buildings>(this)](engine::Observer<Unit> observer, engine::CancelFlag) {
            return put(self, size_t(slot), id, releaseTime, isUpg, observer);
        });
}

Routine Buildings::put(engine::Ref<Buildings> self, size_t slot, Hash id, int64_t releaseTime, bool isUpg,
                       engine::Observer<Unit> observer) {
    // The wanted id is noted before the wait. Asking again for the same id loads nothing, and a
    // later request can be told from this one.
    if (std::exchange(self->slots_[slot].id, id) != id) {
        engine::Ref<engine::Object> made;
        if (id != Hash())
            made = co_await load(self->bundle_, Singleton<Festa_FacilityTableAccessor>::Instance()->getPrefabName(id));
        // The street may have been destroyed during the load; nobody is told then.
        if (!self) co_return;
        Slot& now = self->slots_[slot];
        // If A is asked for and then B, A may arrive when the slot already wants B, and is
        // dropped. A zero id needs no object: it clears the plot. After a failed load the old
        // building stays.
        if (now.id == id && (made || id == Hash())) { // else something newer comes, or nothing
            if (now.body) engine::destroyNow(now.body->object());
            now.body = made ? engine::instantiate(made.get(), self->transform())->get<Building>() : nullptr;
            if (now.body) {
                now.body->transform()->setLocalPosition({-float(slot), 0, 0});
                now.body->setup(releaseTime, isUpg);
            }
        }
    }
    // Told also when nothing was changed or the load failed, so that whoever waits is not held up.
    observer.yield({});
}

// --- behind them

Stream<Unit> Background::show(Hash product) {
    return Stream<Unit>::fromRoutine(
        [self = engine::Ref<Background>(this), product](engine::Observer<Unit> observer, engine::CancelFlag) {
            return load(self, product, observer);
        });
}

Routine Background::load(engine::Ref<Background> self, Hash product, engine::Observer<Unit> observer) {
    // The same pattern as for buildings: the product is noted first, and one that is already noted
    // is not loaded again.
    if (std::exchange(self->product_, product) != product) {
        const std::string name = Singleton<Festa_ProductTableAccessor>::Instance()->getBgName(product);
        // Qualified, because the bare name would find this class's own load.
        const engine::Ref<engine::Object> made = co_await Street::load(self->bundle_, name);
        if (!self) co_return;
        // The old background goes only once its successor is here and still wanted, so there is no
        // gap between them.
        if (made && self->product_ == product) {
            if (self->body_) engine::destroyNow(self->body_.get());
            self->body_ = engine::instantiate(made.get(), self->transform());
        }
    }
    observer.yield({});
}

// --- plates

void NamePlate::fields(engine::Fields& f) {
    f("icon_", icon_);
    f("textArea_", textArea_);
    f("lvUpMark_", lvUpMark_);
    f("tutoArrowMark_", tutoArrowMark_);
    f("maxLvTextColor_", maxLvTextColor_);
    f("nonMaxLvTextColor_", nonMaxLvTextColor_);
    f("maxLvIconColor_", maxLvIconColor_);
    f("nonMaxLvIconColor_", nonMaxLvIconColor_);
}

void NamePlate::refresh(const WebApi::Decoder::CommonFestaFacilityType& facility, bool withTutoArrow) {
    const Hash id = StrId::cnv(facility.FacilityId());
    // A zero id means an empty plot, which gets no plate.
    object()->setActive(id != Hash());
    if (id == Hash()) return;
    const auto status = facility.InvestStatus();
    const bool isMaxLv = status == BuildingWin::ALREADY_MAX, canRise = status == BuildingWin::INVESTABLE;
    const std::string text =
        Configs::getMessageStr(isMaxLv                            ? "P_QUESTTOP_MSG_FESTOP_NAMEPLATE_MAXLV"
                               : status == BuildingWin::NOT_START ? "P_QUESTTOP_MSG_FESTOP_NAMEPLATE_WAIT"
                                                                  : "P_QUESTTOP_MSG_FESTOP_NAMEPLATE_LV");
    // The level goes to all three texts, whether or not they have a place for it.
    textArea_->setText(base::format(text, Singleton<Festa_FacilityTableAccessor>::Instance()->getLevel(id)));
    textArea_->setColour(isMaxLv ? maxLvTextColor_ : nonMaxLvTextColor_);
    icon_->setColour(isMaxLv ? maxLvIconColor_ : nonMaxLvIconColor_);
    lvUpMark_->setActive(canRise);
    // The arrow points only at stalls that can rise now, and only while the caller asks for it.
    tutoArrowMark_->setActive(canRise && withTutoArrow);
}

void NamePlates::fields(engine::Fields& f) {
    f("camera_", camera_);
    f("bldMngr_", bldMngr_);
    f("plateTemplate_", plateTemplate_);
    f("posOffset_", posOffset_);
}

// Adds to the plates already there, so it is meant to be called once, before refresh and update.
void NamePlates::setup(int slots) {
    rtt_.emplace(rectTransform());
    for (int i = 0; i < slots; ++i) elems_.push_back(engine::instantiate(plateTemplate_.get(), transform()));
}

void NamePlates::refresh(const Facilities& facilities) {
    const auto table = Singleton<Festa_FacilityTableAccessor>::Instance();
    // Level 1 throughout counts as nothing built yet; a single stall above it takes the arrows off
    // all plates.
    const bool isNothingBuilt = std::ranges::all_of(
        facilities, [&](const auto& facility) { return table->getLevel(StrId::cnv(facility.FacilityId())) == 1; });
    // The two lists may differ in length; plates without a facility are left as they are.
    for (size_t i = 0; i < std::min(elems_.size(), facilities.size()); ++i)
        elems_[i]->refresh(facilities[i], isNothingBuilt);
}

// One that would be cut waits at the screen's edge until the middle of its stall has left.
static float keptWhole(float x, float screen, float plate) {
    const float away = std::abs(x), edge = (screen - plate) / 2 - 8;
    // With a screen of 1000 and a plate of 200 the edge is 392, which leaves 8 free. A stall at
    // 450 has its plate held at 392; at 560 its middle is 60 past the screen's edge, so the plate
    // moves out to 452.
    return away <= edge ? x : std::copysign(edge + std::max(0.f, away - screen / 2), x);
}

void NamePlates::update() {
    const float width = rectTransform()->size().x;
    for (size_t i = 0; i < elems_.size(); ++i) {
        // The same spacing as in Buildings::put; if one changes, the other must too.
        const Vector3 place = bldMngr_->transform()->position() + Vector3(-float(i), 0, 0) + posOffset_;
        const Vector2 here = rtt_->screenToLocal(camera_->worldToScreen(place).xy());
        const float x = keptWhole(here.x, width, elems_[i]->rectTransform()->size().x);
        elems_[i]->transform()->setLocalPosition({x, here.y, 0});
    }
}

}

}
