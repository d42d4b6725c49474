/*
 * Carries the figures, the camera and the points looked at from the scene to an animated set, and
 * back again when the animation is over. setup builds a transporter for each pair of transit and
 * animation nodes, setActor then gives them their figures, and play runs the way there, the wait
 * and the way back. On each way all transporters take over at the source, glide along the transit
 * nodes and hand over at the goal. release brings home whoever is still away, so it also serves
 * after a cancelled play.
 */
#include "scenario/view/EffectiveStage.h"
#include "avatar/MirelAvatar.h"
#include "avatar/MirelAvatarProvider.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/time/TimerStatics.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Texture.h"
#include "math/NTweener.h"
#include "math/Statics.h"
#include "scenario/Loads.h"
#include "scenario/view/Character.h"
#include "tables/characters/Ex_ActressTableAccessor.h"

namespace Scenario {

COMPONENT(EffectiveStage)

using Diagnostics::Error;
using engine::nextFrame, engine::Object, engine::Routine, engine::Stream, engine::Unit, engine::Vector3;
using Node = EffectiveStage::Node;

// --- somebody on the way

class EffectiveStage::Transporter {
public:
    // myself is the transit node that moves; anim belongs to the animated set. target is filled in
    // later and may stay null, and then the copying and gliding are skipped.
    Transporter(Node myself, Node anim) : myself(std::move(myself)), anim(std::move(anim)) {}
    virtual ~Transporter() = default;

    // From where it stands onto the way; from the way to where it goes.
    virtual void recovery(bool toAnim) { copyFrom(toAnim ? target : anim); }
    // Here the transit node takes the values of the goal exactly, even if there was no gliding.
    virtual void distribution(bool toAnim) { copyFrom(toAnim ? anim : target); }
    virtual void release() {}

    // Keeps the two ends as nodes, so transUpdate follows an end that moves meanwhile. Only the
    // angles are read once, here.
    virtual void transInit(bool toAnim) {
        src_ = toAnim ? target : anim;
        des_ = toAnim ? anim : target;
        if (!src_ || !des_) return;
        rotSrc_ = anglesOf(*src_);
        rotDes_ = anglesOf(*des_);
    }
    // v runs from 0 to 1. Positions are eased in world space, scale and angles in local space.
    virtual void transUpdate(float v) {
        if (!src_ || !des_) return;
        const auto at = [](const Object* object) { return object->transform(); };
        at(myself->Position())
            ->setPosition(ease(at(src_->Position())->position(), at(des_->Position())->position(), v));
        at(myself->Scale())->setLocalScale(ease(at(src_->Scale())->localScale(), at(des_->Scale())->localScale(), v));
        at(myself->Rotate())->setLocalAngles(ease(rotSrc_, rotDes_, v));
    }
    // Without ends, transUpdate does nothing until the next transInit.
    void transRelase() { src_ = des_ = nullptr; }

    Node target; // in the scene

protected:
    // Both ends go through the same normalization, since ease runs plainly from number to number
    // on each axis and knows nothing of full turns.
    static Vector3 anglesOf(const PageCommon::ScenarioNode& node) {
        const Vector3 angles = node.Rotate()->transform()->localAngles();
        using PMath::Statics;
        return {Statics::normalizeDegree(angles.x), Statics::normalizeDegree(angles.y),
                Statics::normalizeDegree(angles.z)};
    }
    static Vector3 ease(Vector3 from, Vector3 to, float v) {
        using PMath::NTweener;
        return {NTweener::easeInOut(from.x, to.x, v), NTweener::easeInOut(from.y, to.y, v),
                NTweener::easeInOut(from.z, to.z, v)};
    }
    void copyFrom(const Node& node) const {
        if (myself && node) myself->copyParam(*node);
    }

    Node myself, anim, src_, des_;

private:
    Vector3 rotSrc_, rotDes_;
};

class EffectiveStage::CharaTransporter : public Transporter {
public:
    using Transporter::Transporter;

