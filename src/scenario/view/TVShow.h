#pragma once
#include "core/ComponentEx.h"
#include "engine/Curve.h"
#include "engine/Math.h"
#include "engine/Routine.h"

namespace UI {
class UIImageEx;
class UITextEx;
}
namespace engine {
class Animator;
class CanvasGroup;
}

namespace Scenario {

class TextBgFitter;

// Captions as on television. All come and go together; while they are shown, each new text opens with its plate.
class TVShow : public ComponentEx {
public:
    template <class T>
    struct TelopAnim {
        bool enabled = false;
        engine::Curve curve = engine::Curve::linear(0, 0, 1, 1);
        T from{}, to{};
        void fields(engine::Fields& f);
    };

    struct Info { // a line
        engine::Ref<UI::UITextEx> uiText;
        engine::Ref<UI::UIImageEx> uiImage; // its plate
        engine::Ref<engine::CanvasGroup> cg;
        engine::Ref<TextBgFitter> fitter;
        float speed = 0.5f; // seconds; 0: at once
        TelopAnim<engine::Vector3> posAnim{.to = {1, 1, 1}}, scaleAnim{.to = {1, 1, 1}}, rotAnim{.to = {1, 1, 1}};
        TelopAnim<engine::Colour> colorAnim{.from = engine::Colour::white(), .to = engine::Colour::white()};
        TelopAnim<float> alphaAnim{.to = 1};
        engine::Run opening;

        void hide();
        void setMsg(const std::string& text);
        void openTo(float share);
        void fields(engine::Fields& f);
    };

    void setTelop(int index, const std::string& text); // an empty one hides the line
    void show();
    void hide();

    void started() override;
    void fields(engine::Fields& f) override;

private:
    engine::Routine open(size_t index, std::string text);

    engine::Ref<engine::Animator> anim_;
    std::vector<Info> telop_;
    bool isShow_ = false;
};

}
