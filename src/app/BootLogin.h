#pragma once
#include "engine/Math.h"
#include "engine/Stream.h"

namespace Boot {

// Starts the client: the stored settings, the server environment, then the login. A release does so by itself; other
// builds stop at a panel for developers.
class Login : public std::enable_shared_from_this<Login> {
public:
    using ErrorNotifer = std::function<void(const std::string& address, const std::string& error)>;
    using Observer = engine::Observer<bool>;

    virtual ~Login() = default;

    // `booting` runs before the environment is chosen, and may be empty.
    void process(std::function<void(bool)> callback, engine::Routine booting, bool isAuto);
    virtual void login(Observer observer, const std::string& debugLoginId);
    void setErrorNotifer(ErrorNotifer notifer) { errorNotifer_ = std::move(notifer); }

    bool IsRunnning = false;
    std::string Rev;
    std::string Ver;
    std::string DebugLoginId;

    Login();

private:
    using BootingPtr = std::shared_ptr<engine::Routine>;
    engine::Routine running(bool isAuto, BootingPtr booting, Observer observer);

    // The panel. Each part answers whether a login was started.
    bool onGUIImpl(Observer observer);
    void onGUIInfo(engine::Rect place);
    bool onLoginGUI(engine::Rect place, Observer observer);
    void onCoreSettingGUI(engine::Rect place);

    ErrorNotifer errorNotifer_;
    bool isInstallerRunnning_ = false;
    int64_t progress_ = 0;
    int languageSelectIndex_ = 0;
    bool showDebugMenu_ = true;
    engine::Vector2 loginScroll_, settingScroll_, languageScroll_;
};

}
