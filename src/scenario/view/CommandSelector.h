#pragma once
#include "core/ComponentEx.h"

namespace UI {
class UIButtonEx;
class UITextEx;
}

namespace Script {

// Lets the player choose: a title and a button for each answer. One who waits asks `IsSelected` once a frame.
class CommandSelector : public ComponentEx {
public:
    enum class Layout { Horizontal, Vertical };

    void setup(::UI::UITextEx* title);
    void setLayout(Layout layout) { layout_ = layout; }
    void setTitle(const std::string& title);
    std::string getTitle() const;
    void addCommand(const std::string& name) { addCommand(name, SelectCount()); }
    void addCommand(const std::string& name, int id);
    void show(); // without commands it is over at once, with -1
    void close();
    void onDecide(int id);

    bool IsSelected() const { return isSelected_; }
    int SelectedId() const { return selectedId_; }
    int SelectCount() const { return int(buttonList_.size()); }
    ::UI::UIButtonEx* getButton(int index) const; // null: there is none
    const std::string& DecideSeId() const { return decideSeId_; }
    float Margin() const { return margin_; }

    void fields(engine::Fields& f) override;

private:
    void place();
    engine::RectTransform* question() const; // with its ground; null: there is no title

    engine::Ref<engine::RectTransform> buttonParent_;
    engine::Ref<engine::RectTransform> titleGround_; // what the title lies on, if it has a ground
    float margin_ = 16;
    std::string decideSeId_ = "se005";
    std::vector<engine::Ref<::UI::UIButtonEx>> buttonList_;
    engine::Ref<::UI::UITextEx> title_;
    float titleHeight_ = 0; // where it stands over few answers
    int selectedId_ = -1;
    bool isSelected_ = true;
    engine::Ref<engine::Object> buttonPrefab_;
    Layout layout_ = Layout::Horizontal;
};

}
