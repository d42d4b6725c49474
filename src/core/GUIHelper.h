/*
 * Small helpers for immediate GUI code: one hands a value to an action, the other changes the
 * GUI's three colours for a scope and puts the former ones back at its end.
 */
#pragma once
#include "engine/widgets/Gui.h"
#include <optional>

namespace Core {

class GUIHelper {
public:
    // Our GUI raises no errors of its own that would have to be passed over.
    template <typename T, typename Action>
    static void throughOnGUIError(T&& prm, Action&& act) {
        act(std::forward<T>(prm));
    }

    // Colours for the length of a block. What isn't given stays.
    class ColorScope {
    public:
        // The members read the current colours before the body sets new ones. They serve twice, as
        // the default for what isn't given and as what the destructor restores.
        ColorScope(std::optional<engine::Colour> color, std::optional<engine::Colour> contentColor,
                   std::optional<engine::Colour> backgroundColor)
            : color_(engine::Gui::colour()),
              contentColor_(engine::Gui::contentColour()),
              backgroundColor_(engine::Gui::backgroundColour()) {
            set(color.value_or(color_), contentColor.value_or(contentColor_),
                backgroundColor.value_or(backgroundColor_));
        }
        ~ColorScope() { set(color_, contentColor_, backgroundColor_); }
        // A copy would restore the colours a second time, at the end of its own life.
        ColorScope(const ColorScope&) = delete;

    private:
        static void set(engine::Colour color, engine::Colour content, engine::Colour background) {
            engine::Gui::setColour(color);
            engine::Gui::setContentColour(content);
            engine::Gui::setBackgroundColour(background);
        }
        engine::Colour color_, contentColor_, backgroundColor_;
    };
    // The caller has to keep the result in a named variable, since a discarded one restores the
    // colours at once. Returning it needs no copy, as it is built directly in the caller's
    // variable.
    static ColorScope colorScope(std::optional<engine::Colour> color, std::optional<engine::Colour> contentColor,
                                 std::optional<engine::Colour> backgroundColor) {
        return {color, contentColor, backgroundColor};
    }
};

}
