#pragma once
#include "core/ComponentEx.h"

namespace UI {
class UITextEx;
}

namespace Debug {

// Beside a running game: the widgets that show what the player has. It says what the player does with them.
class PlayerPage : public ComponentEx {
public:
    void started() override;
    void fields(engine::Fields& f) override;

private:
    engine::Routine open();
    template <class T>
    T* place(const char* name, engine::Vector2 at);
    void placeStar();

    engine::Ref<UI::UITextEx> report_;
    engine::Ref<engine::RectTransform> place_;
};

}
