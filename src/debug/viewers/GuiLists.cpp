/*
 * Draws titled windows with scrolling rows, and on top of them lists that can be searched and
 * ticked. onGUI() opens the window and hands over to onGUICore(), which takes its strips from top
 * to bottom through line(). Lists draw by way of matches_, which holds indices into labels_, so a
 * search changes what is seen and not what is ticked.
 */
#include "debug/viewers/GuiLists.h"
#include <algorithm>
#include <numeric>

namespace Sandbox {

using engine::Gui, engine::Rect;

void GUIWindowBase::onGUI() {
    Gui::box(size_);
    Gui::beginGroup(size_);
    top_ = 0;
    if (!title_.empty()) Gui::label(line(ITEM_HEIGHT), title_);
    onGUICore();
    Gui::endGroup();
}

// Hands out the next strip of the window and moves top_ past it, so the order of calls is the
// layout. onGUI() sets top_ back to 0 for each pass.
Rect GUIWindowBase::line(float height) {
    const Rect place{0, top_, size_.width, height};
    top_ += height;
    return place;
}

void GUIWindowBase::box(const std::string& text, float height) {
    const Rect place = line(height);
    // Longer text makes the inside higher than the strip, which is what lets it scroll. The 20
    // taken off the width leaves room for the scroll bar.
    const float inside = text.empty() ? height : std::max(Gui::skin().box.heightOf(text, size_.width - 20), height);
    boxScrollPos_ = Gui::beginScrollView(place, boxScrollPos_, {0, 0, size_.width - 20, inside});
    Gui::box(Rect{0, 0, size_.width - 20, inside}, text);
    Gui::endScrollView();
}

// Draws only the rows near the visible part, while the scroll view still gets the height of them
// all. It takes the rest of the window, so it has to be the last thing in onGUICore().
void GUIWindowBase::rows(size_t count, const std::function<void(size_t row, Rect place)>& draw) {
    constexpr int margin = 7;
    const float width = size_.width - 18;
    const auto first = size_t(std::max(0.0f, scrollPos_.y / ITEM_HEIGHT - margin));
    // Scrolled 10 rows down in a window 8 rows high, first is 3 and last is 18, so rows 3 to 17
    // are drawn.
    const size_t last = std::min(count, first + size_t(margin + size_.height / ITEM_HEIGHT));
    scrollPos_ = Gui::beginScrollView(line(size_.height - top_), scrollPos_, {0, 0, width, float(count) * ITEM_HEIGHT});
    for (size_t i = first; i < last; ++i) draw(i, {0, float(i) * ITEM_HEIGHT, width, ITEM_HEIGHT});
    Gui::endScrollView();
}

void GUIScrollWindow::onGUICore() {
    rows(items_.size(), [this](size_t row, Rect place) { Gui::label(place, items_[row]); });
}

// --- elements

GUIElementWindow::GUIElementWindow(Rect size, std::string title, std::vector<Label> labels, Options options)
    : GUIWindowBase(size, std::move(title)), labels_(std::move(labels)), matches_(labels_.size()), options_(options) {
    std::iota(matches_.begin(), matches_.end(), 0);
}

void GUIElementWindow::search() {
    if (!options_.useSurch) return;
    const std::string word = Gui::textField(line(22), surchWord_);
    if (word == surchWord_) return;
    surchWord_ = word;
    try {
        // Compiled before matches_ is cleared, so that a pattern that throws leaves the former
        // matches whole.
        const std::regex pattern(word);
        matches_.clear();
        for (size_t i = 0; i < labels_.size(); ++i)
            if (std::regex_search(view(i), pattern)) matches_.push_back(i);
    } catch (const std::regex_error&) { // half of one: the list stays as it is
    }
}

GUIMultiSelectScrollWindow::GUIMultiSelectScrollWindow(Rect size, std::string title, const std::vector<NamedElem>& all,
                                                       Options options)
    : GUIElementWindow(size, std::move(title), GUISelectScrollWindow<std::string>::labelsOf(all), options),
      flags_(all.size()) {}

void GUIMultiSelectScrollWindow::forceSelect(const Values& values) {
    // Ids that are not in the list are ignored, and whatever is missing from `values` is unticked.
    for (size_t i = 0; i < flags_.size(); ++i) flags_[i] = std::ranges::count(values, labels_[i].id);
    publish();
}

// Tells the ids in the order of the list, not in the order they were ticked.
void GUIMultiSelectScrollWindow::publish() {
    Values chosen;
    for (size_t i = 0; i < flags_.size(); ++i)
        if (flags_[i]) chosen.push_back(labels_[i].id);
    onChanged_.setAndTell(chosen);
}

void GUIMultiSelectScrollWindow::onGUICore() {
    if (options_.showCurrent) {
        std::string chosen;
        size_t count = 0;
        for (size_t i = 0; i < flags_.size(); ++i)
            if (flags_[i]) chosen += (count++ ? "\n" : "") + view(i);
        const float lines = float(count) * 15;
        const bool isHigher = Gui::skin().box.heightOf(chosen, size_.width - 20) > lines;
        // Allows 15 per ticked entry plus a rim, wider if the text needs more height. Two entries
        // give 30 + 10 = 40, or 52; four would give 70 and are held at 59.5, where the box
        // scrolls.
        box(chosen, std::min(lines + (isHigher ? 22 : 10), 59.5f));
    }
    search();
    bool isChanged = false;
    rows(matches_.size(), [&](size_t row, Rect place) {
        // The row on screen is turned back into the index of the entry, since a search leaves
        // gaps. Entries it hides keep their ticks.
        const size_t i = matches_[row];
        const bool on = Gui::toggle(place, flags_[i], view(i));
        isChanged |= on != flags_[i];
        flags_[i] = on;
    });
    // Told once after the rows are drawn, when flags_ is up to date.
    if (isChanged) publish();
}

}