    // The transit node is first put where the source stands, then the figure changes over, so she
    // doesn't jump.
    void recovery(bool toAnim) override {
        Transporter::recovery(toAnim);
        isAway_ = true;
        nodeChange(toAnim ? target : anim, myself);
    }
    void distribution(bool toAnim) override {
        Transporter::distribution(toAnim);
        nodeChange(myself, toAnim ? anim : target);
        // On the set she still counts as away; only the delivery home clears the flag.
        isAway_ = toAnim;
    }
    // A cancelled play can leave the figure on the transit node or on the set, so both are emptied
    // into the scene. A second call finds the flag cleared and does nothing.
    void release() override {
        if (!std::exchange(isAway_, false)) return;
        nodeChange(myself, target);
        nodeChange(anim, target);
    }

private:
    static void nodeChange(const Node& pre, const Node& next) {
        if (!pre || !next) return;
        const Object* to = next->Leaf().object();
        // Walks a copy of the children, because setParent changes the list itself.
        for (engine::Transform* child : std::vector(pre->Leaf().transform()->children())) {
            // Local values are kept, so the child takes its place relative to the new node; its
            // whole branch also takes on that node's layer.
            child->setParent(to->transform(), false);
            child->object()->setLayerOfBranch(to->layer());
        }
    }
    bool isAway_ = false;
};

class EffectiveStage::CameraTransporter : public Transporter {
public:
    using Camera = engine::Ref<engine::Camera>;
    CameraTransporter(Node myself, Node anim, Camera animCamera, Camera transCamera, Camera targetCamera)
        : Transporter(std::move(myself), std::move(anim)),
          animCamera_(std::move(animCamera)),
          transCamera_(std::move(transCamera)),
          targetCamera_(std::move(targetCamera)) {}

    // The transit camera gets the zoom of the one it replaces before it is switched on. On the way
    // back the set's camera goes off first; the scene's own camera is not switched here.
    void recovery(bool toAnim) override {
        Transporter::recovery(toAnim);
        if (!toAnim) show(anim, false);
        setZoom(zoomOf(toAnim ? targetCamera_ : animCamera_));
        show(myself, true);
    }
    // On arrival at the set its camera is switched on before the transit camera goes off. On
    // arrival in the scene only the transit camera has to go.
    void distribution(bool toAnim) override {
        Transporter::distribution(toAnim);
        if (toAnim) show(anim, true);
        setZoom(zoomOf(toAnim ? animCamera_ : targetCamera_));
        show(myself, false);
    }
    void release() override {
        show(myself, false);
        show(anim, false);
    }
    // Both zooms are read once for the whole way, unlike the positions.
    void transInit(bool toAnim) override {
        Transporter::transInit(toAnim);
        zoomSrc_ = zoomOf(toAnim ? targetCamera_ : animCamera_);
        zoomDes_ = zoomOf(toAnim ? animCamera_ : targetCamera_);
    }
    void transUpdate(float v) override {
        Transporter::transUpdate(v);
        setZoom(PMath::NTweener::easeInOut(zoomSrc_, zoomDes_, v));
    }

private:
    static void show(const Node& node, bool isShown) {
        if (node) node->Leaf().object()->setActive(isShown);
    }
    // 60 degrees stand in for a camera that isn't assigned.
    float zoomOf(const Camera& camera) const { return camera ? camera->fieldOfView() : 60; }
    void setZoom(float degrees) const {
        if (transCamera_) transCamera_->setFieldOfView(degrees);
    }
    Camera animCamera_, transCamera_, targetCamera_;
    float zoomSrc_ = 60, zoomDes_ = 60;
};

// Moves what a figure looks at, if she looks at something.
class EffectiveStage::LookAt : public Transporter {
public:
    using Transporter::Transporter;

