#pragma once
#include "ui/windows/SimpleWindow.h"

namespace Common::UI {
class InputBox;
}

// The password with which parents lock purchases. Only the server knows it.
namespace Common::FamilySafetyWin {

class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    enum class Mode { Activate, Deactivate, Input };
    using OnInput = std::function<void(const std::string& password)>;
    using OnSet = std::function<void(bool isLocked)>;

    // Gives back what was typed; the server judges it with the purchase. Nobody is called when the window is closed.
    static void createInput(OnInput action, engine::RectTransform* parent = nullptr) {
        create(Mode::Input, std::move(action), nullptr, parent);
    }
    // Sets a password or takes the lock away, and tells whether there is one now; nobody is called when that fails.
    static void createSetting(bool activate, OnSet action, engine::RectTransform* parent = nullptr) {
        create(activate ? Mode::Activate : Mode::Deactivate, nullptr, std::move(action), parent);
    }
    static void create(Mode mode, OnInput onInput, OnSet onSet, engine::RectTransform* parent);

    void fields(engine::Fields& f) override;

private:
    struct ModeChange { // what is seen in one mode only
        Mode mode{};
        engine::Ref<engine::Object> obj;
        void fields(engine::Fields& f);
    };
    using BodyBase::setup;
    void setup(Mode mode, const OnInput& onInput, const OnSet& onSet, engine::RectTransform* parent);

    engine::Ref<UI::InputBox> passEntry_, confEntry_;
    engine::Ref<::UI::UIButtonEx> closeBtn_, submitBtn_;
    float heightL_ = 700, heightS_ = 700; // with and without the second entry
    std::vector<ModeChange> modeChangeObj_;
};
ENUM_NAMES(Body::Mode, {"Activate", 0}, {"Deactivate", 1}, {"Input", 2})

}
