// Where everybody looks: figures, cameras, and what cameras do to their picture.
#include "app/Configs.h"
#include "avatar/MirelAvatarProvider.h"
#include "core/Diagnostics.h"
#include "engine/drawing/ImageFilter.h"
#include "gfx/effects/GPUParticle.h"
#include "scenario/Loads.h"
#include "scenario/ScenarioPlayer.h"
#include "scenario/ScriptFunctions.h"
#include "scenario/stage/ScenarioNode.h"
#include "scenario/stage/TheaterStage.h"
#include "scenario/view/MirelLayoutComponents.h"
#include "scenario/view/VideoNoise.h"
#include "ui/AutoSafeAreaRectTransform.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include <cmath>

namespace Scenario {

using base::Hash;
using Diagnostics::Error;
using engine::clamp01, engine::nextFrame, engine::Routine;
using PageCommon::ScenarioNode, PageCommon::TheaterStage;

static const char* noStage = " ステージが存在しません";
static const char* noNode = " 存在しないnodeIdを指定しようとしました。 : ";

// --- zooms

static std::function<void(float degrees)> lensOf(const ScenarioNode& node, TheaterStage* stage) {
    // Makes the setter that a zoom calls with each value. The node's own cameras come first;
    // whether it has any is judged by the first of them alone.
    const auto& own = node.CameraList();
    if (!own.empty() && own.front())
        return [own](float degrees) {
            // Checked at each call, since a zoom goes on over frames and a camera may be destroyed
            // meanwhile.
            for (const auto& camera : own)
                if (camera) camera->setFieldOfView(degrees);
        };
    // Without a stage, or for a node of type Other, the zoom still runs its time but turns no
    // lens.
    if (!stage || node.Type() == ScenarioNode::NodeType::Other) return [](float) {};
    const bool isBg = node.Type() == ScenarioNode::NodeType::BgCam;
    return [isBg, stage = engine::Ref<TheaterStage>(stage)](float degrees) {
        if (stage) isBg ? stage->setBgCameraFov(degrees) : stage->setCameraFov(degrees);
    };
}

static float fieldOfView(const ScenarioNode& node, const TheaterStage* stage, float otherwise) {
    // Where a zoom starts. Without a camera the caller's value comes back; playCameraZoom gives
    // its target, so a zoom to 30 then runs from 30 to 30.
    const engine::Camera* camera = node.CameraList().empty() ? nullptr : node.CameraList().front().get();
    if (!camera && stage && node.Type() == ScenarioNode::NodeType::BgCam) camera = stage->BgCamera();
    if (!camera && stage && node.Type() == ScenarioNode::NodeType::Cam && !stage->Camera().empty())
        camera = stage->Camera().front();
    return camera ? camera->fieldOfView() : otherwise;
}

void ScriptFunctions::bindLooks(Binder& binder, Player p) {
    const auto lookAt = [p](const ScrArg& handle, bool isLooking, engine::Object* target) {
        const auto avatar = p->getLinkedAvatarModels(id(handle));
        // An unknown handle is reported, while a figure without a provider is passed over in
        // silence.
        if (!avatar) return Error::stop(" 存在しないhandleIdのキャラ視線を操作しようとしました。 : " + text(handle));
        auto* figure = avatar->provider();
        if (!figure) return;
        figure->setLookAt(isLooking, target);
        // Each look asks for full weight again, so setAvatarLookAtWeight has to come after it to
        // count.
        figure->setLookAtWeight(1, 0.25f);
    };
    binder.bindSA("setAvatarLookAt", [p, lookAt](const ScrArg& handle, const ScrArg& enabled) {
        if (!p->TheaterStage()) return Error::stop(noStage);
        lookAt(handle, enabled.Bool(), nullptr);
    });
    binder.bindSA("setAvatarLookAtTarget", [p, lookAt](const ScrArg& handle, const ScrArg& node) {
        if (!p->TheaterStage()) return Error::stop(noStage);
        engine::Object* target = p->findNode(id(node));
        if (!target) Error::stop(noNode + text(node));
        lookAt(handle, true, target);
    });
    binder.bindSA("setAvatarLookAtWeight", [p](const ScrArg& handle, const ScrArg& ratio, const ScrArg& seconds) {
        const auto avatar = p->getLinkedAvatarModels(id(handle));
        if (avatar && avatar->provider()) avatar->provider()->setLookAtWeight(ratio.F(), seconds.F());
    });

    binder.bindSA("setupStageCamera", [p] {
        // Nothing is remembered for later, so layout, collider and stage must be there before a
        // script calls this.
        if (!p->Layouter() || !p->Layouter()->Collider() || !p->TheaterStage()) return;
        for (const auto& control : p->TheaterStage()->CameraCtrlList())
            if (control)
                control->fingerIsInArea = [p] {
                    // Asked again whenever the control wants to know, since the player or its
                    // layout may be gone by then.
                    return p && p->Layouter() && p->Layouter()->Collider() &&
                           p->Layouter()->Collider()->IsPointerInside();
                };
    });
    const auto stage = [p]() -> TheaterStage& {
        // Looked up at each call, not when bound, so a stage that came later is found. Throwing
        // lets the functions below use the reference without a check.
        if (!p->TheaterStage()) throw std::runtime_error(noStage);
        return *p->TheaterStage();
    };
    binder.bindSA("setCameraDepthFront", [stage](const ScrArg& index) { stage().setCameraDepthSort(index.I32()); });
    binder.bindSA("setCameraActive", [stage](const ScrArg& active) { stage().setCameraActive(active.Bool()); });
    binder.bindSA("switchCameraActive", [stage](const ScrArg& index) { stage().setCameraActive(index.I32()); });
    binder.bindSA("setEffectCameraDepth", [stage](const ScrArg& depth) {
        if (engine::Camera* camera = stage().EffectCamera()) camera->setDepth(depth.F());
    });
    binder.bindSA("playCameraZoom",
                  [p](const ScrArg& node, const ScrArg& zoom, const ScrArg& ease, const ScrArg& seconds) {
                      engine::Object* found = p->findNode(id(node));
                      const auto* lens = found ? found->get<ScenarioNode>() : nullptr;
                      if (!lens) return Error::stop(noNode + text(node));
                      // Reported, but the zoom isn't given up here: such a node can still have
                      // cameras of its own, and otherwise lensOf's empty setter takes the values.
                      if (lens->Type() == ScenarioNode::NodeType::Other)
                          Error::stop(" 指定したノードはカメラノードではありません。 : " + text(node));
                      // The start is read once, here. As the action goes under the node's id,
                      // stopping or skipping that id ends the zoom, too; with 0 seconds the lens
                      // is set within the call.
                      p->actions_.playNumber(id(node), NodeActions::attributeOf(found),
                                             fieldOfView(*lens, p->TheaterStage(), zoom.F()), zoom.F(),
                                             {text(ease), seconds.F()}, lensOf(*lens, p->TheaterStage()));
                  });
}

// --- blur

struct Blurred {
    // All floats, so that a transition can pass between whole numbers; setBlur cuts two of them to
    // int.
    float downsample, size, iterations;
};

static void setBlur(engine::Blur& blur, Blurred to) {
    blur.downsample = int(to.downsample);
    blur.size = to.size;
    blur.iterations = int(to.iterations);
    blur.setEnabled(true);
}

static Blurred inBounds(Blurred b) {
    // Rounded up before the bounds: a quarter of the way from downsample 0 to 2 is 0.5 and becomes
    // 1. The iterations never fall below 1.
    return {std::clamp(std::ceil(b.downsample), 0.f, 2.f), std::clamp(b.size, 0.f, 10.f),
            std::clamp(std::ceil(b.iterations), 1.f, 4.f)};
}

// In frames, not in time. Its ends are as the script says.
static Routine changeBlur(engine::Ref<engine::Blur> blur, Blurred from, Blurred to, float sec) {
    if (!blur) co_return;
    setBlur(*blur, from);
    // At a target of 30, half a second makes 15 frames. With 0 seconds the loop is left out and
    // the end is set at once.
    const int frames = int(std::lround(sec * Configs::TargetFrameRate()));
    for (int i = 1; i <= frames; ++i) {
        const auto at = [share = float(i) / float(frames)](float a, float b) { return a + (b - a) * share; };
        // Only the steps between are bounded. Toward size 12 the loop ends at 10, and the last
        // call below sets 12.
        setBlur(*blur, inBounds({at(from.downsample, to.downsample), at(from.size, to.size),
                                 at(from.iterations, to.iterations)}));
        co_await nextFrame();
        // The camera may be destroyed while the routine waits, so the Ref is checked after each
        // frame.
        if (!blur) co_return;
    }
    setBlur(*blur, to);
}

// Binds four functions for one camera. The name CameraBlur gives playCameraBlur, stopCameraBlur,
// playCameraBlurTrans and playCameraBlurTransWithWait; the member pointer says which camera of the
// stage they look up.
static void bindBlur(ScriptFunctions::Binder& binder, engine::Ref<ScenarioPlayer> p, const std::string& name,
                     engine::Camera* (TheaterStage::*camera)() const) {
    const auto blurOf = [p, camera]() -> engine::Ref<engine::Blur> {
        // Looked up at each call, as the stage may change. Null stands for no stage, no camera or
        // no blur on it, and the callers then do nothing.
        const engine::Camera* of = p->TheaterStage() ? (p->TheaterStage()->*camera)() : nullptr;
        return of ? of->get<engine::Blur>() : nullptr;
    };
    binder.bindSA("play" + name, [blurOf](const ScrArg& downsample, const ScrArg& size, const ScrArg& iterations) {
        if (const auto blur = blurOf())
            setBlur(*blur, inBounds({float(downsample.I32()), size.F(), float(iterations.I32())}));
    });
    binder.bindSA("stop" + name, [blurOf] {
        const auto blur = blurOf();
        if (!blur) return;
        // setBlur switches the effect on, so switching it off has to come last.
        setBlur(*blur, {0, 0, 1});
        blur->setEnabled(false);
    });
    binder.bindSA("play" + name + "Trans", [p, blurOf](const ScrArg& downsample, const ScrArg& toDownsample,
                                                       const ScrArg& size, const ScrArg& toSize,
                                                       const ScrArg& iterations, const ScrArg& toIterations,
                                                       const ScrArg& seconds) {
        // Handed to the player, where the WithWait form below returns the same routine to the
        // binder.
        p->start(changeBlur(blurOf(), {float(downsample.I32()), size.F(), float(iterations.I32())},
                            {float(toDownsample.I32()), toSize.F(), float(toIterations.I32())}, seconds.F()));
    });
    binder.bindSAE("play" + name + "TransWithWait", [blurOf](ScrArg downsample, ScrArg toDownsample, ScrArg size,
                                                             ScrArg toSize, ScrArg iterations, ScrArg toIterations,
                                                             ScrArg seconds) {
        return changeBlur(blurOf(), {float(downsample.I32()), size.F(), float(iterations.I32())},
                          {float(toDownsample.I32()), toSize.F(), float(toIterations.I32())}, seconds.F());
    });
}

// --- other effects

void ScriptFunctions::bindEffects(Binder& binder, Player p) {
    binder.bindSA("set16x9Mode", [](const ScrArg& enabled) {
        Core::SafeArea::AutoSafeAreaRectTransform::setForceSet9x16(enabled.Bool());
    });

    const auto particles = [p](const ScrArg& handle) -> Common::GPUP::GPUParticle& {
        // Throws rather than return null, so both functions below may use the reference directly.
        if (auto* found = p->getLinkedComponent<Common::GPUP::GPUParticle>(id(handle))) return *found;
        throw std::runtime_error(" GPUParticleの取得に失敗");
    };
    // The second argument isn't used but is part of the call. Without a stage the handle isn't
    // even looked up.
    binder.bindSA("setupGPUP", [p, particles](const ScrArg& handle, const ScrArg&) {
        if (p->TheaterStage()) particles(handle).setup(false);
    });
    binder.bindSA("activateGPUP",
                  [particles](const ScrArg& handle, const ScrArg& bits) { particles(handle).activate(bits.I32()); });

    binder.bindSA("setPostEffect", [p](const ScrArg& effect) {
        if (p->TheaterStage())
            keepLoad(p->postEffectDisp_, p->TheaterStage()->setPostEffect(id(effect)), "ポストエフェクトの設定に失敗");
    });
    binder.bindSA("setImageEffect", [p](const ScrArg& effect, const ScrArg& active) {
        const engine::Camera* camera = p->TheaterStage() ? p->TheaterStage()->EffectCamera() : nullptr;
        if (!camera) return;
        // Stays null for any other name and where the camera lacks that filter; the call then
        // changes nothing.
        engine::ImageFilter* filter = nullptr;
        if (text(effect) == "SepiaTone") filter = camera->get<engine::Sepia>();
        if (text(effect) == "NoiseAndScratches") filter = camera->get<engine::NoiseAndScratches>();
        if (filter) filter->setEnabled(active.Bool());
    });
    bindBlur(binder, p, "CameraBlur", &TheaterStage::EffectCamera);
    bindBlur(binder, p, "BgCameraBlur", &TheaterStage::BgCamera);

    binder.bindSA("setVideoNoiseVisibled", [p](const ScrArg& handle, const ScrArg& isHidden) {
        auto* noise = p->getLinkedComponent<VideoNoise::Handler>(id(handle));
        if (!noise) return Error::warn("setVideoNoiseVisibled " + text(handle) + "はVideoNoiseではありません。");
        // The argument says hidden, against the function's name: true makes the noise invisible.
        noise->visible = !isHidden.Bool();
    });
}

}
