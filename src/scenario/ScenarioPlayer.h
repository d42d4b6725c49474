#pragma once
#include "scenario/MessageSetting.h"
#include "scenario/NodeActions.h"
#include "scenario/ScenarioPlayerBase.h"
#include "scenario/view/Character.h"
#include "sound/MirelVoicePlayer.h"
#include "ui/input/FingerInput.h"

class ScrArg;
namespace Container {
template <class T>
class GameObjPool;
}
namespace PageCommon {
class TheaterStage;
}
namespace Script {
class CommandSelector;
}
namespace UI {
class UIGraphicPointerInsideChecker;
}
namespace UserData {
class Chara;
}

namespace Scenario {

class EffectiveText;
class EmotionAttitudeControl;
class MessageWindow;
class MirelLayoutComponents;
class ScenarioLog;

// Plays the scenes of story, home and quests: figures, objects and cameras on a stage, lines in balloons, choices. What
// scripts call is bound in ScriptFunctions, a file for each concern. A scene that another one plays sees that one's
// figures, objects and nodes before its own.
class ScenarioPlayer : public ScenarioPlayerBase {
public:
    using ObjType = Character::AnyObject::ObjType;
    using Avatars = base::OrderedMap<base::Hash, std::shared_ptr<Character::Avatar>>;
    using Objects = base::OrderedMap<base::Hash, std::shared_ptr<Character::AnyObject>>;
    using Vectors = std::vector<engine::Vector3>;
    using VoiceAsset = Sound::MirelVoicePlayer::AssetType;
    using Ended = std::function<void()>;

    static constexpr float AUTO_PLAY_MIN_SEC = 2; // so long is held until the next page comes

    ScenarioPlayer();
    ~ScenarioPlayer() override;

    void skip(); // the scene is over, and the screen is covered until the pages are back
    void awaitGame(bool isAwaited) { isGameAwaited_ = isAwaited; } // until it has been played
    bool HasLeftGame() const { return hasLeftGame_; }              // the last scene was skipped before that
    bool HasSkipped() const { return hasSkipped_; }                // the last scene
    bool takeKeyClick() { return isKeyClick() && takeClick(); }    // a key that turns pages, for a game in the scene
    void openLog();
    void closeLog();
    const InputSystem::FingerInput& FingerInput() const { return fingerInput_; }
    PageCommon::TheaterStage* TheaterStage() const { return theater_.stage; }
    Scenario::MessageSetting& MessageSetting() { return *messageSetting_; }
    MirelLayoutComponents* Layouter() const { return layout_.cmpt; }
    TexClusterForImage::ManagerRoot* TexManager() const;

    // --- nodes, and what scripts name by their handles. Null: there is none
    engine::Object* findNode(base::Hash name) const;
    static engine::Object* leafOf(engine::Object* node); // where things stand that follow the node
    engine::Object* findLeaf(base::Hash name) const { return leafOf(findNode(name)); }
    engine::Object* findRootSystem(const std::string& name) const;
    void addNode(engine::Object* node); // whoever has the name already keeps it
    void remNode(base::Hash name) { nodeMap_.erase(name); }
    std::shared_ptr<Character::Avatar> getLinkedAvatarModels(base::Hash handle) const;
    std::shared_ptr<Character::AnyObject> getLinkedOtherModels(base::Hash handle) const;
    template <class T>
    T* getLinkedComponent(base::Hash handle) const {
        const auto found = getLinkedOtherModels(handle);
        return found && found->Obj ? found->Obj->template get<T>() : nullptr;
    }
    const Vectors* getLinkedVariationList(base::Hash id) const;
    void setLinkedVariationList(base::Hash id, engine::Vector3 vector, bool isClear);
    void playNodeTransform(base::Hash node, const NodeActions::Way& way, Ended ended = {}); // along its vectors

    struct ObjectRequest {
        base::Hash handle = {};
        std::string templateName = {}; // or a row of "scenario_parts"
        base::Hash node = {};
        std::string nodeName = {}, rootName = {}; // under a root it becomes a node itself
        ObjType type = ObjType::None;
        std::function<void(engine::Object& made)> created = {};
        Ended over = {}; // also where it couldn't be made
    };
    void createObjectBase(ObjectRequest request);
    void destroyObject(base::Hash handle);
    bool isLoading() const; // anything that was asked for without waiting

