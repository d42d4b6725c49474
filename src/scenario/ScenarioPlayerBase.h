#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"
#include "script/ConstValue.h"
#include "ui/covers/LoadingEffect.h"

namespace Common::FennicScript {
class MirelFennicPlayerWrapper;
}
namespace FunctionUtil {
class FunctionBinder;
}
namespace TexClusterForImage {
class ManagerRoot;
}
namespace UserData {
class Chara;
}

namespace Scenario {

class ScenarioPlayer;

// What a caller hands over for functions of his own.
struct OptionParam {
    virtual ~OptionParam() = default;
};

// Plays scripts that others ask for, one at a time. Of several requests in a frame the newest is played, and one that
// comes during a play ends that first. Whatever becomes of a request, its `onFinish` is called once.
class ScenarioPlayerBase : public ComponentEx {
public:
    using Binder = std::function<void(FunctionUtil::FunctionBinder&)>;

    struct Request {
        std::string scriptId = {};
        std::string labelId = {}; // where it begins; the script asks for it
        std::function<void()> onFinish = {};
        bool isFade = false;                                   // covers the screen while it is set up
        bool noFadeOut = false;                                // and leaves it covered at the end
        bool isFrameVisible = false;                           // the pages stay
        TexClusterForImage::ManagerRoot* texManager = nullptr; // null: the game's
        Binder additionalBinder = {};
        engine::Ref<engine::Object> layouterParent = {};
        engine::Ref<ScenarioPlayer> parent = {}; // whose figures, objects and nodes it uses, too
        Fennic::ConstValues constValue = {};
        bool isComeback = false; // music, header and pages are afterwards as before
        base::Hash tipsId = {};
        bool withForce9x16 = false;
        std::shared_ptr<Scenario::OptionParam> optionParam = {};
        std::shared_ptr<UserData::Chara> character = {}; // of whom the script speaks until it chooses somebody
    };

    ScenarioPlayerBase();
    ~ScenarioPlayerBase() override;

    void request(Request request);
    void stop(bool isForceClose); // forced: it is over when this returns
    void stopAndRequestClear(bool isForceClose);
    void stopAndRestart();
    void forceClose();
    void cacheClear() { isUseCache_ = false; } // the next script is loaded anew
    virtual void pause() { isUpdate_ = false; }
    virtual void resume() { isUpdate_ = true; }

    bool IsPlaying() const { return current_ || !scriptRequest_.empty(); }
    engine::Reactive<bool> IsPlayingAsObservable{false};
    const std::string& CurrentScriptId() const; // of the present or the last one
    Scenario::OptionParam* OptionParam() const { return request_ ? request_->optionParam.get() : nullptr; }

    // Functions that come and go while a script runs.
    void addBindFunction(const std::string& bindName, const FunctionUtil::FunctionBinder& binder);
    void removeBindFunction(const std::string& bindName);

    // All that its scripts can call. The packer asks for it, too, of a player that never plays.
    virtual void bind(FunctionUtil::FunctionBinder& binder) = 0;

    void created() override;
    void eachUpdate() override;
    void destroyed() override { stop(true); } // what the script waits for would keep all this

protected:
    using LoadEffect = std::shared_ptr<Common::LoadingEffect::Handle>;

    virtual engine::Routine renderMessage(std::string message) = 0;
    virtual engine::Transform* RootTransform() const;
    virtual engine::Routine open();
    virtual engine::Routine close(bool forceClose); // a forced one waits for nothing
    virtual bool scriptUpdate();
    virtual void unloadResources() {}
    virtual LoadEffect onLoadEffect() { return nullptr; }
    bool isOpen() const { return request_ && !isClosed_; } // its end hasn't been told yet

    std::shared_ptr<Request> request_; // the present one, also after its end
    bool isUpdate_ = true;

private:
    engine::Routine play(std::shared_ptr<Request> request);
    engine::Routine loadScript();

    std::vector<std::shared_ptr<Request>> scriptRequest_;
    std::unique_ptr<Common::FennicScript::MirelFennicPlayerWrapper> fennicPlayer_;
    bool stopRequest_ = false, isUseCache_ = false;
    bool isClosed_ = true; // the present request's end has been told
    engine::Routine current_;
};

}
