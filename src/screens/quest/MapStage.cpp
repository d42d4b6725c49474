/*
 * Moves a map's camera towards the chosen place and keeps icons over the map. The outer Root
 * watches camPlaceIdx, which its owner sets; on a change it has PlaceIcon::Root show the icon of
 * the place and those of the spots in the same quarter. In each update the icons are projected
 * from the map into the view, placed on the screen and faded. Places and spots share the locator's
 * coordinates. Both setup methods must run before the first update.
 */
#include "screens/quest/MapStage.h"
#include "base/Convert.h"
#include "engine/Random.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Camera.h"
#include "engine/machine/Screen.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "math/Statics.h"
#include <cmath>

using engine::Vector3;

namespace Common::MapStage {

COMPONENT(Root)
COMPONENT(PlaceIcon::Locator)
COMPONENT(PlaceIcon::IconActress)
COMPONENT(PlaceIcon::IconMob)
COMPONENT(PlaceIcon::Root)

// --- spots

void PlaceIcon::Locator::Info::fields(engine::Fields& f) {
    f("pos", pos);
    f("placeType", placeType);
}

void PlaceIcon::Locator::fields(engine::Fields& f) { f("infos_", infos_); }

void PlaceIcon::Locator::created() {
    constexpr float most = std::numeric_limits<float>::max();
    // Starts inside out, with the least above the greatest, so that the first spot replaces both
    // bounds on each axis.
    MinPos = {most, most, most};
    MaxPos = -MinPos;
    for (const Info& info : infos_) {
        for (int axis = 0; axis < 3; axis++) {
            MinPos[axis] = std::min(MinPos[axis], info.pos[axis]);
            MaxPos[axis] = std::max(MaxPos[axis], info.pos[axis]);
        }
    }
    Boundary = MaxPos - MinPos;
}

// --- icons

void PlaceIcon::IconBase::hide() { object()->setActive(false); }

void PlaceIcon::IconBase::showCore() {
    object()->setActive(true);
    // Starts the fade from the beginning, even for an icon that is already visible.
    visTimeCnt_ = 0;
}

void PlaceIcon::IconBase::update(float dt, Vector3 fPos, const UI::RectTransTransformer& rtt) {
    visTimeCnt_ += dt;
    // Maps -1 to 1 onto the screen's pixels: on a width of 1080, x = 0 lands at 540.
    const engine::Vector2 screen{(fPos.x + 1) * 0.5f * float(engine::Screen::width()),
                                 (fPos.y + 1) * 0.5f * float(engine::Screen::height())};
    transform()->setLocalPosition(rtt.screenToLocal(screen));
    // Rises from 0 at 0.9 to 1 at 1. Since x and y come in squared, both signs count alike and the
    // fade begins at about 0.95 of the way to the edge; z comes in plain, so a depth of 0.95 takes
    // away half.
    const auto edge = [](float v) { return std::max(0.0f, (v - 0.9f) / 0.1f); };
    const float inner = std::max(0.0f, 1 - edge(fPos.x * fPos.x) - edge(fPos.y * fPos.y) - edge(fPos.z));
    // The icon is fully faded in after half a second; after a quarter of a second the factor is
    // 0.5.
    rootCG_->setAlpha(inner * std::clamp(visTimeCnt_ * 2, 0.0f, 1.0f));
}

void PlaceIcon::IconBase::fields(engine::Fields& f) { f("rootCG_", rootCG_); }

void PlaceIcon::IconActress::show(Vector3 pos) {
    showCore();
    Pos = pos;
    anim_->play("Begin", 0, 0);
}

void PlaceIcon::IconActress::fields(engine::Fields& f) {
    IconBase::fields(f);
    f("anim_", anim_);
}

void PlaceIcon::IconMob::IconInfo::fields(engine::Fields& f) {
    f("sprite", sprite);
    f("label", label);
}

void PlaceIcon::IconMob::show(const IconInfo& info) {
    showCore();
    // Icons are used again, so the image must be switched on as well as off.
    icon_->object()->setActive(info.sprite);
    if (info.sprite) icon_->setSprite(info.sprite);
    label_->setText(info.label);
}

void PlaceIcon::IconMob::fields(engine::Fields& f) {
    IconBase::fields(f);
    f("icon_", icon_);
    f("label_", label_);
}

// Without an extent, all lie in the first quarter.
std::vector<PlaceIcon::Root::LocData>& PlaceIcon::Root::quarterOf(Vector3 pos) {
    const auto part = [&](int axis) {
        // With a least x of 0 and an extent of 10, x = 7 gives 1.4 and so column 1. At x = 10 the
        // result is 2, which the clamp brings back to 1; places outside the spots' bounds land in
        // the nearest quarter too. The third axis plays no part.
        const float along = (pos[axis] - locator_->MinPos[axis]) / locator_->Boundary[axis];
        return std::clamp(base::toInteger<int>(LOC_MAP_SIZE * along), 0, LOC_MAP_SIZE - 1);
    };
    return locMap_[part(0)][part(1)];
}

void PlaceIcon::Root::showActIcon(Vector3 pos) {
    iconActress_->show(pos);
    for (auto& column : locMap_) {
        for (auto& quarter : column) {
            // Quarters are compared by address, as quarterOf returns a reference into locMap_.
            const bool isShown = &quarter == &quarterOf(pos);
            for (LocData& spot : quarter) {
                const size_t type = size_t(spot.info.placeType);
                // An icon is made only if its type has an entry in mobIconInfos_, so the index
                // used for show below is in range for every icon that exists. Icons of other
                // quarters are hidden and kept for the next time.
                if (isShown && !spot.icon && iconMobTemplate_ && type < mobIconInfos_.size())
                    spot.icon = engine::instantiate(iconMobTemplate_->object(), transform())->get<IconMob>();
                if (spot.icon) isShown ? spot.icon->show(mobIconInfos_[type]) : spot.icon->hide();
            }
        }
    }
}

void PlaceIcon::Root::setup(engine::Camera* camera) {
    camera_ = camera;
    rtt_.emplace(object()->rect());
    // Appends to the quarters, so a second setup would list each spot twice. The locator must have
    // worked out its bounds by then, since quarterOf divides by them.
    for (const Locator::Info& info : locator_->InfoList()) quarterOf(info.pos).push_back({info, nullptr});
    iconActress_->setup();
}

Vector3 PlaceIcon::Root::frustumPosition(Vector3 pos) const {
    const engine::Transform& locator = *locator_->transform();
    // The camera is brought into the locator's coordinates once, so that spots can be used just as
    // they are listed.
    const Vector3 forward = locator.vectorToLocal(camera_->transform()->forward());
    const Vector3 side = cross(Vector3::up(), forward).normalized();
    const Vector3 up = cross(forward, side);
    const Vector3 delta = pos - locator.pointToLocal(camera_->transform()->position());
    // Half the height and width of the view at depth 1; the factor turns degrees into radians. At
    // 60 degrees the height is about 0.577, so at depth 100 a point 57.7 above the axis gets y =
    // 1.
    const float height = std::tan(camera_->fieldOfView() * 0.017453292f * 0.5f), width = height * camera_->aspect();
    const float depth = dot(delta, forward);
    // Dividing by the depth makes far points move towards the middle. With camFar_ at 1000, a
    // depth of 100 gives z = 0.1.
    return {dot(delta, side) / (depth * width), dot(delta, up) / (depth * height), depth / camFar_};
}

void PlaceIcon::Root::update(float dt) {
    iconActress_->update(dt, frustumPosition(iconActress_->Pos), *rtt_);
    // Only this quarter needs updating, because showActIcon has hidden the icons of the others.
    for (LocData& spot : quarterOf(iconActress_->Pos))
        if (spot.icon) spot.icon->update(dt, frustumPosition(spot.info.pos), *rtt_);
}

void PlaceIcon::Root::parentChanged() {
    // The parent can change before setup has made rtt_.
    if (rtt_) rtt_->reset(object()->rect());
}

void PlaceIcon::Root::fields(engine::Fields& f) {
    f("locator_", locator_);
    f("iconMobTemplate_", iconMobTemplate_);
    f("iconActress_", iconActress_);
    f("mobIconInfos_", mobIconInfos_, 2);
    f("camFar_", camFar_);
}

// --- the stage

void Root::setup() {
    placeIcons_->setup(camera_);
    // Equal values keep update from showing an icon until somebody chooses a place.
    camPlaceIdx = lastCamPlaceIdx_ = -1;
}

void Root::update(float dt) {
    if (camPlaceIdx != lastCamPlaceIdx_) {
        // Once a place has been chosen, camPlaceIdx must remain an index into camPlaces_: at
        // throws for anything else, -1 included.
        placeIcons_->showActIcon(camPlaces_.at(size_t(camPlaceIdx))->localPosition());
        lastCamPlaceIdx_ = camPlaceIdx;
    }
    placeIcons_->update(dt);
    // The animator gets -1 while no place is chosen, and after that a number drawn anew in each
    // update.
    mainAnim_->setInteger("ShotIdx", camPlaceIdx == -1 ? -1 : engine::Random::range(0, 3));
    // The camera holds still during the fade-in and begins to glide once that state is over.
    if (camPlaceIdx == -1 || mainAnim_->current(0).is("FadeIn")) return;
    const float rest = PMath::Statics::calcRateByHalfLife(camPlaceFadeHL_, dt);
    const Vector3 target = camPlaces_[size_t(camPlaceIdx)]->localPosition();
    // Only the remaining distance shrinks, which makes the glide independent of the frame rate.
    // With a half-life of 0.1 and a target 10 away, 5 are left after 0.1 seconds and 2.5 after
    // 0.2.
    camPlaceRoot_->setLocalPosition(target + (camPlaceRoot_->localPosition() - target) * rest);
}

void Root::fields(engine::Fields& f) {
    f("mainAnim_", mainAnim_);
    f("camera_", camera_);
    f("placeIcons_", placeIcons_);
    f("camPlaceRoot_", camPlaceRoot_);
    f("camPlaceFadeHL_", camPlaceFadeHL_);
    f("camPlaces_", camPlaces_);
}

}
