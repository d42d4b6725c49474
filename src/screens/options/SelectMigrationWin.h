#pragma once
#include "platform/CloudSaveData.h"
#include "ui/covers/LoadingMark.h"
#include "ui/windows/FullscreenWindow.h"

// How the account goes to another device: with the platform's saved game, or with a number.
namespace Common::SelectMigrationWin {

class Body : public FullscreenWindow::BodyBaseT<Body, engine::Unit> {
public:
    static FullscreenWindow::RootFrame* show(std::function<void(Body* body)> onClose);

    void fields(engine::Fields& f) override;

private:
    using LoadResult = Network::CloudSaveData::LoadResult;
    using SaveResult = Network::CloudSaveData::SaveResult;

    void setup();
    void tell(const std::string& title, const char* key, bool closesWindow);
    engine::RectTransform* dialogRoot() const; // dialogs cover the whole window
    void connecting(bool on);

    // --- the platform's saved game, one step after the other
    void onPlatformAccount();
    void dataCheckProcess();
    void onSignedIn(bool isSignedIn);
    void onChecked(LoadResult result);
    void askOverwrite(const char* key);
    void saveProcess();
    void onSaved(SaveResult result);

    engine::Ref<engine::RectTransform> infoBlockRect_;
    engine::Ref<::UI::UITextEx> infoLabel_, platformHelpLabel_, codeHelpLabel_;
    engine::Ref<::UI::UIButtonEx> platformAccountBtn_, codeBtn_;
    LoadingMarkPtr loadHandle_;
    std::string successTitle_, errorTitle_;
};

}
