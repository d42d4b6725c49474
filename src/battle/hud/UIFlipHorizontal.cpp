#include "battle/hud/UIFlipHorizontal.h"
#include "core/Diagnostics.h"
#include "engine/RectTransform.h"

namespace BattleUI {

using engine::Vector2;

static Vector2 mirrored(Vector2 share) { return {1 - share.x, share.y}; }

void UIFlipHorizontal::fields(engine::Fields& f) { f("objList_", objList_); }

void UIFlipHorizontal::setup() {
    originList_.clear();
    for (const auto& rect : objList_)
        originList_.push_back({rect->anchoredPosition(), rect->pivot(), rect->anchorMax(), rect->anchorMin()});
}

void UIFlipHorizontal::arrange() {
    if (!IsSetuped() && !objList_.empty()) return Diagnostics::Error::warn("");
    for (size_t i = 0; i < originList_.size(); ++i) {
        const Original& was = originList_[i];
        engine::RectTransform& rect = *objList_[i];
        rect.setPivot(mirrored(was.pivot));
        rect.setAnchorMax(mirrored(was.anchorMax));
        rect.setAnchorMin(mirrored(was.anchorMin));
        rect.setAnchoredPosition({-was.anchoredPosition.x, was.anchoredPosition.y});
    }
}

void UIFlipHorizontal::original() {
    if (!IsSetuped() && !objList_.empty()) return Diagnostics::Error::warn("");
    for (size_t i = 0; i < originList_.size(); ++i) {
        const Original& was = originList_[i];
        engine::RectTransform& rect = *objList_[i];
        rect.setPivot(was.pivot);
        rect.setAnchorMax(was.anchorMax);
        rect.setAnchorMin(was.anchorMin);
        rect.setAnchoredPosition(was.anchoredPosition);
    }
}

}
