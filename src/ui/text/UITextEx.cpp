/*
 * Extends the engine's text with fitting, measuring and a substitute for drawing. A change marks
 * the vertices, which first fits the rectangle if wanted; filling the mesh later swaps in the text
 * from onPopulateText. Measuring and the joining of tagged pieces both rest on withBreaks, which
 * writes the layout's line breaks into the string.
 */
#include "ui/text/UITextEx.h"
#include "app/Configs.h"
#include "base/Text.h"
#include "core/Singleton.h"
#include "engine/Object.h"
#include "tables/PregameMessageTableAccessor.h"

using engine::Vector2;

namespace UI {

COMPONENT(UITextEx)
COMPONENT(UITextAutoMsgLoader)
COMPONENT(ResourcesUITextAutoMsgLoader)

std::string UITextEx::text() const { return isInPopulateMesh_ ? onPopulateText(Text::text()) : Text::text(); }

void UITextEx::fillMesh(engine::MeshFill& fill) {
    // Lets text() return the substitute while the mesh is filled. Elsewhere it stays the stored
    // text, so fitting measures the whole text even while a subclass draws part of it.
    isInPopulateMesh_ = true;
    Text::fillMesh(fill);
    isInPopulateMesh_ = false;
}

bool UITextEx::isHit(Vector2 screen, const engine::Camera* camera) const {
    return !forceCutoffRaycast_ && Text::isHit(screen, camera);
}

void UITextEx::markVertices() {
    if (!isCreated_) {
        // Fitting waits for created(), which makes up for it once.
        delayFFR_ = true;
    } else if (!isFitting_) { // fitting changes the size, which marks again
        delayFFR_ = false;
        forceFitRect();
    }
    Text::markVertices(); // whoever hears of it finds the new size
}

void UITextEx::created() {
    Text::created();
    isCreated_ = true;
    if (std::exchange(delayFFR_, false)) forceFitRect();
}

void UITextEx::enabled() {
    Text::enabled();
    setMaskable(isMaskable_);
}

void UITextEx::fields(engine::Fields& f) {
    Text::fields(f);
    f("forceCutoffRaycast_", forceCutoffRaycast_);
    f("forceFitRectX_", forceFitRectX_);
    f("forceFitRectY_", forceFitRectY_);
    f("isMaskable_", isMaskable_);
}

namespace {

// The text with a break wherever the layout begins a new line.
std::string withBreaks(const std::string& text, const engine::Text& target, bool keepsOwnBreaks) {
    const std::u16string units = base::toUtf16(text);
    const std::vector<int> starts = target.lineStarts(text);
    std::u16string out;
    // The first line's start needs no break, so counting begins with the second.
    size_t line = 1;
    for (size_t i = 0; i < units.size(); ++i) {
        if (line < starts.size() && size_t(starts[line]) == i) {
            ++line;
            // When own breaks are kept, a line that follows one gets no second break. Otherwise
            // they are all dropped, and "ab\ncd" gets its break back because the layout starts a
            // line at c.
            if (!keepsOwnBreaks || (i > 0 && units[i - 1] != u'\n')) out += u'\n';
        }
        if (keepsOwnBreaks || (units[i] != u'\n' && units[i] != u'\r')) out += units[i];
    }
    return base::toUtf8(out);
}

}

// In the text's own units.
static Vector2 ownSize(const engine::Text& obj, std::string& ioText) {
    const float height = obj.preferredHeightOf(ioText, obj.rectTransform()->size().x);
    ioText = withBreaks(ioText, obj, true);
    // Measured with the breaks in place, so it is the width of the wrapped lines and not of the
    // text in one line.
    return {obj.preferredWidthOf(ioText), height};
}

Vector2 UITextEx::calcPreferredSize(engine::Text& obj, std::string& ioText) {
    // Scaled by the text's own scale, unlike the size forceFitRect uses, which is set on the
    // rectangle itself.
    return ownSize(obj, ioText) * obj.transform()->localScale().xy();
}

Vector2 UITextEx::calcPreferredSize(engine::Text& obj) {
    std::string text = obj.text();
    return calcPreferredSize(obj, text);
}
Vector2 UITextEx::calcPreferredSize() { return calcPreferredSize(*this); }
Vector2 UITextEx::calcPreferredSize(std::string& ioText) { return calcPreferredSize(*this, ioText); }

void UITextEx::forceFitRect(std::optional<bool> fitRectX, std::optional<bool> fitRectY) {
    const bool x = fitRectX.value_or(forceFitRectX_), y = fitRectY.value_or(forceFitRectY_);
    if (!x && !y) return;
    // Setting the size marks the vertices again, and without this flag that would start another
    // fitting.
    isFitting_ = true;
    std::string shown = text();
    const Vector2 wanted = ownSize(*this, shown);
    engine::RectTransform& rect = *rectTransform();
    // Brings the anchors together on a fitted axis, so that its size no longer follows the parent.
    // The size is read afterwards, to keep the other axis as it is.
    rect.setAnchorMax({x ? rect.anchorMin().x : rect.anchorMax().x, y ? rect.anchorMin().y : rect.anchorMax().y});
    const Vector2 size = rect.size();
    rect.setSize({x ? wanted.x : size.x, y ? wanted.y : size.y});
    isFitting_ = false;
}

void UITextForceEndlineOrMark::fix(engine::Text& target, const std::string& mark) { fix(target.text(), target, mark); }

std::string UITextForceEndlineOrMark::calcWrappedString(const std::string& text, const engine::Text& target) {
    return withBreaks(text, target, false);
}

void UITextForceEndlineOrMark::fix(const std::string& srcStr, engine::Text& target, const std::string& mark) {
    std::string all;
    for (const std::string& piece : base::split(srcStr, BEGIN_TAG)) {
        if (all.empty()) {
            all = piece;
            continue;
        }
        const std::vector<std::string> parts = base::split(piece, END_TAG);
        // Tries the next piece behind a space. A break from the join onwards means it doesn't fit,
        // so it starts a new line instead of following the mark.
        const std::string wrapped = calcWrappedString(all + " " + parts.front(), target);
        all += wrapped.find_first_of("\n\r", all.size()) != std::string::npos ? "\n" : mark;
        for (const std::string& part : parts) all += part;
        // Wrapped again so that the next piece is tried against the lines as they now stand.
        all = calcWrappedString(all, target);
    }
    target.setText(all);
}

void UITextAutoMsgLoader::fields(engine::Fields& f) { f("messageId_", messageId_); }
void UITextAutoMsgLoader::started() {
    if (auto* text = get<engine::Text>()) text->setText(Configs::getMessageStr(messageId_));
}

void ResourcesUITextAutoMsgLoader::fields(engine::Fields& f) { f("messageId_", messageId_); }
void ResourcesUITextAutoMsgLoader::started() {
    auto* text = get<engine::Text>();
    // With an empty key the text keeps what it has.
    if (text && !messageId_.empty())
        text->setText(Singleton<PregameMessageTableAccessor>::Instance()->getMessage(messageId_));
}

}
