/*
 * Loads the background of a map, moves its layers with the camera for depth, and plays its
 * opening. Handler owns at most one Body, made by build and replaced by the next one. A map
 * without a background, or one that fails to load, still lets the streams finish, so whoever waits
 * for them can go on.
 */
#include "screens/frontier/MapBackground.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "core/Diagnostics.h"
#include "core/RxEx.h"
#include "core/Singleton.h"
#include "engine/Report.h"
#include "engine/Transform.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Camera.h"
#include "tables/frontier/Frontier_MapTableAccessor.h"

namespace Pages::Frame::QuestTop::SubPages::FrontierMap::Background {

COMPONENT(Body)
COMPONENT(Handler)

using engine::Stream, engine::Unit, engine::Vector3;

void Body::Layer::fields(engine::Fields& f) {
    f("transform", transform);
    f("trackRate", trackRate);
}

void Body::fields(engine::Fields& f) {
    f("layers_", layers_);
    f("anim_", anim_, "Idle; Opening > Idle");
    f.operation<&Body::_AnimEv_EndOpening>("_AnimEv_EndOpening", this);
}

void Body::update(Vector3 camPos) {
    transform()->setLocalPosition(camPos);
    for (const Layer& layer : layers_) {
        // The body itself already moves with the camera, so a layer only makes up the difference.
        // With trackRate 0.8 and the camera at x = 10, the layer gets -2 and ends up at 8. Rate 1
        // stays with the camera, rate 0 stays in place.
        const float behind = layer.trackRate - 1;
        layer.transform->setLocalPosition({camPos.x * behind, layer.transform->localPosition().y, camPos.z * behind});
    }
}

void Body::showOpening(std::function<void()> onEndOpening) {
    // Without an animator no event would come, so the callback runs at once.
    if (!anim_) return onEndOpening();
    onEndOpening_ = std::move(onEndOpening);
    anim_->play("Opening", 0, 0);
}

void Body::_AnimEv_EndOpening() {
    anim_->play("Idle", 0, 0);
    // Emptied before the call, so it runs once, and the callback may itself start another opening.
    if (const auto ended = std::exchange(onEndOpening_, nullptr)) ended();
}

Stream<Unit> Handler::build(base::Hash fmId) {
    if (body_) engine::destroy(body_->object());
    // Cleared before loading, so that update and showOpening find no body until the new one is
    // there.
    body_ = nullptr;
    const std::string name = Singleton<Frontier_MapTableAccessor>::Instance()->getBgPrefab(fmId);
    if (name.empty()) return Stream<Unit>::value({});
    const std::string path = Configs::AssetPathConverter()->convertAssetBundlePath(name);
    return IO::AsyncAssetLoader::loadAssetBundleAssetAsync<engine::Object>(path, name)
        .bindTo(*this)
        .map([this, name](const engine::Ref<engine::Object>& made) {
            if (made) body_ = engine::instantiate(made, transform())->get<Body>();
            if (!body_) Diagnostics::Error::warn("data is not found:" + name);
            return Unit{};
        })
        .catchError([](std::exception_ptr error) {
            // The error is reported and swallowed: the map goes on without a background.
            engine::report(error, "loading the background of a map");
            return Stream<Unit>::value({});
        });
}

void Handler::update(const engine::Transform& eye) {
    if (body_) body_->update(transform()->pointToLocal(eye.position()));
}

Stream<Unit> Handler::showOpening(engine::Camera& camera) {
    if (!body_) return Stream<Unit>::value({});
    // Deferred, so the camera is switched off only when somebody subscribes, not when the stream
    // is made.
    return Stream<Unit>::defer([this, camera = engine::Ref<engine::Camera>(&camera)] {
        camera->setEnabled(false);
        return RxEx::makeFromCB([this](std::function<void()> done) { body_->showOpening(std::move(done)); })
            .finally([camera] {
                // The camera may have gone by the time the opening ends.
                if (camera) camera->setEnabled(true);
            });
    });
}

}
