/*
 * Writes a level into a numeric label or, without one, a plain text, and colours it by whether it
 * is the maximum. New data and later refreshes take the same path, which compares with the last
 * level shown.
 */
#include "ui/marks/LvView.h"
#include "core/Diagnostics.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "user/BaseWithLvData.h"

namespace Common {

COMPONENT(LvView)

void LvView::fields(engine::Fields& f) {
    f("labelNum_", labelNum_);
    f("labelText_", labelText_);
}

void LvView::setData(Data data, bool isImmediate) {
    data_ = std::move(data);
    refresh(isImmediate);
}

bool LvView::refresh(bool isImmediate) {
    if (labelNum_ && labelText_) Diagnostics::Error::warn("");
    const bool isKnown = data_ && data_->HasLvData();
    // -1 stands for no level and is also what lastLv_ starts with, so a first refresh without data
    // leaves the label's content alone.
    const int lv = isKnown ? data_->LvData().Lv() : -1;
    const bool isChanged = lv != lastLv_;
    if (isChanged && labelNum_) labelNum_->setValue(isKnown ? std::optional<double>(lv) : std::nullopt, isImmediate);
    if (isChanged && !labelNum_ && labelText_) labelText_->setText(isKnown ? std::to_string(lv) : "-");
    lastLv_ = lv;

    // Set even if the level is the same, since the maximum may differ: 50 of 50, then 50 of 80.
    const engine::Colour colour = isKnown && lv == data_->LvData().MaxLv() ? MaxColor() : NmlColor();
    if (labelNum_)
        labelNum_->setColour(colour);
    else if (labelText_)
        labelText_->setColour(colour);
    return isChanged;
}

}
