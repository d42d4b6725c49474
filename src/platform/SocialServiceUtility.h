#pragma once
#include <functional>
#include <memory>
#include <string>

namespace SocialService {

// The platform's game service: sign-in, achievements, saved games. One operation at a time; every callback is optional.
// This one refuses saved games. Without a service on this machine, a sign-in is answered with no.
class SocialServiceUtility {
public:
    using Callback = std::function<void(bool)>;

    virtual ~SocialServiceUtility() = default;
    virtual bool login(Callback callback);
    virtual void logout();
    virtual bool updateAchievement(const std::string& id, double percent, Callback callback);
    virtual bool resetAchievements(Callback callback) { return refuse(callback); }
    virtual void showAchievements();
    virtual bool loginSaveLoad(Callback callback) { return refuse(callback); }
    virtual bool save(const std::string&, Callback callback) { return refuse(callback); }
    virtual bool load(std::function<void(bool, const std::string&)> callback);

    bool IsRunning() const { return isRunning_; }
    void IsRunning(bool running) { isRunning_ = running; }
    bool IsLogin() const { return isLogin_; }
    bool IsCloudSaveAvailable() const { return isCloudSaveAvailable_; }
    const std::string& SocialId() const { return socialId_; }
    void SocialId(const std::string& id) { socialId_ = id; }
    bool IsUnderAge() const { return isUnderAge_; }
    void IsUnderAge(bool underAge) { isUnderAge_ = underAge; }
    void clear() { isCloudSaveAvailable_ = isRunning_ = isLogin_ = false; }
    void reviewRequest(const std::string& appId);

protected:
    static bool refuse(const Callback& callback) {
        if (callback) callback(false);
        return false;
    }
    bool isRunning_ = false, isLogin_ = false, isCloudSaveAvailable_ = false, isUnderAge_ = false;
    std::string socialId_;
    std::shared_ptr<void> alive_ = std::make_shared<char>(); // an answer can come after a restart
};

class SocialServiceUtilityMock : public SocialServiceUtility {
public:
    bool login(Callback callback) override { return answer(callback); }
    bool updateAchievement(const std::string&, double, Callback callback) override { return answer(callback); }

private:
    static bool answer(const Callback& callback) {
        if (callback) callback(true);
        return true;
    }
};

}