    // --- lines
    EffectiveText* openMessageWindow(const Scenario::MessageSetting& setting, bool isCurrent, base::Hash id = {});
    void closeMsgWin();
    void closeMsgWin(base::Hash id);
    void closeStrayMsgWin();
    static engine::Routine waitSec(float sec, std::function<void(float rate)> onNext);
    std::string shownText(const std::string& text, const Scenario::MessageSetting& setting) const;
    struct NextMarks {                 // at the end of a text
        std::function<bool()> isReady; // it stands written
        std::function<void(bool isShown, bool isAuto)> show;
        std::function<void(float rate)> progress;
    };
    engine::Routine waitForReader(NextMarks marks);

    // --- figures
    virtual bool playAvatarAnim(base::Hash handle, base::Hash state, float transDuration, float normalizedTime);
    void playAvatarLipSync(base::Hash handle, const std::string& msg, bool isFullVoice, float speed);
    void playAvatarEmotion(base::Hash handle, base::Hash emotion);
    void setAvatarCheek(base::Hash handle, float rate);
    void setAvatarFace(base::Hash handle, const std::string& faceId, float transDuration, float normalizedTime);
    void stopAvatarFace(base::Hash handle, float transDuration);
    void setAllAvatarPhysics(bool isEnabled);
    virtual std::shared_ptr<Character::Avatar> addAnimStateLoading(base::Hash handle);
    virtual void createAvatarAsync(base::Hash handle, base::Hash charaBaseId, base::Hash costumeId,
                                   base::Hash parentNodeId, base::Hash nodeId);
    virtual void loadVoiceAsync(base::Hash id);
    virtual void removeVoice(base::Hash id);
    void loadVoice(base::Hash owner, std::function<void()> over);

    void eachUpdate() override;
    void eachLateUpdate() override;
    void destroyed() override;
    void pause() override;
    void resume() override;

protected:
    friend struct ScriptFunctions;
    using Setting = std::shared_ptr<Scenario::MessageSetting>;

    // --- what differs from player to player
    virtual std::optional<bool> VexilHeaderVisOverride() const { return false; } // none: it stays as it is
    virtual VoiceAsset VoiceAssetType() const { return VoiceAsset::Scenario; }
    virtual bool ReopenMessage() const { return true; } // each line opens its window anew
    virtual engine::Transform* StageParent() const { return nullptr; }
    virtual engine::Routine closeFadeOut(bool forceClose);
    virtual void closeData();
    virtual engine::Routine closeComeback(bool forceClose);
    virtual void destroyModels();
    virtual bool isClick();
    bool isKeyClick() const;
    bool takeClick(); // each tap ends one wait
    virtual bool isHold() const;
    virtual void onTaped();
    virtual void onHold() {}
    virtual bool isAutoPlayNext(engine::Routine& holdWait, bool isAuto) const;
    virtual engine::Routine processNextWait();
    virtual engine::Routine renderMessageWindow(engine::Ref<EffectiveText> text, std::string message, Setting setting,
                                                engine::Ref<EffectiveText> body);
    virtual void mwReset(Scenario::MessageSetting& setting);

    // --- functions of scripts that players replace
    virtual void setLoadEffectEnabled(const ScrArg& enabled);
    virtual engine::Routine showSelectCommand();
    virtual engine::Routine createStage(ScrArg name);
    virtual engine::Routine createLayouter(ScrArg name);
    virtual engine::Routine createAvatar(ScrArg handle, ScrArg charaBaseId, ScrArg costumeId, ScrArg node);
    virtual void playAvatarEmotion(const ScrArg& handle, const ScrArg& emotion);
    virtual void createEffectiveStageAsync(const ScrArg& handle, const ScrArg& templateName, const ScrArg& node,
                                           const ScrArg& cameraNode);
    virtual void addIgnoreRandomCharaData(const ScrArg& id);
    virtual const ScrArg* playVoice(const ScrArg& id, const ScrArg& voiceId);

    void bind(FunctionUtil::FunctionBinder& binder) override;
    engine::Routine open() override;
    engine::Routine close(bool forceClose) override;
    LoadEffect onLoadEffect() override;
    engine::Routine renderMessage(std::string message) override;

