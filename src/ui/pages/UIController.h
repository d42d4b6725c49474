#pragma once
#include "core/ComponentEx.h"
#include <map>

namespace UI {
class UIEventSender;
}

namespace Pages {

class PageRoot;

// The buttons and lists below a root, by the names of their objects. Of two with one name the second is "name:id".
class UICollecter : public engine::Component {
public:
    void setup(PageRoot* root);
    void refresh();
    void clear() { items_.clear(); }
    void add(const std::string& key, engine::Object* object) { items_[key] = object; }
    engine::Object* find(const std::string& key) const;
    std::vector<std::string> Keys() const;

private:
    engine::Ref<PageRoot> root_;
    std::map<std::string, engine::Ref<engine::Object>> items_;
};

// Presses and scrolls what has a name, where there is a collector beside it.
class UIController : public engine::Component {
public:
    UIController& setup(PageRoot* root);
    UIController& refresh();
    UIController& clear();
    UIController& add(const std::string& key, engine::Object* object);
    UIController& click(const std::string& label, std::function<void()> onComplete);
    UIController& scroll(const std::string& label, engine::Vector2 delta, std::function<void()> onComplete);

    void created() override;

private:
    engine::Ref<UICollecter> uiCollection_;
    engine::Ref<UI::UIEventSender> eventSender_;
};

}
