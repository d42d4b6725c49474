#pragma once
#include "base/Value.h"
#include "ui/windows/SimpleWindow.h"

namespace Common::UI {
class InputBox;
}

// What a room is like: its creator tells, and those who look for one.
namespace Pages::Frame::BattleRoom {

// Buttons of which one is chosen, and can't be pressed then.
class SelectBtnLst : public ComponentEx {
public:
    void setup(int index);
    int Index() const { return index_; }
    void fields(engine::Fields& f) override;

private:
    void choose(int index);
    std::vector<engine::Ref<::UI::UIButtonEx>> buttons_;
    int index_ = 0;
};

namespace RoomConfigWin {

// On or off, with things that are seen in one state only.
class SwitchBtn : public ComponentEx {
public:
    void setup(bool value);
    bool Value() const { return value_; }
    void fields(engine::Fields& f) override;

private:
    void change(bool value);
    engine::Ref<::UI::UIButtonEx> body_;
    std::vector<engine::Ref<engine::Object>> activeVis_, inactiveVis_;
    bool value_ = false;
};

// What the server says to a room's conditions.
class ConfigStatus {
public:
    enum class State : int32_t { Success, CommentInNgWord };
    static bool isSucress(std::optional<int64_t> status) {
        return !status || State(int32_t(*status)) == State::Success;
    }
    // Nothing for a success. Without a parent it opens over the present page.
    static void openErrorWin(std::optional<int64_t> status, engine::RectTransform* parent = nullptr);
};

class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    struct Setting { // all but the comment are places of buttons
        int playerLvRange = 0, multiLvRange = 0;
        int entryLvRange = 0; // who may enter: everybody, friends, who is invited
        int tagRank = 0, tagRound = 0;
        std::string comment;
        base::Value::Map toRequest() const; // as the server wants it
    };
    using Submit = std::function<void(const Setting&)>;

    // Without a setting it begins with what the player has chosen last.
    static void create(bool isCreateMode, Submit onSubmit, std::function<void()> onClose,
                       std::optional<Setting> defaultSetting, engine::RectTransform* parent = nullptr);
    void fields(engine::Fields& f) override;

private:
    struct Choice;
    using BodyBase::setup;
    void setup(bool isCreateMode, const std::optional<Setting>& defaultSetting, const Submit& onSubmit,
               const std::function<void()>& onClose);
    std::vector<Choice> choices();

    engine::Ref<SelectBtnLst> playerLvBtn_, multiLvBtn_, entryLvBtn_, receptionClassBtn_, receptionLepsBtn_;
    engine::Ref<Common::UI::InputBox> messageEntry_;
    engine::Ref<::UI::UIButtonEx> closeBtn_, submitBtn_;
    std::vector<engine::Ref<engine::Object>> createModeObj_, changeModeObj_;
};

}

namespace RoomRefineWin {

class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    struct Setting {
        int tagRank = 0, tagRound = 0;
        base::Value tags() const;
    };
    using Submit = std::function<void(const Setting&)>;
    static void create(Submit onSubmit, std::optional<Setting> defaultSetting, engine::RectTransform* parent = nullptr);
    void fields(engine::Fields& f) override;

private:
    using BodyBase::setup;
    void setup(const std::optional<Setting>& defaultSetting, const Submit& onSubmit);

    engine::Ref<SelectBtnLst> receptionClassBtn_, receptionLepsBtn_;
    engine::Ref<::UI::UIButtonEx> closeBtn_, submitBtn_;
};

}

}
