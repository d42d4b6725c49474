/*
 * Changes the scale of a rectangle and its size against each other, so that the product stays. The
 * text scaler uses this to squeeze long texts into their label.
 */
#include "ui/SizeKeepingScalers.h"
#include "engine/Object.h"
#include "engine/RectTransform.h"
#include "ui/text/UITextEx.h"

namespace Sub::UI {

void UIKeepSizeScaler::scale(engine::RectTransform& target, float scale) {
    if (scale == 0) return;
    // At scale 0.5 a width of 200 becomes 400. The sign is left out, since mirroring must not make
    // the size negative.
    const engine::Vector2 old = target.size(), size = old / std::abs(scale);
    const engine::Vector2 min = target.anchorMin(), max = target.anchorMax(), grown = (old - size) / 2;
    // A stretched axis is sized through its two offsets: here each edge moves out by 100.
    if (min.x != max.x) {
        target.setOffsetMin({target.offsetMin().x + grown.x, target.offsetMin().y});
        target.setOffsetMax({target.offsetMax().x - grown.x, target.offsetMax().y});
    } else {
        target.setSizeDelta({size.x, target.sizeDelta().y});
    }
    if (min.y != max.y) {
        target.setOffsetMin({target.offsetMin().x, target.offsetMin().y + grown.y});
        target.setOffsetMax({target.offsetMax().x, target.offsetMax().y - grown.y});
    } else {
        target.setSizeDelta({target.sizeDelta().x, size.y});
    }
    target.setLocalScale(target.localScale() * scale);
}

void UITextScaler::setText(::UI::UITextEx& text, const std::string& str) {
    engine::RectTransform& rect = *text.object()->rect();
    const float width = rect.size().x, wanted = text.preferredWidthOf(str);
    // The label is wider afterwards, so the next text is compared with the new width.
    if (width > 0 && width <= wanted) UIKeepSizeScaler::scale(rect, width / wanted);
    text.setText(str);
}

}
