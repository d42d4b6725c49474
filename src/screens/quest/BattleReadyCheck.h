#pragma once
#include "engine/Ref.h"
#include <functional>
#include <memory>
#include <vector>

namespace engine {
class RectTransform;
}
namespace Sub::UI::SimpleWindow {
class SimpleWindow;
}
namespace UserData {
class Chara;
class Unit;
}

namespace Pages::Frame::QuestTop {

// Whether there is room for what a battle can bring, and whether everybody can carry what she wears.
//
//     auto result = BattleReadyCheck::evaluate(units);
//     if (result.isReady) return result.tryShowToast(), begin();
//     result.requestErrorWindow(begin, nullptr);
class BattleReadyCheck {
public:
    using Action = std::function<void()>;
    using Unit = std::shared_ptr<UserData::Unit>;
    using Units = std::vector<Unit>;

    // As it was at that moment.
    class Result {
    public:
        Result() = default;
        Result(bool isReadyUnitCost, bool isReadyCubeCapOver, bool isReadyArmCapOver, bool isReadyMemocaCapOver,
               bool isReadyGECapOver);

        bool isReady = true; // nothing has to be asked
        bool errorUnitCostOver = false, errorCubeCapOver = false, errorArmCapOver = false, errorMemocaCapOver = false,
             errorGECapOver = false; // the last one: gold or energy

        // Asks whether to begin all the same; with too many pieces of gear one can't. Without a parent it opens over
        // the present page.
        void requestErrorWindow(Action onIgnore, Action onClose, engine::RectTransform* parent = nullptr);
        void tryShowToast() const; // tells what the player doesn't want to be asked about
        void Dispose();            // closes the window

    private:
        engine::Ref<Sub::UI::SimpleWindow::SimpleWindow> hdl_;
    };

    static Result evaluate(); // without a party
    static Result evaluate(const Units& units);
    static Result evaluate(const Unit& unit);
    static Result evaluateHexSkip();

    static bool isReadyCube();
    static bool isReadyArmament();
    static bool isReadyGE();
    static bool isReadyMemoca();
    static bool isReadyUnitCost(const Unit& unit);
    static bool isReadyUnitCost(const Units& units);
    static int calcTotalCost(const UserData::Chara* chara); // of her four pieces
};

// Tells that a stage needs a newer version of the game. `action` follows, whichever way the player closes it.
class PlayableCheck {
public:
    static void openErrorWin(std::function<void()> action, engine::RectTransform* parent = nullptr);
};

}
