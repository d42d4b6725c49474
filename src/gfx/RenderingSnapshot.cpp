/*
 * Takes a picture of an object tree with a camera made for it. process() creates the one worker,
 * whose setup builds camera and texture and hangs the tree below itself. Once the camera has
 * drawn, eachUpdate() waits for its countdown, hands the texture to the callback and destroys the
 * worker. worker_g shows that a snapshot is under way and is freed in destroyed().
 */
#include "gfx/RenderingSnapshot.h"
#include "engine/RectTransform.h"
#include "engine/widgets/Canvas.h"
#include <stdexcept>

using engine::Canvas;
using engine::Object;
using engine::Transform;
using Worker = RenderingSnapshot::RenderingSnapshotWorker;

COMPONENT(RenderingSnapshot::RenderingSnapshotWorker)

static engine::Ref<Worker> worker_g;

bool RenderingSnapshot::IsRendering() { return worker_g; }

void RenderingSnapshot::process(Object* root, const Setting& setting, Callback callback) {
    if (IsRendering()) throw std::logic_error("a snapshot is being taken already");
    worker_g = Object::create("RenderingSnapshotWorker")->add<RenderingSnapshotWorker>();
    try {
        worker_g->setup(root, setting, std::move(callback));
    } catch (...) {
        // At once and not later, so that the failed worker does not block the caller's next try.
        engine::destroyNow(worker_g->object());
        throw;
    }
}

void Worker::setup(Object* root, const Setting& setting, Callback callback) {
    callback_ = std::move(callback);
    camera_ = object()->add<engine::Camera>();
    const int width = int(float(setting.width) * setting.scale), height = int(float(setting.height) * setting.scale);
    texture_ = new engine::RenderTexture(width, height, setting.depth, setting.format);
    camera_->setFarPlane(500);
    if (setting.fov != 0) {
        camera_->setFieldOfView(setting.fov);
    } else {
        camera_->setOrthographic(true);
        // Half the height without the scale: 256 at scale 2 gives 512 pixels and 256 / 2 = 128. A
        // larger scale so adds pixels, not view. For widgets copyView() overrides this, and the
        // far plane too.
        camera_->setOrthographicSize(float(height / 2) / std::max(0.00001f, setting.scale));
    }
    camera_->setClearMode(engine::ClearMode::Colour);
    camera_->setBackgroundColour(setting.backGroundColor.value_or(engine::Colour{0.5f, 0.5f, 0.5f, 0}));
    camera_->setTarget(texture_);
    // canvasFor() runs first, so if it throws for want of a canvas or camera, the root still hangs
    // where it was.
    root->transform()->setParent(root->rect() ? canvasFor(*root) : transform(), false);
    place();
    for (const engine::ClassInfo* effect : setting.cameraImageFxComponents) object()->addComponent(*effect);
}

// Each one far from the one before: what that has left may still be there.
void Worker::place() {
    static int counter_g = 0;
    const int n = counter_g;
    counter_g = (n + 1) % 1'000'000;
    // For n = 12345 this is x = 45000, y = 17000 and z = -23300. Places repeat only after a
    // million snapshots.
    transform()->setLocalPosition(
        {float(n % 100) * 1000, 16000 + float(n / 10'000) * 1000, -300 - float(n / 100 % 100) * 1000});
}

void Worker::copyView(const Canvas& from) {
    if (!from.worldCamera()) throw engine::NullReference("the canvas \"" + from.name() + "\" has no camera");
    const engine::Camera& camera = *from.worldCamera();
    camera_->setOrthographicSize(camera.orthographicSize());
    camera_->setFarPlane(camera.farPlane());
    camera_->setNearPlane(camera.nearPlane());
}

// Widgets need a canvas: their own, or one like the one that they come from.
Transform* Worker::canvasFor(Object& root) {
    if (Canvas* own = root.get<Canvas>()) {
        copyView(*own);
        own->setWorldCamera(camera_);
        return transform();
    }
    const Canvas* above = Canvas::of(*root.transform());
    if (!above) throw std::logic_error("\"" + root.name() + "\" lies on no canvas");
    copyView(*above);
    Canvas* canvas = Object::createRect("canvas", transform())->add<Canvas>();
    canvas->setMode(above->mode());
    canvas->scaleMode = above->scaleMode;
    canvas->referenceResolution = above->referenceResolution;
    canvas->matchMode = above->matchMode;
    canvas->match = above->match;
    canvas->referencePixelsPerUnit = above->referencePixelsPerUnit;
    canvas->setWorldCamera(camera_);
    return canvas->transform();
}

void Worker::afterRender() { isRemove_ = true; }

void Worker::eachUpdate() {
    // The countdown begins only after the render, as the first test skips it until then.
    if (!isRemove_ || removeCountDown_-- > 0) return;
    // The camera lets go of the texture before the callback gets it, so it draws no more into it.
    camera_->setTarget(nullptr);
    // The callback is taken out first and so runs once. The worker still counts as rendering
    // meanwhile, so a process() called from there throws.
    if (auto callback = std::exchange(callback_, nullptr)) callback(std::exchange(texture_, nullptr));
    engine::destroy(object());
}

void Worker::destroyed() {
    // The reference may already read as null while its object goes. That of a newer worker is left
    // alone.
    if (worker_g.get() == this || !worker_g) worker_g = nullptr;
}
