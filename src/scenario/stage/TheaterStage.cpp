/*
 * Sets up a stage for a scenario player and steers its cameras: field of view, drawing order,
 * which of them are on, and the effects on the picture. Setup builds the inherited node map and
 * then hands the stage to the camera controls. An effect row goes a longer way: its assets are
 * named by a table, loaded together, and then written to the components found on the post effect
 * camera. Empty camera references are skipped throughout.
 */
#include "scenario/stage/TheaterStage.h"
#include "core/Singleton.h"
#include "engine/Transform.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/ImageFilter.h"
#include "gfx/filters/DistortionPostFx.h"
#include "gfx/filters/FeedbackBlur.h"
#include "gfx/filters/PostFxCmpSwitcher.h"
#include "gfx/filters/PostFxLUT.h"
#include "scenario/Loads.h"
#include "tables/scenario/Scenario_PosteffectTableAccessor.h"

namespace PageCommon {

namespace Distortion = Common::Fx::DistortionPostFx;
namespace Feedback = Common::Fx::FeedbackBlur;

COMPONENT(TheaterStage)

void TheaterStage::fields(engine::Fields& f) {
    NodeManager::fields(f);
    f("camCtrl_", camCtrl_);
    f("camera_", camera_);
    f("bgCamera_", bgCamera_);
    f("effectCamera_", effectCamera_);
    f("postEffectCamera_", postEffectCamera_);
}

void TheaterStageCameraCtrl::fields(engine::Fields& f) {
    f("camera_", camera_);
    f("lookatObj_", lookatObj_);
}

void TheaterStage::setup(Scenario::ScenarioPlayer* player) {
    player_ = player;
    // The node map is built once, so a further call changes the player and passes the stage to the
    // controls again, but leaves the nodes alone.
    setupCore();
    for (auto& control : camCtrl_)
        if (control) control->setup(this);
}

TheaterStageCameraCtrl* TheaterStage::cameraCtrl() const {
    // The order of the list decides when several controls have an active camera.
    for (auto& control : camCtrl_)
        if (control && control->Camera() && control->Camera()->object()->isActiveInHierarchy()) return control;
    return nullptr;
}

void TheaterStage::setCameraFov(float fov) {
    for (auto& camera : camera_)
        if (camera) camera->setFieldOfView(fov);
}

void TheaterStage::setBgCameraFov(float fov) {
    if (bgCamera_) bgCamera_->setFieldOfView(fov);
}

void TheaterStage::setCameraDepthSort(int index) {
    if (index < 0 || static_cast<size_t>(index) >= camera_.size() || !camera_[static_cast<size_t>(index)]) return;
    std::vector<engine::Camera*> cameras;
    for (auto& camera : camera_)
        if (camera) cameras.push_back(camera);
    // A greater depth counts as further in front. The stable sort keeps cameras of equal depth in
    // the order of the list.
    auto isInFront = [](engine::Camera* a, engine::Camera* b) { return a->depth() > b->depth(); };
    std::stable_sort(cameras.begin(), cameras.end(), isInFront);
    // The depths are noted from front to back before anything moves, and dealt out again
    // afterwards, so the set of values in use stays the same.
    std::vector<float> depths;
    for (engine::Camera* camera : cameras) depths.push_back(camera->depth());
    // The index counts empty entries of the list, which were left out here, so the camera is
    // looked up by its pointer.
    auto chosen = std::find(cameras.begin(), cameras.end(), camera_[static_cast<size_t>(index)].get());
    // Moves the chosen camera to the front and shifts those before it back by one. With A, B and C
    // at depths 3, 2 and 1, choosing C gives the order C, A, B, and so C 3, A 2 and B 1.
    std::rotate(cameras.begin(), chosen, chosen + 1);
    for (size_t i = 0; i < cameras.size(); ++i) cameras[i]->setDepth(depths[i]);
}

void TheaterStage::setCameraActive(bool active) {
    for (auto& camera : camera_)
        if (camera) camera->object()->setActive(active);
    for (auto* camera : {&bgCamera_, &effectCamera_, &postEffectCamera_})
        if (*camera) (*camera)->object()->setActive(active);
}

bool TheaterStage::setCameraActive(int index) {
    if (index < 0 || static_cast<size_t>(index) >= camera_.size()) return false;
    for (size_t i = 0; i < camera_.size(); ++i) {
        if (!camera_[i]) continue;
        bool isIt = i == static_cast<size_t>(index);
        // The cameras that aren't chosen are hidden through their parents; their own objects and
        // enabled flags stay untouched.
        if (engine::Transform* parent = camera_[i]->transform()->parent()) parent->object()->setActive(isIt);
        if (!isIt) continue; // what is on stays on
        // An active parent isn't enough: the camera's own object or the component may have been
        // switched off before, for instance by setCameraActive(false).
        camera_[i]->object()->setActive(true);
        camera_[i]->setEnabled(true);
    }
    return true;
}

template <class T>
static engine::Stream<engine::Ref<T>> loadNamed(const std::string& name) {
    // An empty name in the table means that the row has no such asset. It yields null at once, so
    // that whenAll still gets its three results.
    if (name.empty()) return engine::Stream<engine::Ref<T>>::value(nullptr);
    return Scenario::loadAsset<T>(name);
}

// Without parameters there is no such effect, nor where the options have just switched it off.
template <class Effect, class Parameters>
static void overwrite(engine::Camera& camera, float& (*power)(Effect&), const engine::Ref<Parameters>& parameters) {
    auto* effect = camera.get<Effect>();
    if (!effect) return;
    // Has to be read before setEnabled changes it. On a camera with a switcher the present state
    // carries the verdict of applyAll; without one the effect is allowed, whatever state an
    // earlier row left it in.
    const bool isAllowed = !camera.get<Common::PostFxCmpSwitcher>() || effect->isEnabled();
    effect->setEnabled(parameters && isAllowed);
    if (parameters)
        effect->setOverwriteParam(*parameters);
    else
        power(*effect) = 0;
}

static void apply(engine::Camera& camera, base::Hash id, const engine::Ref<engine::Texture>& colours,
                  const engine::Ref<Distortion::OverwriteParam>& distortion,
                  const engine::Ref<Feedback::OverwriteParam>& feedback) {
    auto table = Singleton<Scenario_PosteffectTableAccessor>::Instance();
    if (auto* switcher = camera.get<Common::PostFxCmpSwitcher>()) {
        // Comes before the calls of overwrite below, which read the enabled flags this leaves
        // behind. The switcher is then disabled but stays on the camera, where overwrite looks for
        // it.
        switcher->applyAll();
        switcher->setEnabled(false);
    }
    // Null where the row names no texture, which clears that of the row before.
    if (auto* grading = camera.get<Fx::PostFxLUT>()) grading->lutTexture = colours;
    if (auto* bloom = camera.get<engine::Bloom>()) {
        bloom->threshold = table->getBloomThreshold(id);
        bloom->intensity = table->getBloomIntensity(id);
        bloom->blurSize = table->getBloomBlurSize(id);
    }
    if (auto* vignette = camera.get<engine::Vignette>()) vignette->intensity = table->getVacaVignetting(id);
    // The component is removed, not disabled, so a later row can't bring it back.
    if (auto* blur = camera.get<engine::MotionBlur>()) engine::destroy(blur);
    // The two effects keep their power in different places, so each call passes a function that
    // finds it.
    overwrite<Distortion::PostFx>(camera, [](auto& fx) -> float& { return fx.power; }, distortion);
    overwrite<Feedback::PostFx>(camera, [](auto& fx) -> float& { return fx.param.power; }, feedback);
}

engine::Stream<engine::Unit> TheaterStage::setPostEffect(base::Hash id) {
    // Without the camera there is nothing to load, but the stream still gives its value, so
    // whoever waits for it goes on.
    if (!postEffectCamera_) return engine::Stream<engine::Unit>::value({});
    // The table is read when someone subscribes, not when the method is called.
    return engine::Stream<engine::Unit>::defer([this, id] {
               auto table = Singleton<Scenario_PosteffectTableAccessor>::Instance();
               return engine::whenAll(loadNamed<engine::Texture>(table->getPostExLUTTex(id)),
                                      loadNamed<Distortion::OverwriteParam>(table->getDistortionParam(id)),
                                      loadNamed<Feedback::OverwriteParam>(table->getFeedbackBlurParam(id)))
                   .map([this, id](const auto& loaded) {
                       // Runs once the three loads are done, so the picture changes in one go and
                       // not asset by asset.
                       apply(*postEffectCamera_, id, std::get<0>(loaded), std::get<1>(loaded), std::get<2>(loaded));
                       return engine::Unit();
                   });
           })
        .bindTo(*this);
}

}