    // Records where and how strongly she looks before anything moves, since lookAt later changes
    // both on the model. The figure must not be null, but her model may be; then nothing is
    // steered.
    void setTarget(std::shared_ptr<Character::Avatar> body) {
        body_ = std::move(body);
        const auto* model = body_->model();
        isLooking_ = model && model->IsIkLookAt();
        weight_ = model ? model->CurrentLookAtWeight() : 0;
        const Object* at = model ? model->LookAtObj() : nullptr;
        target = at ? at->getInParent<PageCommon::ScenarioNode>(true) : nullptr;
    }
    // The transit node is placed at the old point first, then becomes what she looks at, so her
    // gaze follows it as it glides.
    void recovery(bool toAnim) override {
        Transporter::recovery(toAnim);
        lookAt(myself);
    }
    void distribution(bool toAnim) override {
        Transporter::distribution(toAnim);
        lookAt(toAnim ? anim : target);
    }

private:
    // Does nothing for a figure who looked at nothing when setTarget ran. The model is asked for
    // anew, as she may have been released since.
    void lookAt(const Node& node) const {
        auto* model = isLooking_ ? body_->model() : nullptr;
        if (!model) return;
        model->setIkLookAt(true, node ? node->object() : nullptr);
        model->setIkLookAtWeight(weight_, 0);
    }
    std::shared_ptr<Character::Avatar> body_;
    bool isLooking_ = false;
    float weight_ = 0;
};

// --- set-up

EffectiveStage::EffectiveStage() = default;
// Defined down here, where Transporter is a complete type, which deleting the transporters
// requires.
EffectiveStage::~EffectiveStage() = default;

void EffectiveStage::fields(engine::Fields& f) {
    NodeAccessor::fields(f);
    f("anim_", anim_, "In!: In; Out!: Out");
    f("animCamera_", animCamera_);
    f("transCamera_", transCamera_);
    f("animLookatNode_", animLookatNode_);
    f("animCameraNode_", animCameraNode_);
    f("animCharaNode_", animCharaNode_);
    f("transLookatNode_", transLookatNode_);
    f("transCameraNode_", transCameraNode_);
    f("transCharaNode_", transCharaNode_);
    f("plate_", plate_);
    f("transSec_", transSec_);
    f.operation<&EffectiveStage::onPlayMotion0>("onPlayMotion0", this);
    f.operation<&EffectiveStage::onPlayMotion1>("onPlayMotion1", this);
    f.operation<&EffectiveStage::onAnimEnd>("onAnimEnd", this);
}

void EffectiveStage::Plate::fields(engine::Fields& f) {
    f("aliasRender", aliasRender);
    f("nameRender", nameRender);
}

void EffectiveStage::setup(engine::Camera* targetCamera, PageCommon::ScenarioNode* targetCamNode, Test onNext) {
    // Has to run while the old transporters still exist, because they know which figures to bring
    // home.
    release();
    onNext_ = std::move(onNext);
    transporters_.clear();
    transporters_.push_back(std::make_unique<CameraTransporter>(transCameraNode_, animCameraNode_, animCamera_,
                                                                transCamera_, targetCamera));
    // The camera's goal is known already; the other transporters get theirs in setActor.
    transporters_.back()->target = targetCamNode;
    if (animCharaNode_.size() != transCharaNode_.size())
        Error::stop("EffectiveStage : " + name() + " のノードの数が不一致");
    // Pairs are made up to the shorter list: three nodes on one side and two on the other give two
    // transporters.
    for (size_t i = 0; i < std::min(animCharaNode_.size(), transCharaNode_.size()); ++i)
        transporters_.push_back(std::make_unique<CharaTransporter>(transCharaNode_[i], animCharaNode_[i]));
    for (size_t i = 0; i < std::min(animLookatNode_.size(), transLookatNode_.size()); ++i)
        transporters_.push_back(std::make_unique<LookAt>(transLookatNode_[i], animLookatNode_[i]));
}

// Call it after setup, which builds the transporters and empties the actors. The stream is done
// when the name plates are loaded and set.
Stream<Unit> EffectiveStage::setActor(Avatars avatars, const std::vector<base::Hash>& exActIds) {
    avatar_.clear();
    // Each actor begins without states, so addAnim has to come afterwards.
    for (const auto& avatar : avatars) avatar_.push_back({avatar, {}});
    size_t figures = 0, looks = 0;
    for (auto& each : transporters_) {
        // Figures and points looked at are counted apart, since both kinds stand in one list. The
        // first avatar thus gets the first of each, the second the second.
        if (auto* look = dynamic_cast<LookAt*>(each.get()); look && looks < avatars.size())
            look->setTarget(avatars[looks++]);
        else if (dynamic_cast<CharaTransporter*>(each.get()) && figures < avatars.size()) {
            const auto* figure = avatars[figures++]->provider();
            // Her home is the nearest scenario node above her. It stays null for an avatar not yet
            // made, who is then not carried.
            each->target = figure ? figure->object()->getInParent<PageCommon::ScenarioNode>(true) : nullptr;
        }
    }
    std::vector<Stream<engine::Ref<engine::Texture2D>>> plates;
    for (const base::Hash id : exActIds)
        plates.push_back(
            loadAsset<engine::Texture2D>(Singleton<Ex_ActressTableAccessor>::Instance()->getNamePlate(id)));
    // Bound to this object, so the plates aren't set on a stage that is gone.
    return engine::whenAll(plates).map([this](const auto& textures) { plate_.setup(textures); }).bindTo(*this);
}

// Texture i goes to both the alias and the name renderer at i; surplus textures or renderers are
// passed over.
void EffectiveStage::Plate::setup(const std::vector<engine::Ref<engine::Texture2D>>& textures) const {
    if (aliasRender.size() != nameRender.size()) Error::stop("aliasRenderとnameRenderの数が一致しません");
    for (const auto* renderers : {&aliasRender, &nameRender})
        for (size_t i = 0; i < std::min(textures.size(), renderers->size()); ++i)
            if (const auto& renderer = (*renderers)[i]) renderer->material()->setMainTexture(textures[i].get());
}

// target is the position in the list given to setActor. States are numbered as they are added,
// from 0, and playMotion picks them by that number.
void EffectiveStage::addAnim(int target, const std::string& state) {
    if (target >= 0 && size_t(target) < avatar_.size()) avatar_[size_t(target)].animState_.push_back(state);
}
void EffectiveStage::clearAnim(int target) {
    if (target >= 0 && size_t(target) < avatar_.size()) avatar_[size_t(target)].animState_.clear();
}

void EffectiveStage::playMotion(size_t actor, int state) {
    // The sign is checked before the cast, which would turn -1 into a huge index. Numbers without
    // an actor or a state are ignored.
    if (actor >= avatar_.size() || state < 0 || size_t(state) >= avatar_[actor].animState_.size()) return;
    if (auto* figure = avatar_[actor].body->provider())
        figure->playAnimationCrossFade(avatar_[actor].animState_[size_t(state)], 0.2f, nullptr,
                                       -std::numeric_limits<float>::infinity());
}

// --- there and back

Stream<Unit> EffectiveStage::play() {
    // With nobody to carry, the stream delivers at once, so a waiting script goes on.
    if (transporters_.empty() || avatar_.empty()) return Stream<Unit>::value({});
    isPlaying_ = true;
    return Stream<Unit>::fromRoutine([self = engine::Ref<EffectiveStage>(this)](auto observer, auto cancel) {
               return self->playing(observer, cancel);
           })
        .bindTo(*this);
}

// Yields once, after the way back. The wait in between ends when isPlaying_ is cleared or onNext_
// says yes, which is asked once a frame.
Routine EffectiveStage::playing(engine::Observer<Unit> observer, engine::CancelFlag cancel) {
    if (anim_) anim_->setTrigger("In");
    co_await transport(true, cancel);
    while (isPlaying_ && !cancel && !(onNext_ && onNext_())) co_await nextFrame();
    // A cancelled play doesn't carry anybody home; that is left to release.
    if (cancel) co_return;
    isPlaying_ = false;
    if (anim_) anim_->setTrigger("Out");
    co_await transport(false, cancel);
    if (!cancel) observer.yield({});
}

// Each step is done for all transporters before the next begins, so figures, camera and gaze
// change over together. The ends are read after recovery and dropped before distribution.
Routine EffectiveStage::transport(bool toAnim, engine::CancelFlag cancel) {
    for (auto& each : transporters_) each->recovery(toAnim);
    for (auto& each : transporters_) each->transInit(toAnim);
    // Without a positive transSec_ there is no gliding and the handover follows directly.
    for (float t = 0; transSec_ > 0;) {
        t += Timer::Statics::fixedDeltaT(2, false);
        // Clamped because the last step can overshoot: with 0.5 seconds and steps of 0.2, v is
        // 0.4, 0.8 and then 1 instead of 1.2.
        for (auto& each : transporters_) each->transUpdate(engine::clamp01(t / transSec_));
        for (const Actor& actor : avatar_) // so fast, hair would stand on end
            if (auto* figure = actor.body->provider()) figure->resetSplingManager();
        // Leaves before the next wait, so the handover falls into the same frame as the last step.
        if (t >= transSec_) break;
        co_await nextFrame();
        // Leaves figures on the transit nodes, still marked as away, which is how release finds
        // them.
        if (cancel) co_return;
    }
    for (auto& each : transporters_) each->transRelase();
    for (auto& each : transporters_) each->distribution(toAnim);
}

// Ends what AnimHandle holds before the nodes are emptied, so that it can't move them afterwards.
// The transporters remain, but without actors play is over at once until setActor is called again.
void EffectiveStage::release() {
    AnimHandle.dispose();
    isPlaying_ = false;
    for (auto& each : transporters_) each->release();
    avatar_.clear();
}

}
