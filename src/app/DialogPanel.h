#pragma once
#include "engine/Component.h"
#include "engine/widgets/Gui.h"

// A message and a button in the immediate GUI, so that neither bundles nor tables nor canvases are needed. The panel
// grows from its middle, and shrinks again after a press.
class DialogPanel : public engine::Component {
public:
    void created() override;
    void fields(engine::Fields& f) override;

protected:
    struct Form {
        engine::Rect panel, button;
        float growth;    // in each step
        float openWidth; // from which on it counts as open
    };
    explicit DialogPanel(const Form& form)
        : buttonNormalRect_(form.button), backGraund_(form.panel), growth_(form.growth), openWidth_(form.openWidth) {}

    void step();             // of the animation
    void draw(int baseSize); // the screen's shorter side for which the panel is made
    bool IsClosed() const { return nowmode_ == NowMode::RESET; }

    std::string message_;
    bool isValid_ = false; // takes input and draws its panel

private:
    enum class NowMode { INITIALIZE, APPEAR, NORMAL, ERASE, RESET };
    static constexpr float BG_HORIZONTAL_OR = 51, BG_VERTICAL_OR = 25; // the panel's size at factor 1

    void resize(float width, float height);
    void drawPanel(bool isFront);

    std::shared_ptr<engine::GuiSkin> skin_;
    engine::Colour panelColour_{0.06f, 0.07f, 0.1f, 1}, edgeColour_{0.3f, 0.55f, 0.85f, 1},
        buttonColour_{0.2f, 0.45f, 0.75f, 1}, textColour_{1, 1, 1, 1}, accentColour_{1, 0.54f, 0.24f, 1};
    engine::Rect buttonNormalRect_, backGraund_;
    const float growth_, openWidth_;
    NowMode nowmode_ = NowMode::INITIALIZE;
    float bgratio_ = 1;
    engine::Rect backGroundSize_, backGroundPosition_;
};
