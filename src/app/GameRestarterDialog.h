#pragma once
#include "engine/Component.h"
#include "engine/Gui.h"
#include "engine/Stream.h"
#include "engine/Texture.h"

// The one dialog that works in every state of the program: a message and a button over a still picture. It needs
// neither bundles nor tables nor canvases. Lives on the packaged template "ErrorDialog/ErrorRestartGameDialog".
class GameRestarterDialog : public engine::Component {
public:
    using Picture = engine::Ref<engine::Texture2D>;

    // A restart, retry or message dialog is there or being prepared. No other one comes meanwhile.
    static inline bool IsValid = false;

    static engine::Ref<GameRestarterDialog> make();
    void show(std::string msg, Picture bgTexture, std::function<void()> callback);
    // Shows a message by itself: a unit once it is closed, or at once while another dialog is there.
    static engine::Stream<engine::Unit> create(std::string msg, Picture tex);

    void created() override;
    void eachUpdate() override;
    void immediateGui() override;
    void appPause(bool paused) override; // coming back counts as a press
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    enum class NowMode { INITIALIZE, APPEAR, NORMAL, ERASE, RESET };
    static constexpr float BG_HORIZONTAL_OR = 51, BG_VERTICAL_OR = 25;

    void resize(float width, float height);
    void drawPanel(bool isFront);
    void close();

    std::shared_ptr<engine::GuiSkin> skin_;
    engine::Colour panelColour_{0.06f, 0.07f, 0.1f, 1}, edgeColour_{0.3f, 0.55f, 0.85f, 1},
        buttonColour_{0.2f, 0.45f, 0.75f, 1}, textColour_{1, 1, 1, 1};
    float buttonNormalY = 216;
    engine::Rect buttonNormalRect_{207.5f, 216, 205, 100};
    engine::Rect backGraund_{0, 0, 620, 320};
    bool isValid_ = false;
    std::function<void()> callback_;
    std::string message_;
    NowMode nowmode_ = NowMode::INITIALIZE;
    float bgratio_ = 1;
    Picture bgTexture_;
    bool isInitialize_ = false;
    engine::Rect backGroundSize_, backGroundPosition_;
};