    void playLoadEffect(bool isEnabled, Common::LoadingEffect::Type type);
    void setupLayoutComponent();
    void setupStage();
    void resetLayouter();
    void resetModelList();
    ScenarioPlayer* linkedParent() const { return request_ ? request_->parent.get() : nullptr; }
    bool isLogShown() const;
    void setupWindow(MessageWindow& window);
    engine::Transform* headOfSpeaker(const Scenario::MessageSetting& line) const; // null: she isn't there
    bool speak(const Scenario::MessageSetting& setting, VoiceAsset type);         // whether one hears it
    void stopLineVoices();
    void addLog(const std::string& message, const WindowSetting& setting, bool isMessage);
    void apply(const Scenario::MessageSetting::Animation& change);
    void apply(const Scenario::MessageSetting::Emotion& change);
    void apply(const Scenario::MessageSetting::IconNoize& change);
    void apply(const Scenario::MessageSetting::AvatarCheek& change);
    void apply(const Scenario::MessageSetting::AvatarFace& change);
    // The first change of the list whose time has come. One for nobody holds back those behind it.
    template <class T>
    void applyDue(std::vector<T>& changes, float t) {
        if (changes.empty() || changes.front().StartSec > t) return;
        if constexpr (requires { changes.front().Handle; })
            if (!changes.front().Handle.value) return;
        const T due = changes.front();
        changes.erase(changes.begin());
        apply(due);
    }

    // Which characters a script has chosen to speak of.
    struct ScriptTmpInfo {
        std::string focusHandleId;
        std::shared_ptr<UserData::Chara> character;
        std::vector<base::Hash> ignoreActIdList;
    };
    ScriptTmpInfo& getLinkedTmpInfo(); // the outermost scene's

    struct Layout {
        engine::Ref<MirelLayoutComponents> cmpt;
        base::OrderedMap<std::string, int> mwCloneCount; // copies that the next layout gets of its windows
        engine::Serial disp;

        void update();
        void destroy();
    } layout_;
    struct Theater {
        base::Hash stageName, stageId;
        engine::Ref<PageCommon::TheaterStage> stage;
        engine::Serial disp;

        void deactivate(); // it stays for the next scene
        void destroy();
    } theater_;

    // Where taps lead on.
    struct InputChecker {
        bool active = true;
        base::OrderedMap<base::Hash, engine::Ref<::UI::UIGraphicPointerInsideChecker>> map_;
        bool IsInput() const;
    } inputChecker_;

    // Marks above heads, some of each kind that scripts have asked for.
    struct Emotion {
        static constexpr int CAP = 4;
        using Pool = Container::GameObjPool<EmotionAttitudeControl>;
        std::vector<base::Hash> requestList;
        engine::Serial disp;
        base::OrderedMap<base::Hash, std::shared_ptr<Pool>> poolList_;

        engine::Stream<engine::Unit> createPool(engine::Transform* parent);
        void play(base::Hash id, engine::Transform* parent, PageCommon::TheaterStage* stage);
        void lateUpdate();
        void destroy();
    } emotion_;

    std::shared_ptr<Common::LoadingEffect::Handle> loadHdl_; // that the script has switched on
    engine::Ref<MessageWindow> curMsgWindow_;
    Setting messageSetting_ = std::make_shared<Scenario::MessageSetting>();
    engine::Ref<::Script::CommandSelector> commandSelector_;
    std::vector<LogData> logList_;
    engine::Ref<ScenarioLog> log_;
    Avatars avatarModels_;
    Objects otherModels_;
    std::unordered_map<base::Hash, engine::Ref<engine::Object>> nodeMap_;
    std::unordered_map<base::Hash, Vectors> variationList_;
    NodeActions actions_;
    ScriptTmpInfo tmpInfo_;

    using Slots = std::unordered_map<base::Hash, engine::Serial>; // an empty one isn't waited for
    Slots lipsyncDisp_, texLoadHandle_;
    struct VoiceLoad : engine::Serial {
        using engine::Serial::operator=;
        void release(); // asks no table: after a restart there is none any more
        std::string sheet;
    };
    std::unordered_map<base::Hash, VoiceLoad> voiceLoadHandle_;
    engine::Serial movieDisp_, postEffectDisp_, loadBGMDisp_;
    std::vector<std::string> loadBGMList_;
    std::vector<int> voiceHashList_, seHashList_, seIgnoreHashList_; // the last outlive the scene

    struct Before { // what a comeback restores
        std::optional<std::string> bgm;
        std::optional<bool> isHeaderVisible, is9x16;
    } before_;
    InputSystem::FingerInput fingerInput_{false};
    bool isClickTaken_ = false; // this frame's
    bool isSkip_ = false, tapSkipEnabled_ = false, isGameAwaited_ = false, hasLeftGame_ = false, hasSkipped_ = false;
};

}
