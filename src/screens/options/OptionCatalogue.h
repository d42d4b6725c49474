#pragma once
#include "core/Singleton.h"
#include "screens/options/OptionList.h"
#include "screens/options/OptionWin.h"

namespace Common::OptionWin {

// Which options there are, in which order, and how each is shown.
class Body::Catalogue {
public:
    using Rows = std::vector<ScrollHolder::Row>;
    explicit Catalogue(Body& body) : body_(body) {}
    Rows rows(Mode mode);

private:
    using Info = ScrollHolder::ElemInfo;
    using Buttons = std::vector<Info::ButtonSetting>;
    using Apply = void (Body::*)(int value, const Reply& reply);

    // A caption X is the text OPTION_MSG_LBL_X; its explanation, where it has one, X_DETAIL.
    Info& add(Info::Type type, const char* caption, bool hasDetail = false);
    void folder(const char* caption, int id, void (Catalogue::*fill)());
    void toggle(const char* caption, Options::Switch& option, bool hasDetail = false);
    void skip(const char* caption, Options::Switch& isShown); // a window: on means without it
    void ask(const char* caption, bool isOn, Apply apply);    // somebody else takes the change
    void frameRate(const char* caption, Options::Quality& option);
    void quality(const char* caption, Options::Quality& option);
    void choice(const char* caption, Options::Integer& option, const Buttons& buttons, bool hasDetail = false);
    void volume(const char* caption, Options::Number& volume, Options::Switch& isEnabled);
    void button(const char* caption, Info::Type type, void (Body::*action)());

    void sound();
    void graphics();
    void battle();
    void home();
    void suggestion();
    void dialogs();
    void sandbox();
    void other();
    // Also in a battle's pause.
    void layout();
    void cameraRange();
    void damage();
    void swipe();

    Body& body_;
    Options& options_ = *Singleton<Options>::Instance();
    Rows rows_;
};

}
