#include "debug/PageButtons.h"
#include "engine/Canvas.h"
#include "engine/Input.h"
#include "engine/Object.h"
#include "engine/RectTransform.h"
#include "engine/Time.h"
#include "ui/UIButtonEx.h"
#include "ui/UIImageEx.h"
#include "ui/UITextEx.h"
#include "ui/pages/Way.h"

COMPONENT(Debug::PageButtons)

namespace Debug {

using engine::Object, engine::Vector2;

static constexpr float Unseen = 0.06f, Tiny = 0.05f; // walks still find them
static constexpr int Columns = 3;
static constexpr Vector2 Cell{230, 70};

static void addButton(engine::RectTransform& parent, int number, const Pages::Way::All::value_type& way) {
    Object* made = Object::createRect(way.first, &parent);
    made->setLayer(parent.object()->layer());
    made->rect()->setAnchors({0, 1}, {0, 1});
    made->rect()->setSizeDelta(Cell - Vector2{8, 8});
    made->rect()->setAnchoredPosition(
        {(float(number % Columns) + 0.5f) * Cell.x, -(float(number / Columns) + 0.5f) * Cell.y});
    made->add<engine::Image>()->setColour({0.1f, 0.2f, 0.4f, 0.95f});
    made->add<UI::UIButtonEx>()->onClick.add(way.second);
    Object* label = Object::createRect("Label", made->transform());
    label->setLayer(parent.object()->layer());
    label->rect()->stretch();
    auto* words = label->add<UI::UITextEx>();
    words->setText(way.first);
    words->setFontSize(24);
    words->setAlignment(engine::TextAlignment::MiddleCentre);
}

void PageButtons::started() {
    int number = 0;
    for (const auto& way : Pages::Way::all()) addButton(*object()->rect(), number++, way);
    show(false);
}

void PageButtons::show(bool isShown) {
    isShown_ = isShown;
    const float scale = isShown ? 1 : engine::Time::isVirtual() ? Tiny : 0;
    transform()->setLocalScale({scale, scale, 1});
    get<engine::CanvasGroup>()->setAlpha(isShown ? 1 : Unseen);
}

void PageButtons::eachUpdate() {
    if (engine::Input::keyDown(engine::Key::F1)) show(!isShown_);
}

}
