#pragma once
#include "app/OptionParameters.h"
#include "ui/windows/FullscreenWindow.h"
#include <array>

namespace BattleUI::Builder {
class Handler;
}
namespace TexClusterForImage {
class ManagerRoot;
}

// The window in which the player sets up the game.
namespace Common::OptionWin {

namespace ScrollHolder {
class ScrollHolder;
}

class Body : public FullscreenWindow::BodyBaseT<Body, engine::Unit> {
public:
    enum class Mode { All, Battle };
    // Bits of the option FolderId. Set means open; only the sandbox is closed by it.
    struct FolderId {
        enum Bit { OTHER = 1, SOUND = 2, GRAPHIC = 4, BATTLE = 8, HOME = 16, SUGGEST = 32, DIALOG = 64, SANDBOX = 128 };
    };
    using TexMngr = TexClusterForImage::ManagerRoot;
    using Action = std::function<void()>;
    using Reply = std::function<void(int value)>; // to the row; may be missing

    static FullscreenWindow::RootFrame* show(TexMngr* texMngr, Action onClose) {
        return show(texMngr, std::move(onClose), Mode::All);
    }
    static FullscreenWindow::RootFrame* showFromBattle(TexMngr* texMngr, Action onClose) {
        return show(texMngr, std::move(onClose), Mode::Battle);
    }
    static FullscreenWindow::RootFrame* show(TexMngr* texMngr, Action onClose, Mode mode);

    void onCloseBtn() override;
    void apply(); // what counts only when all is chosen; once
    void appPause(bool isPause) override;
    void fields(engine::Fields& f) override;

    class Catalogue; // screens/options/OptionCatalogue.h

private:
    using Options = Config::OptionParameters;
    static constexpr float WAIT_MIN_SEC_LOADING = 1; // an answer is seen to have come

    // What has to be made anew after a change.
    struct PreParams {
        std::array<Options::QualityType, 9> qualities;
        bool useDeviceResolution, useDeviceFrameRate, homePartySync, isAnalyzeNotification;
        int homeAvatarCapacity;
        static PreParams now();
        bool hasSameGraphics(const PreParams& other) const;
        bool hasSameHome(const PreParams& other) const;
    };

    void setup(TexMngr* texMngr, Mode mode);
    void createItems(float distance);
    void recreateItems(); // where the player is
    void onFolder(int id);
    void onFolderSandbox(int id);
    engine::RectTransform* dialogRoot() const;
    template <class Answer>
    void send(const engine::Stream<Answer>& call, std::function<void(const Answer& answer)> onAnswer);

    // --- rows that do more than to keep a value (OptionActions.cpp)
    void setIsBattleOperationAssistance(int value, const Reply& reply);
    void stopper(int value, const Reply& reply);
    void familySafetyLock(int value, const Reply& reply);
    void pushNotify(int value, const Reply& reply);
    void googlePlayLogin(int value, const Reply& reply);
    static int getBattleUICustomId();
    void setupBattleUICustom(int value, const Reply& reply);
    void syncFavoParty(int value, const Reply& reply);
    void goInstall();
    void acountSetting();
    void goTitile();
    void restorePurchase();
    void leave(const char* title, const char* question, std::function<void()> prepare);

    engine::Ref<ScrollHolder::ScrollHolder> holder_;
    engine::Ref<::UI::UIButtonEx> closeBtn_;
    engine::Ref<BattleUI::Builder::Handler> buiBuilder_;
    Mode mode_ = Mode::All;
    TexMngr* texMngr_ = nullptr; // the game's
    std::optional<PreParams> prePrm_;
    bool isCreateOptionItems_ = false; // so a return to the app makes them anew
    bool isApply_ = false;
    engine::Serial registPushNotificationDisposable_;
};

}
