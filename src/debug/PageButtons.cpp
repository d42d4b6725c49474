/*
 * Builds a grid of buttons from the entries of Pages::Way::all(), each of which runs its entry's
 * action on a click. The buttons are made once, in started(), as children of this object; after
 * that show() only lays them out again, scales and fades them as a group. F1 flips isShown_
 * through eachUpdate().
 */
#include "debug/PageButtons.h"
#include "engine/Object.h"
#include "engine/RectTransform.h"
#include "engine/machine/Input.h"
#include "engine/machine/Walk.h"
#include "engine/widgets/Canvas.h"
#include "ui/UIImageEx.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/Way.h"
#include "ui/text/UITextEx.h"

COMPONENT(Debug::PageButtons)

namespace Debug {

using engine::Object, engine::Vector2;

static constexpr float Unseen = 0.06f, Tiny = 0.05f; // walks still find them
static constexpr Vector2 Largest{230, 70};

static void addButton(engine::RectTransform& parent, const Pages::Way::All::value_type& way) {
    Object* made = Object::createRect(way.first, &parent);
    made->setLayer(parent.object()->layer());
    made->rect()->setAnchors({0, 1}, {0, 1});
    made->add<engine::Image>()->setColour({0.1f, 0.2f, 0.4f, 0.95f});
    made->add<UI::UIButtonEx>()->onClick.add(way.second);
    Object* label = Object::createRect("Label", made->transform());
    label->setLayer(parent.object()->layer());
    label->rect()->stretch();
    auto* words = label->add<UI::UITextEx>();
    words->setText(way.first);
    words->setFontSize(20);
    words->setAlignment(engine::TextAlignment::MiddleCentre);
}

void PageButtons::started() {
    for (const auto& way : Pages::Way::all()) addButton(*object()->rect(), way);
    show(false);
}

// In as many columns as it takes.
void PageButtons::place() {
    // The height settles the rows, the columns are rounded up so that all buttons fit, and the
    // width shrinks to match. In a room of 1000 by 400, 23 buttons take 5 rows and (23 + 4) / 5 =
    // 5 columns of 200. Button 7 is then in column 2, row 1, at (500, -105).
    const Vector2 room = object()->rect()->rect().size();
    const int count = transform()->childCount(), rows = std::max(1, int(room.y / Largest.y));
    const int columns = (count + rows - 1) / rows;
    const Vector2 cell{std::min(Largest.x, room.x / float(columns)), Largest.y};
    for (int i = 0; i < count; i++) {
        engine::RectTransform* button = transform()->child(i)->object()->rect();
        button->setSizeDelta(cell - Vector2{8, 8});
        button->setAnchoredPosition({(float(i % columns) + 0.5f) * cell.x, -(float(i / columns) + 0.5f) * cell.y});
    }
}

void PageButtons::show(bool isShown) {
    isShown_ = isShown;
    place();
    // Outside a walk the hidden buttons shrink to nothing, whatever their alpha.
    const float scale = isShown ? 1 : engine::Walk::IsPlaying() ? Tiny : 0;
    transform()->setLocalScale({scale, scale, 1});
    get<engine::CanvasGroup>()->setAlpha(isShown ? 1 : Unseen);
}

void PageButtons::eachUpdate() {
    if (engine::Input::keyDown(engine::Key::F1)) show(!isShown_);
}

}
