// Two pictures that go and come along a mask: O and I. As long as A is held they stand still.
#include "core/ComponentEx.h"
#include "engine/Time.h"
#include "engine/machine/Input.h"
#include "engine/widgets/Image.h"
#include "ui/covers/TransitionGadget.h"

namespace Sandbox {

class TransitionTest : public ComponentEx {
public:
    void fields(engine::Fields& f) override {
        f("testTargetRawImage_", testTargetRawImage_);
        f("testTargetImage_", testTargetImage_);
        f("testMaskTexture_", testMaskTexture_);
    }

    void started() override {
        for (engine::Graphic* graphic : std::initializer_list<engine::Graphic*>{testTargetRawImage_, testTargetImage_})
            graphic->setMaterial(
                engine::Material::named("Corvanthe/UI/Transition")); // not there yet when a scene is read
        testTargetRawImage_->setMaterial(gadget_.setup(testTargetRawImage_->material(), false));
        const engine::Rect uv = testTargetImage_->sprite()->uv();
        const engine::Vector2 corners[] = {{uv.x, uv.y}, {uv.x + uv.width, uv.y + uv.height}};
        engine::Vector2 minUV, maxUV;
        UI::TransitionGadget::getMaxMinUV(corners, minUV, maxUV);
        testTargetImage_->setMaterial(gadget2_.setup(testTargetImage_->material(), minUV, maxUV, false));
        param_ = {.Seconds = 0.5f, .MaskTexture = testMaskTexture_.get(), .Bias = 10};
    }

    void eachUpdate() override {
        using engine::Input, engine::Key;
        for (UI::TransitionGadget* gadget : {&gadget_, &gadget2_}) {
            if (!Input::key(Key::A)) gadget->update(engine::Time::delta());
            if (Input::keyDown(Key::I)) gadget->playFadeIn(param_);
            if (Input::keyDown(Key::O)) gadget->playFadeOut(param_);
        }
    }

private:
    engine::Ref<engine::RawImage> testTargetRawImage_;
    engine::Ref<engine::Image> testTargetImage_;
    engine::Ref<engine::Texture2D> testMaskTexture_;
    UI::TransitionGadget gadget_, gadget2_;
    UI::TransitionGadget::TransitionParameter param_;
};

}

COMPONENT(Sandbox::TransitionTest)
