#pragma once
#include "engine/Stream.h"
#include "engine/widgets/Gui.h"
#include <regex>

// Lists of the viewers, each in a rectangle of the screen. Only rows near the visible ones are drawn.

namespace Sandbox {

class GUIWindowBase {
public:
    static constexpr float ITEM_HEIGHT = 20;

    GUIWindowBase(engine::Rect size, std::string title) : size_(size), title_(std::move(title)) {}
    virtual ~GUIWindowBase() = default;
    void onGUI();

protected:
    virtual void onGUICore() = 0;
    engine::Rect line(float height); // the next one from the top
    void box(const std::string& text, float height);
    void rows(size_t count, const std::function<void(size_t row, engine::Rect place)>& draw);

    engine::Rect size_;

private:
    std::string title_;
    float top_ = 0;
    engine::Vector2 scrollPos_, boxScrollPos_;
};

class GUIScrollWindow : public GUIWindowBase { // lines of text
public:
    using GUIWindowBase::GUIWindowBase;
    void add(const std::string& text) { items_.push_back(std::to_string(items_.size()) + ": " + text); }

protected:
    void onGUICore() override;

private:
    std::vector<std::string> items_;
};

// What both kinds of selection share: elements with a name each, and a field that leaves only those that match.
class GUIElementWindow : public GUIWindowBase {
public:
    struct Options {
        bool useSurch = false, showCurrent = false;
    };
    void showNames(bool on) { showsNames_ = on; } // in place of the ids

protected:
    struct Label {
        std::string id, name;
    };
    GUIElementWindow(engine::Rect size, std::string title, std::vector<Label> labels, Options options);
    const std::string& view(size_t i) const { return showsNames_ ? labels_[i].name : labels_[i].id; }
    void search();

    std::vector<Label> labels_;
    std::vector<size_t> matches_;
    Options options_;

private:
    std::string surchWord_;
    bool showsNames_ = false;
};

template <class T>
struct SelectElement {
    T output;
    std::string id, name; // what is shown
};
struct NamedElem : SelectElement<std::string> {
    NamedElem(std::string id, std::string name) : SelectElement{id, id, std::move(name)} {}
};

// One of them is chosen. Without elements it has an empty value.
template <class T>
class GUISelectScrollWindow : public GUIElementWindow {
public:
    template <class Element>
    GUISelectScrollWindow(engine::Rect size, std::string title, const std::vector<Element>& all, Options options = {})
        : GUIElementWindow(size, std::move(title), labelsOf(all), options) {
        for (const Element& element : all) outputs_.push_back(element.output);
        if (!all.empty()) onChanged_.set(outputs_[0]);
    }

    const T& value() const { return onChanged_.value(); }
    engine::Stream<T> onChangedAsObservable() const { return onChanged_.stream(); }
    void forceSelect(const T& value) {
        for (size_t i = 0; i < outputs_.size(); ++i)
            if (outputs_[i] == value) return select(i);
    }

    static std::vector<Label> labelsOf(const auto& all) {
        std::vector<Label> labels;
        for (const auto& element : all) labels.push_back({element.id, element.name});
        return labels;
    }

protected:
    void onGUICore() override {
        if (options_.showCurrent) box(outputs_.empty() ? "" : view(current_), 30);
        search();
        rows(matches_.size(), [this](size_t row, engine::Rect place) {
            if (engine::Gui::button(place, view(matches_[row]))) select(matches_[row]);
        });
    }

private:
    void select(size_t i) {
        current_ = i;
        onChanged_.set(outputs_[i]);
    }

    std::vector<T> outputs_;
    size_t current_ = 0;
    engine::Reactive<T> onChanged_;
};

// Any number of them is chosen. Each change is told, also one that leaves the selection as it was.
class GUIMultiSelectScrollWindow : public GUIElementWindow {
public:
    using Values = std::vector<std::string>;

    GUIMultiSelectScrollWindow(engine::Rect size, std::string title, const std::vector<NamedElem>& all,
                               Options options = {});
    engine::Stream<Values> onChangedAsObservable() const { return onChanged_.stream(); }
    void forceSelect(const Values& values);

protected:
    void onGUICore() override;

private:
    void publish();

    std::vector<bool> flags_;
    engine::Reactive<Values> onChanged_;
};

}
