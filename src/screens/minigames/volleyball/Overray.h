#pragma once
#include "core/ComponentEx.h"
#include "screens/minigames/volleyball/Rules.h"

namespace UI {
class UIButtonEx;
class UITextEx;
}

namespace Scenario::MiniGame::Volleyball {

using Units = std::array<std::shared_ptr<Unit>, 6>;

// Scores, the players' strength by their places on the court, and what the player can choose.
class Overray : public ComponentEx {
public:
    int SelectedIdx = -1; // of the button that was tapped last

    void setup();
    void addSelectBtn(const std::string& label, const std::string& detail);
    void showSelectBtn(const std::string& title);
    void hideSelectBtn();
    void refreshUI(const GameStatus& status, const Units& units, int acting); // -1: nobody
    static size_t getRootIdx(const Unit& unit);
    void fields(engine::Fields& f) override;

private:
    struct Score {
        engine::Ref<::UI::UITextEx> set, point;
        void reset(const GameStatus::Score& score);
        void fields(engine::Fields& f);
    };
    struct SelectBtn {
        engine::Ref<engine::Object> root;
        engine::Ref<::UI::UITextEx> title;
        std::vector<engine::Ref<::UI::UIButtonEx>> btns;
        std::vector<engine::Ref<::UI::UITextEx>> details;
        std::vector<std::pair<std::string, std::string>> labels; // of the next choice, with their details
        void refresh();
        void fields(engine::Fields& f);
    };
    struct UnitUI {
        engine::Ref<engine::RectTransform> root;
        engine::Ref<::UI::UITextEx> stamina;
        int index = -1; // of its player
        void fields(engine::Fields& f);
    };

    SelectBtn selectBtn_;
    std::vector<Score> scores_; // the own one first
    std::vector<UnitUI> unitUIs_;
    std::vector<engine::Ref<engine::RectTransform>> unitRoots_;
    engine::Ref<engine::RectTransform> currentIcon_;
};

}
