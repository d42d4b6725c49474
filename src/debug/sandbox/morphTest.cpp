// A face by hand: each of its shapes on a slider, eyes that blink, and a mouth that speaks a text.
#include "app/Configs.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "base/Format.h"
#include "base/Text.h"
#include "core/ComponentEx.h"
#include "engine/Random.h"
#include "engine/drawing/Renderer.h"
#include "engine/widgets/Gui.h"
#include <map>

namespace Sandbox {

// Moves one model's face by its blend-shape weights. started loads the model and take picks the
// face; until then nothing updates or draws. Afterwards the sliders, the blink and the mouth all
// read and write blendShapeValue_, so each goes on from where another left a shape.
class morphTest : public ComponentEx {
public:
    void fields(engine::Fields& f) override;
    void started() override;
    void eachUpdate() override;
    void eachLateUpdate() override;
    void immediateGui() override;

    void autoLipSyncInit(const std::string& name);

private:
    void take(const engine::Object& model);
    void set(int shape, float weight);
    void blink();
    void speak();
    void showShapes();
    void showSwitches();

    std::string model_; // the bundle of the face
    engine::Ref<engine::SkinnedMeshRenderer> face_;
    std::map<std::string, int> blendShapeData_;
    std::vector<float> blendShapeValue_;
    bool autoBlink_ = false, blinkingFlag_ = false, eyeClosingFlag_ = true;
    float lowestBlinkingFrame_ = 30, maxBlinkingFrame_ = 240, blinkFrame_ = 0, blinkSpeed_ = 15;
    std::string eyeCloseName_ = "eyes_pati";
    bool autoLipSync_ = false, lipSyncingFlag_ = false, mouthClosingFlag_ = true;
    std::string message_ = "text";
    // totalSyncFrame is multiplied by 60 in speak: 1 means about a second for the whole text at 60
    // updates a second.
    float totalSyncFrame = 1, mouthCloseLimit_ = 0, mouthOpenLimit_ = 100;
    std::string lipSyncTargetName_ = "mouth_paku2";
    size_t syncCount_ = 0;
};

void morphTest::fields(engine::Fields& f) {
    f("model_", model_);
    f("lowestBlinkingFrame_", lowestBlinkingFrame_);
    f("maxBlinkingFrame_", maxBlinkingFrame_);
    f("totalSyncFrame", totalSyncFrame);
}

void morphTest::started() {
    IO::AsyncAssetLoader::loadAssetBundleAssetAsync<engine::Object>(
        Configs::AssetPathConverter()->convertAssetBundlePath(model_), model_)
        .bindTo(*this)
        .subscribe([this](const engine::Ref<engine::Object>& model) { take(*model); });
}

// Its face stands where this component is.
void morphTest::take(const engine::Object& model) {
    engine::Object* made = engine::instantiate(&model, transform());
    for (auto* renderer : made->getAllInChildren<engine::SkinnedMeshRenderer>(true)) {
        if (!renderer->sharedMesh() || renderer->sharedMesh()->blendShapes.empty()) continue;
        // The first renderer with blend shapes becomes the face; later ones are switched off.
        if (face_) {
            renderer->object()->setActive(false); // the one for battles
            continue;
        }
        face_ = renderer;
    }
    if (!face_) return;
    const auto& shapes = face_->sharedMesh()->blendShapes;
    for (size_t i = 0; i < shapes.size(); ++i) blendShapeData_[shapes[i].name] = int(i);
    // One weight per shape, at the same index as in the mesh's list; set relies on that.
    blendShapeValue_.assign(shapes.size(), 0);
    // Shifts the whole model by the gap between the face's centre and this component. With the
    // component at height 0 and the centre at 1.4, the model goes down by 1.4 and the face sits at
    // 0.
    made->transform()->setPosition(made->transform()->position() + transform()->position() - face_->bounds().centre);
}

void morphTest::set(int shape, float weight) {
    // Stored and shown weight change together; setting the renderer alone would make the next step
    // start from an old value.
    blendShapeValue_[size_t(shape)] = weight;
    face_->setBlendShapeWeight(shape, weight);
}

// --- eyes

void morphTest::eachLateUpdate() {
    if (!face_ || !autoBlink_) return;
    blinkFrame_ += 1;
    // With the default limits no blink starts in the first 30 late updates; from the 31st a draw
    // of 99 or more starts one, and the 240th starts one in any case.
    const auto isTime = [this] {
        return blinkFrame_ > lowestBlinkingFrame_ &&
               (blinkFrame_ >= maxBlinkingFrame_ || engine::Random::range(0, 100) >= 99);
    };
    // While waiting, the eyes are held open at 0, so with blinking on their slider can't keep
    // another value.
    if (!blinkingFlag_ && !isTime()) return set(blendShapeData_.at(eyeCloseName_), 0);
    blinkingFlag_ = true;
    blinkFrame_ = 0;
    blink();
}

void morphTest::blink() {
    const int shape = blendShapeData_.at(eyeCloseName_);
    // From 0 the steps are 15, 30 and so on to 90, then 105 cut to 100: seven updates to shut, and
    // seven more to open, the last one cut from -5 to 0.
    float weight = blendShapeValue_[size_t(shape)] + (eyeClosingFlag_ ? blinkSpeed_ : -blinkSpeed_);
    if (eyeClosingFlag_ && weight >= 100) {
        weight = 100;
        eyeClosingFlag_ = false;
    } else if (!eyeClosingFlag_ && weight <= 0) {
        weight = 0;
        blinkingFlag_ = false;
        eyeClosingFlag_ = true;
    }
    set(shape, weight);
}

// --- mouth

void morphTest::autoLipSyncInit(const std::string& name) {
    syncCount_ = 0;
    autoLipSync_ = true;
    set(blendShapeData_.at(name), 0);
}

void morphTest::eachUpdate() {
    if (face_ && autoLipSync_) speak();
}

// Each letter opens and shuts it once.
void morphTest::speak() {
    const size_t length = base::toUtf16(message_).size();
    // Ends the speech after the last letter. It also catches an empty text, for which the step
    // below would be 0 and the mouth would never get on.
    if (syncCount_ >= length) {
        syncCount_ = 0;
        autoLipSync_ = false;
        return;
    }
    const int shape = blendShapeData_.at(lipSyncTargetName_);
    // The full opening is spread over half of one letter's share of updates. For "text" with
    // totalSyncFrame 1 that is 60 / 4 * 0.5 = 7.5 updates, a step of about 13.3, so the limit is
    // reached on the 8th.
    const float step = mouthOpenLimit_ / (totalSyncFrame * 60 / float(length) * 0.5f);
    // While mouthClosingFlag_ is true the weight rises, towards mouthOpenLimit_.
    float weight = blendShapeValue_[size_t(shape)] + (mouthClosingFlag_ ? step : -step);
    if (mouthClosingFlag_ && weight >= mouthOpenLimit_) {
        weight = mouthOpenLimit_;
        mouthClosingFlag_ = false;
    } else if (!mouthClosingFlag_ && weight <= mouthCloseLimit_) {
        weight = mouthCloseLimit_;
        lipSyncingFlag_ = false;
        mouthClosingFlag_ = true;
        ++syncCount_;
    }
    set(shape, weight);
}

// --- controls

void morphTest::immediateGui() {
    if (!face_) return;
    showShapes();
    showSwitches();
}

void morphTest::showShapes() {
    using engine::Gui;
    const float height = float(blendShapeValue_.size()) * 30 + 30;
    Gui::box(engine::Rect{0, 0, 300, height});
    Gui::beginArea({10, 10, 300, height});
    // Each row draws the current weight and stores what the slider returns, so blink and speech
    // show on it and a drag becomes their next starting weight.
    for (size_t i = 0; i < blendShapeValue_.size(); ++i) {
        Gui::beginRow();
        Gui::label(face_->sharedMesh()->blendShapes[i].name, {Gui::width(150)});
        set(int(i), Gui::horizontalSlider(blendShapeValue_[i], 0, 100, {Gui::width(100)}));
        Gui::label(base::format("{0:#0}", blendShapeValue_[i]));
        Gui::endRow();
    }
    Gui::endArea();
}

void morphTest::showSwitches() {
    using engine::Gui;
    Gui::beginArea({300, 10, 190, 100});
    const engine::GuiOptions low{Gui::height(16)}; // all four fit
    if (Gui::button(base::format("目パチ : {0}", autoBlink_), low)) autoBlink_ = !autoBlink_;
    if (Gui::button("口パクタイプ:" + lipSyncTargetName_, low))
        lipSyncTargetName_ = lipSyncTargetName_ == "mouth_paku1" ? "mouth_paku2" : "mouth_paku1";
    if (Gui::button("口パク開始", low)) autoLipSyncInit(lipSyncTargetName_);
    message_ = Gui::textField(message_, low);
    Gui::endArea();
}

}

COMPONENT(Sandbox::morphTest)
