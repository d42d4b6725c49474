/*
 * Declares one icon that shows a resistance by its picture, and a plain struct that addresses a
 * row of such icons by index.
 */
#pragma once
#include "core/ComponentEx.h"

namespace UI {
class UIImageEx;
}
namespace engine {
class Sprite;
}

namespace BattleUI {

enum class ResistType : int;

// Shows whether an attack works well.
class UIResistIcon : public ComponentEx {
public:
    void set(ResistType type); // one without a picture hides it
    void off();

    void fields(engine::Fields& f) override;

private:
    engine::Ref<UI::UIImageEx> img_;
    engine::Ref<engine::Sprite> weak_, normal_, strong_;
};

struct UIResistIconCtrl {
    void set(int index, float ratio) const;
    void clear() const;
    void fields(engine::Fields& f) { f("icons_", icons_); }

    // The place in this list is the index that set takes, so the order matters.
    std::vector<engine::Ref<UIResistIcon>> icons_;
};

}
