#pragma once
#include "engine/Math.h"
#include "engine/Ref.h"
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace engine {
class Fields;
class Object;
}

namespace UI {

class UIButtonEx;
class UITextEx;

// What every message box consists of: a title, a text and a row of buttons. It sees to their places and sizes.
class DialogParts {
public:
    enum class ShapeType { Positive, Negative, Neutral, Custom1, Custom2, Custom3 };

    void fields(engine::Fields& f);
    // Gives the size that both need. Without a title the layout is another one.
    engine::Vector2 measure(const std::optional<std::string>& title, const std::string& desc);
    // From left to right; `made` gets each one. Gives the width of the row.
    template <class Info>
    float makeButtons(const std::vector<Info>& buttons,
                      std::function<void(UIButtonEx& button, const Info& info)> made) {
        for (size_t i = 0; i < buttons.size(); ++i)
            made(makeButton(buttons[i].Shape, buttons[i].Name, float(i) - float(buttons.size() - 1) / 2), buttons[i]);
        return endRow(buttons.size());
    }

private:
    UIButtonEx& makeButton(ShapeType shape, const std::string& name, float place);
    float endRow(size_t count);
    float step() const; // from one button to the next
    const engine::Ref<UIButtonEx>& base(ShapeType shape) const;

    engine::Ref<UITextEx> title_, desc_;
    engine::Ref<UIButtonEx> btnBasePositive_, btnBaseNegative_, btnBaseNeutral_;
    std::vector<engine::Ref<UIButtonEx>> btnBaseCustom_;
    engine::Vector2 minWindowSize_{300, 200}, bodyPadding_{166, 201};
    float noTitleWindowTopPadding_ = 45, btn2btnMargin_ = 22, btn2windowEdgeMargin_ = 90;
    std::vector<engine::Ref<engine::Object>> withTitleObjList_, noTitleObjList_;
};

}
