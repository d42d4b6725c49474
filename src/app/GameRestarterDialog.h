#pragma once
#include "app/DialogPanel.h"
#include "engine/Pace.h"
#include "engine/Stream.h"
#include "engine/drawing/Texture.h"

// The one dialog that works in every state of the program, over a still picture. Lives on the packaged template
// "ErrorDialog/ErrorRestartGameDialog".
class GameRestarterDialog : public DialogPanel {
public:
    using Picture = engine::Ref<engine::Texture2D>;

    GameRestarterDialog() : DialogPanel({{0, 0, 620, 320}, {207.5f, 216, 205, 100}, 2.5f, 620}) {}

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

private:
    void close();

    std::function<void()> callback_;
    Picture bgTexture_;
    bool isInitialize_ = false;
    engine::Pace::Work calm_; // no loading hurries behind it
};
