/*
 * Puts marks on the screen over the characters a camera sees: a frame round the face, an unfolding
 * name and short flashes on parts of the body. Root::update gives avatars slots in avatarMap_,
 * paired by index with a TrackerSet, and calls setAvatar and then update on the three marks of a
 * set. TrackerBase::update finds the target by name among the model's parts, projects it and hands
 * a Sight to updateCore, whose false hides the mark. Hiding sets tCnt_ to 0, so the animation
 * starts over at the next sight. Body times its BodyNodes by its own clock.
 */
#include "screens/home/display/AvatarTracker.h"
#include "app/Configs.h"
#include "avatar/AvatarBuilder.h"
#include "avatar/MirelAvatar.h"
#include "avatar/MirelAvatarProvider.h"
#include "base/Text.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "engine/machine/Screen.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Image.h"
#include "math/NTweener.h"
#include "screens/home/display/CameraHUD.h"
#include "tables/avatar/Accessory_BaseTableAccessor.h"
#include "tables/characters/Ex_ActressTableAccessor.h"
#include "tables/home/NameplateTableAccessor.h"
#include "ui/shapes/Octagon.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "user/Chara.h"
#include "user/UserStatus.h"
#include <cmath>

namespace Pages::Frame::HomeTop::CameraHUD::AvatarTracker {

using engine::Vector2, engine::Vector3;
using PMath::NTweener;

COMPONENT(Root)
COMPONENT(Head)
COMPONENT(Name)
COMPONENT(Body)
COMPONENT(BodyNode)

constexpr float Farthest = 1000;

// --- any mark

float TrackerBase::Sight::distance() const { return engine::distance(world, camera->transform()->position()); }
bool TrackerBase::Sight::isOnScreen() const {
    const Vector2 size = engine::Screen::size();
    return screen.x >= 0 && screen.y >= 0 && screen.x <= size.x && screen.y <= size.y;
}

static engine::Object* modelOf(const Avatar& avatar) {
    auto* model = avatar ? avatar->model() : nullptr;
    return model ? model->object() : nullptr;
}

// The id is compared too, in case the same avatar object comes to carry another CharaBaseId.
// Dropping targetTrans_ makes the next update look the part up again and report it as first seen.
// Root calls this before every update, so the early false keeps that cheap.
bool TrackerBase::setAvatar(const Avatar& avatar) {
    const base::Hash chara = avatar ? avatar->CharaBaseId : base::Hash();
    if (avatar_ == avatar && charaId_ == chara) return false;
    avatar_ = avatar;
    charaId_ = chara;
    const engine::Object* model = modelOf(avatar);
    yOffsetScale_ = model ? model->transform()->scale().y : 1;
    targetTrans_ = nullptr;
    return true;
}

bool TrackerBase::update(float dt, const Parts* parts, engine::Camera& camera) {
    const auto hide = [&] {
        tCnt_ = 0;
        object()->setActive(false);
        if (!parts) targetTrans_ = nullptr;
        return false;
    };
    const engine::Object* model = visible ? modelOf(avatar_) : nullptr;
    // A model that is gone takes its target with it. A mark that is merely not wanted keeps the
    // target, so it needn't search by name again.
    if (!model) targetTrans_ = visible ? nullptr : targetTrans_;
    if (!model || !parts) return hide();
    bool isFirst = !object()->isActiveInHierarchy();
    if (!targetTrans_) {
        const std::string name = TargetObjName();
        const auto found = std::ranges::find_if(*parts, [&](auto& part) { return part && part->name() == name; });
        if (found == parts->end()) {
            Diagnostics::Error::warn("object is not found:" + name);
            return hide();
        }
        targetTrans_ = (*found)->transform();
        isFirst = true;
    }
    // The smaller scale wins until the avatar changes, so the height above the target can shrink
    // with the model but not grow back: after 1, 0.8 and 1 it is still 0.8.
    yOffsetScale_ = std::min(yOffsetScale_, model->transform()->scale().y);
    const Vector3 world = targetTrans_->position() + Vector3{0, OffsetWPosY() * yOffsetScale_, 0};
    const engine::Transform& eye = *camera.transform();
    // A point behind the camera would still be projected to some place on the screen, so only what
    // lies in front goes on.
    if (dot(world - eye.position(), eye.forward()) <= 0.00001f) return hide();
    tCnt_ += dt;
    // The mark is placed before it is switched on, so that it doesn't appear where it last stood.
    if (!updateCore(dt, {world, camera.worldToScreen(world).xy(), &camera, isFirst})) return hide();
    object()->setActive(true);
    return true;
}

void TrackerBase::setCorners(Vector2 low, Vector2 high) {
    const Vector2 size = engine::Screen::size();
    low = low / size;
    high = high / size;
    const auto isSame = [](Vector2 corner, Vector2 last) { return dot(corner.normalized(), last) >= 0.9999f; };
    // Once disabled() has zeroed the last corners, the dot product is 0 and the next call writes
    // in any case.
    if (isSame(low, lastAnchorMinNormalize_) && isSame(high, lastAnchorMaxNormalize_)) return;
    lastAnchorMinNormalize_ = low.normalized();
    lastAnchorMaxNormalize_ = high.normalized();
    rectTransform()->setAnchors(low, high);
    rectTransform()->setAnchoredPosition({});
    rectTransform()->setSizeDelta({});
}

bool TrackerBase::isFromBehind(const Sight& sight) const {
    // Positive when the way from the camera runs along the target's forward: a target at 0 facing
    // z, with the camera at z = -2, gives 2 and is seen from behind.
    return dot(sight.world - sight.camera->transform()->position(), targetTrans_->forward()) > 0;
}

static void setAlpha(const engine::Ref<engine::Image>& image, float alpha) {
    if (image) image->setColour({1, 1, 1, alpha});
}
static void setGrowth(const engine::Ref<engine::Image>& image, float growth) {
    if (image) image->rectTransform()->setSizeDelta({growth, growth});
}

// --- faces

void Head::fields(engine::Fields& f) {
    f("frame0_", frame0_);
    f("frame1_", frame1_);
    f("decoLbl_", decoLbl_);
}

bool Head::setAvatar(const Avatar& avatar) {
    if (!TrackerBase::setAvatar(avatar)) return false;
    face_ = nullptr;
    return true;
}

// The number is only derived from the place on the screen and lies from 113.342 to just below
// 945.854. At (0, 0) it is 23525.459 modulo 832.512, which leaves 215.123, plus 113.342: 328.465.
void Head::refreshDecoLblText(Vector2 scPos) {
    if (decoLbl_)
        decoLbl_->setValue(
            std::fmod(std::abs(scPos.x * 21345.014f + scPos.y * 41242.24f + 23525.459f), 832.512f) + 113.342f, true);
}

// Projects the eight corners of the face's bounds and keeps the box round them as offsets from
// sight.screen. They are offsets because updateCore doesn't measure in every frame: in between,
// the frame moves along with the face at its last size.
void Head::measure(const Sight& sight) {
    const engine::Bounds box = face_->bounds();
    low_ = {INFINITY, INFINITY};
    high_ = {-INFINITY, -INFINITY};
    for (int corner = 0; corner < 8; ++corner) {
        const Vector3 way{corner & 1 ? 1.f : -1.f, corner & 2 ? 1.f : -1.f, corner & 4 ? 1.f : -1.f};
        const Vector2 at = sight.camera->worldToScreen(box.centre + box.extents * way).xy() - sight.screen;
        low_ = {std::min(low_.x, at.x), std::min(low_.y, at.y)};
        high_ = {std::max(high_.x, at.x), std::max(high_.y, at.y)};
    }
}

// Its clock runs twice as fast as the others'.
bool Head::updateCore(float dt, const Sight& sight) {
    if (sight.isFirst) {
        face_ = targetTrans_->get<engine::Renderer>();
        refreshDecoLblText(sight.screen);
    }
    if (sight.distance() > Farthest || !sight.isOnScreen() || isFromBehind(sight)) return false;
    // TrackerBase::update has added dt once already. The times in animate are read off this
    // doubled clock, so Rests at 2.3 comes after 1.15 real seconds.
    tCnt_ += dt;
    if (face_ && (sight.isFirst || std::fmod(tCnt_ + refreshOfsT_, BOUNDS_GET_TLEN) < dt)) measure(sight);
    setCorners(sight.screen + low_, sight.screen + high_);
    animate(dt, sight.screen);
    return true;
}

void Head::animate(float dt, Vector2 scPos) {
    constexpr float Blinks = 1, Closes = 1.45f, Rests = 2.3f;
    const double t = tCnt_;
    if (decoLbl_) decoLbl_->object()->setActive(t >= Rests);
    // Dark until 1, then lit for 0.075 of every 0.16 until 1.45: a clock of 1.0 leaves 0.04 and is
    // lit, 1.05 leaves 0.09 and is dark.
    if (t < Closes) {
        const float lit = t >= Blinks && std::fmod(t, 0.16000003f) < 0.07500001f ? 1 : 0;
        setAlpha(frame0_, lit);
        setAlpha(frame1_, lit * 0.5f);
        setGrowth(frame1_, -3);
        return;
    }
    setAlpha(frame0_, 0);
    setAlpha(frame1_, 0.7f);
    setGrowth(frame1_, t < Rests ? NTweener::easeOutQuint(20, 0, (float(t) - Closes) / (Rests - Closes)) : 0);
    if (t >= Rests && std::fmod(t + refreshOfsT_, 0.16666667f) < dt) refreshDecoLblText(scPos);
}

// --- names

void Name::fields(engine::Fields& f) {
    f("bg_", bg_);
    f("nameLbl_", nameLbl_);
    f("rubyLbl_", rubyLbl_);
    f("decoLine", decoLine);
    f("room_", room_);
    f("buttons_", buttons_);
    f("rotX_", rotX_);
    f("rotRateY_", rotRateY_);
    f("beginTOfs_", beginTOfs_);
    f("atDecoLine_", atDecoLine_);
    f("atLabel_", atLabel_);
    f("atBg_", atBg_);
    f("atRect_", atRect_);
}
void Name::ATDecoLine::fields(engine::Fields& f) {
    f("t0", t0);
    f("t1", t1);
    f("t2", t2);
}
void Name::ATLabel::fields(engine::Fields& f) {
    f("t0", t0);
    f("t1_0", t1_0);
    f("t1_1", t1_1);
}
void Name::ATBg::fields(engine::Fields& f) {
    f("t0", t0);
    f("t1", t1);
    f("td01", td01);
}
void Name::ATRect::fields(engine::Fields& f) {
    f("t0", t0);
    f("t1", t1);
}

// Of what she wears, or her own.
static base::Hash nameplateOf(const UserData::Chara& chara) {
    const auto accessories = Singleton<Accessory_BaseTableAccessor>::Instance();
    // The slots are tried in order and the first accessory with a nameplate wins. Her own plate is
    // used only when none has one.
    for (const base::Hash id : chara.AcsSlots())
        if (const base::Hash plate = id.value ? accessories->getNameplateId(id) : base::Hash(); plate.value)
            return plate;
    return Singleton<Ex_ActressTableAccessor>::Instance()->getNameplateId(chara.ExActressId());
}

bool Name::setAvatar(const Avatar& avatar) {
    if (!TrackerBase::setAvatar(avatar)) return false;
    const auto* chara = avatar ? UserStatus::Instance()->characterList.find(avatar->CharaBaseId) : nullptr;
    // Without an entry the texts and the size stay as they were. For an empty avatar they aren't
    // seen, since modelOf finds no model and update hides the mark.
    if (!chara) return true;
    const auto plates = Singleton<NameplateTableAccessor>::Instance();
    const base::Hash plate = nameplateOf(**chara);
    const std::string name = Configs::getMessageStr(plates->getName(plate));
    const std::string ruby = base::toUpper(Configs::getMessageStr(plates->getNameRuby(plate)));
    for (const auto& label : nameLbl_) label->setText(name);
    for (const auto& label : rubyLbl_) label->setText(ruby);
    yOffset_ = Singleton<Ex_ActressTableAccessor>::Instance()->getNameplateOffset((*chara)->ExActressId());
    // Measured after setText, as the width depends on the new text. All copies hold the same text,
    // so the front one will do. A width of 95 gives 125, and one of 60 gives the minimum of 110.
    float width = 0;
    for (const auto* labels : {&nameLbl_, &rubyLbl_})
        if (!labels->empty()) width = std::max(width, labels->front()->preferredWidth());
    rectSize_ = {std::max(110.f, width + 30), rectTransform()->sizeDelta().y};
    return true;
}

void Name::animateLine(float t) {
    if (!decoLine) return;
    const auto& [t0, t1, t2] = atDecoLine_;
    decoLine->object()->setActive(t >= t0);
    if (t < t0) return;
    engine::RectTransform& line = *decoLine->rectTransform();
    const float length = -2 * line.anchoredPosition().x;
    // With the default times the line lengthens from 0.94 to 1.03 and then thins from 21 to 1
    // until 1.5. The comparisons also make sure that neither division has a span of 0.
    if (t < t1) {
        const float share = (t - t0) / (t1 - t0);
        line.setSizeDelta({NTweener::easeOutExpo(0, length, share), 21});
        line.setAnchorMax({share, 0.5f});
    } else {
        line.setSizeDelta({length, t < t2 ? NTweener::easeOutExpo(21, 1, (t - t1) / (t2 - t1)) : 1});
        line.setAnchorMax({1, 0.5f});
    }
}

// Whole, and apart from whatever else the finder shows.
bool Name::hasRoom(Vector2 at) const {
    // The share is taken as the middle of the name. rectSize_ is the unfolded size, so a name
    // doesn't start where it wouldn't fit in the end.
    const Vector2 all = object()->parent()->rect()->size(), low = at * all - rectSize_ / 2, high = low + rectSize_;
    // In a parent 1000 wide with buttons_ of (200, 150, 80), a name from 250 to 400 lies between
    // the buttons and keeps only room_.w off the top. One from 100 to 250 has to stay 80 below it.
    const bool isBetween = low.x >= buttons_.x && high.x <= all.x - buttons_.y;
    return low.x >= room_.x && low.y >= room_.y && high.x <= all.x - room_.z &&
           high.y <= all.y - (isBetween ? room_.w : buttons_.z);
}

bool Name::updateCore(float, const Sight& sight) {
    const Vector2 size = engine::Screen::size(), at = sight.screen / size + Vector2{0, yOffset_};
    if (sight.distance() > Farthest || !hasRoom(at)) return false;
    rectTransform()->setAnchors(at, at);
    // The name turns with its place: at the default rate of 52 it has -26 degrees at the left
    // edge, 0 in the middle and 26 at the right.
    rectTransform()->setLocalAngles({rotX_, rotRateY_ * (sight.screen.x / size.x - 0.5f), 0});

    const float t = float(tCnt_) - beginTOfs_;
    const auto shown = [](auto& labels, size_t i, bool isShown) {
        if (i < labels.size() && labels[i]) labels[i]->object()->setActive(isShown);
    };
    animateLine(t);
    shown(nameLbl_, 0, t > atLabel_.t0);
    shown(rubyLbl_, 0, t > atLabel_.t1_0);
    shown(rubyLbl_, 1, t > atLabel_.t1_1);
    const auto grown = [t](float from, float to, float begin, float end) {
        return t < begin ? from : t < end ? NTweener::easeOutExpo(from, to, (t - begin) / (end - begin)) : to;
    };
    for (size_t i = 0; i < bg_.size(); ++i) {
        const float late = atBg_.td01 * float(i);
        if (bg_[i]) bg_[i]->setFillRate(grown(0, 1, atBg_.t0 + late, atBg_.t1 + late));
    }
    rectTransform()->setSizeDelta({grown(70, rectSize_.x, atRect_.t0, atRect_.t1), rectSize_.y});
    return true;
}

// --- parts of a body

void BodyNode::fields(engine::Fields& f) {
    f("gaugeCG_", gaugeCG_);
    f("gaugeRT_", gaugeRT_);
    f("markCG_", markCG_);
    f("markRT_", markRT_);
}

void BodyNode::setup(std::string tgtObjName, float r, std::optional<bool> onlyFront, float shiftPosY) {
    tgtObjName_ = std::move(tgtObjName);
    r_ = r;
    onlyFront_ = onlyFront;
    shiftPosY_ = shiftPosY;
}

bool BodyNode::updateCore(float, const Sight& sight) {
    const float distance = sight.distance();
    if (distance > Farthest || !sight.isOnScreen()) return false;
    // True drops the mark when seen from behind, false drops it when seen from the front, and none
    // skips the test.
    if (onlyFront_ && *onlyFront_ == isFromBehind(sight)) return false;
    // Half the mark's side, smaller with more distance or a wider view and capped at 35. With r_
    // at 22 and a view of 60 degrees it is about 19 at a distance of 2, and 35 instead of 38 at 1.
    const float half = std::min(r_ / (std::tan(sight.camera->fieldOfView() * 0.5f * 0.017453292f) * distance), 35.f);
    setCorners(sight.screen - Vector2{half, half}, sight.screen + Vector2{half, half});

    // Body sets this clock, so a part that comes into view late joins the run where it stands.
    // From 1.1 on both groups are at alpha 0 until Body starts over.
    const float t = animTCnt;
    const auto blinks = [](float t, float period, float lit) { return std::fmod(t, period) < lit ? 1.f : 0.f; };
    if (gaugeCG_) gaugeCG_->setAlpha(t < 0.2f ? blinks(t, 0.07666667f, 0.033333335f) : t < 0.6f ? 1 : 0);
    if (markCG_)
        markCG_->setAlpha(t < 0.25f || t >= 1.1f ? 0 : t < 0.75f ? 1 : blinks(t - 0.75f, 0.12666668f, 0.058333337f));
    if (markRT_ && t >= 0.25f && t < 1.1f)
        markRT_->setLocalAngles({0, 0, t < 0.75f ? NTweener::easeOutQuint(45, -90, (t - 0.25f) * 2) : 90});
    return true;
}

void Body::fields(engine::Fields& f) {
    f("nodePrefab_", nodePrefab_);
    f("nodeInfos_", nodeInfos_);
}
void Body::nodeInfo::fields(engine::Fields& f) {
    f("tgtName", tgtName);
    f("isBackOnly", isBackOnly);
    f("shiftPosY", shiftPosY);
}

void Body::setup() {
    constexpr float Size = 22;
    for (const nodeInfo& info : nodeInfos_) {
        BodyNode* node = engine::instantiate(nodePrefab_, transform());
        node->setup(info.tgtName, Size, info.isBackOnly ? std::optional(false) : std::nullopt, info.shiftPosY);
        nodes_.push_back(node);
    }
}

bool Body::setAvatar(const Avatar& avatar) {
    for (const auto& node : nodes_) node->setAvatar(avatar);
    return TrackerBase::setAvatar(avatar);
}

bool Body::update(float dt, const Parts* parts, engine::Camera& camera) {
    const bool isShown = TrackerBase::update(dt, parts, camera);
    for (size_t i = 0; i < nodes_.size(); ++i) {
        // Spreads the starts over 0.55 seconds: three nodes get 0, 0.275 and 0.55. A lone node
        // gets 0, as the division would be by 0.
        const float late = nodes_.size() > 1 ? 0.54999995f * float(i) / float(nodes_.size() - 1) : 0;
        nodes_[i]->animTCnt = float(tCnt_) - 0.1f - late;
        // When the body is hidden its clock is back at 0, so the nodes aren't wanted either. They
        // are still updated, because that is what switches them off.
        nodes_[i]->visible = isShown && nodes_[i]->animTCnt > 0;
        nodes_[i]->update(dt, parts, camera);
    }
    return isShown;
}

// --- who gets them

void Root::fields(engine::Fields& f) {
    f("namePrefab_", namePrefab_);
    f("nameRoot_", nameRoot_);
    f("trackers_", trackers_);
}
void Root::TrackerSet::fields(engine::Fields& f) {
    f("head", head);
    f("body", body);
}

void Root::setup(CameraHUD::Root* parent) {
    parent_ = parent;
    avatarMap_.resize(trackers_.size());
    for (size_t i = 0; i < trackers_.size(); ++i) {
        TrackerSet& set = trackers_[i];
        set.name = engine::instantiate(namePrefab_, nameRoot_);
        set.name->transform()->setFirst();
        set.body->setup();
        set.head->setup(float(i) / float(trackers_.size()));
    }
}

void Root::assign(const Scenario::ScenarioPlayer::Avatars& avatars) {
    const auto isThere = [&](const Avatar& avatar) {
        return std::ranges::any_of(avatars, [&](auto& entry) { return entry.second == avatar; });
    };
    for (AvatarSet& set : avatarMap_) {
        // An empty reference in the list means that the model has lost a part. The slot is
        // cleared, and an avatar that is still there can get one again below, with a new list.
        const bool isBroken = set.transList && std::ranges::any_of(*set.transList, [](auto& part) { return !part; });
        if (set.body && (isBroken || !isThere(set.body))) set = {};
    }
    for (auto& [handle, avatar] : avatars) {
        // Whoever has a slot keeps it, so her marks run on instead of starting over in another
        // set.
        if (std::ranges::find(avatarMap_, avatar, &AvatarSet::body) != avatarMap_.end()) continue;
        const auto free = std::ranges::find(avatarMap_, nullptr, &AvatarSet::body);
        if (free == avatarMap_.end()) return;
        free->body = avatar;
    }
    for (AvatarSet& set : avatarMap_) {
        // A model may come later than its avatar. Until there is a list, update passes no parts
        // and the marks stay hidden.
        engine::Object* model = set.transList ? nullptr : modelOf(set.body);
        if (!model) continue;
        set.transList.emplace();
        model->visit(false, [&](engine::Object& part) {
            set.transList->push_back(&part);
            return false;
        });
    }
}

void Root::update(float dt, engine::Camera& camera, const Scenario::ScenarioPlayer::Avatars* avatars) {
    if (!avatars) return;
    assign(*avatars);
    const bool isWanted = !parent_->IsCompletelyHidden;
    for (size_t i = 0; i < trackers_.size(); ++i) {
        const TrackerSet& set = trackers_[i];
        const AvatarSet& her = avatarMap_[i];
        const Parts* parts = her.transList ? &*her.transList : nullptr;
        set.head->visible = set.body->visible = isWanted;
        // Unlike head and body, a name that was wanted once stays wanted when the display is
        // hidden again.
        set.name->visible = set.name->visible || isWanted;
        for (TrackerBase* tracker :
             std::initializer_list<TrackerBase*>{set.head.get(), set.name.get(), set.body.get()}) {
            tracker->setAvatar(her.body);
            tracker->update(dt, parts, camera);
        }
    }
}

}
