#pragma once
#include "platform/SocialServiceUtility.h"

namespace Common {

// The game's own: it also keeps a saved game, enciphered, under the name of the app. Whatever can't begin is answered
// with no.
class SocialServiceUtilityAndroidTrevok : public SocialService::SocialServiceUtility {
public:
    SocialServiceUtilityAndroidTrevok() { clear(); }

    static std::string getKey(); // of the saved game
    static bool getApiClient();  // whether the platform keeps saved games

    bool login(Callback callback) override;
    void logout() override;
    bool updateAchievement(const std::string& id, double percent, Callback callback) override;
    void showAchievements() override;
    bool loginSaveLoad(Callback callback) override { return login(std::move(callback)); }
    bool save(const std::string& text, Callback callback) override;
    bool load(std::function<void(bool, const std::string&)> callback) override;

private:
    bool canSave() const;
    bool run(const std::function<bool()>& start);
};

}
