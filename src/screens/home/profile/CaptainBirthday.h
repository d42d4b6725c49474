#pragma once
#include "ui/windows/SimpleWindow.h"

namespace Common::UI {
class InputBox;
}

// On which day home celebrates the player. Only this device knows it.
namespace Pages::Frame::HomeTop::CfgMenu::BirthdayInputWin {

namespace CaptainBirthdayConfirmWindow {

class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    static void create(engine::RectTransform* parent, std::function<void()> onSubmit);
    void fields(engine::Fields& f) override;

private:
    using BodyBase::setup;
    void setup(const std::function<void()>& onSubmit);
    engine::Ref<::UI::UIButtonEx> yesBtn_, noBtn_, toggle_;
    engine::Ref<engine::Object> toggleCheckMark_;
};

}

namespace CaptainBirthdayInputWindow {

class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    using OnClose = std::function<void(bool isOk, int month, int day)>; // once

    static void create(int defMonth, int defDay, OnClose onClose, engine::RectTransform* parent) {
        createBase(defMonth, defDay, std::move(onClose), parent);
    }
    static void createBase(int defMonth, int defDay, OnClose onClose, engine::RectTransform* parent);
    static bool correctValue(const std::string& month, const std::string& day, int& monthOut, int& dayOut);
    void fields(engine::Fields& f) override;

private:
    using BodyBase::setup;
    void setup(int defMonth, int defDay, OnClose onClose);
    void openErrorInputWindow() const;

    engine::Ref<::UI::UIButtonEx> decideBtn_, closeBtn_;
    engine::Ref<Common::UI::InputBox> monthInput_, dayInput_;
    OnClose closeAction_;
    int day_ = 0, month_ = 0;
};

}

}
