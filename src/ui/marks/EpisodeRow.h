#pragma once
#include "engine/RectTransform.h"
#include "engine/Ref.h"
#include <algorithm>
#include <string>

namespace UI {
class UITextEx;
}
namespace engine {
class Fields;
class Object;
}

namespace Common::PageLayout {

// The parts of a row that shows an episode: an open one by its title, a closed one with what it waits for.
class EpisodeRow {
public:
    void showOpen(const std::string& title, bool isNew) { show(true, isNew, title, "", ""); }
    void showClosed(const std::string& title, const std::string& reasons) { show(false, false, "", title, reasons); }
    void fields(engine::Fields& f);

private:
    void show(bool isOpen, bool isNew, const std::string& title, const std::string& closedTitle,
              const std::string& reasons);

    engine::Ref<engine::Object> isNewRoot_, disableRoot_, enableRoot_;
    engine::Ref<::UI::UITextEx> condition_, title_, titleD_;
};

// Where a list has to stand, from 0 to 1, so that the first such row is in view.
template <class List, class F>
float viewPosOfFirst(const List& list, F isIt) {
    const auto all = list.Elements();
    const auto first = std::ranges::find_if(all, isIt);
    if (first == all.end()) return 0;
    const float rest = float(all.size()) - list.rectTransform()->size().y / list.ElemHeight();
    return rest > 0 ? std::min(1.f, float(first - all.begin()) / rest) : 1;
}

}
