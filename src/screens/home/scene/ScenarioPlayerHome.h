#pragma once
#include "scenario/ScenarioPlayer.h"
#include "scenario/stage/TheaterStage.h"
#include "screens/home/scene/Gimmick.h"
#include "screens/home/scene/HomeCtrl.h"
#include "screens/home/scene/NodeInfo.h"
#include "screens/home/scene/TouchCollision.h"

namespace Pages::Frame::HomeTop {
class MainPage;
}
namespace Scenario::Home {
class BannerManager;
class CollaboNodeManager;
class HomeStageManager;
}

namespace Scenario {

// Plays the scripts of home, and keeps what they speak of: the places with their characters, who is in front, what the
// player has touched. One instance plays the page's script, another one that of the stage, and both see the state of
// the first. `docs/home.md` tells how to write such scripts.
class ScenarioPlayerHome : public ScenarioPlayer {
public:
    enum class EventId {
        Invelid = 0, // none
        Exit = 1,
        InvelidTap = 2, // beside everything
        HomeTap0 = 2000,
        HomeTap1 = 2001,
        HomeTap2 = 2002,
        CharaSwitch = 3000, // on another character
        CharaChange = 3001,
        DressTap0 = 4000,
        DressTap1 = 4001,
        DressTap2 = 4002,
        Present0 = 5000,
        Present1 = 5001,
        Present2 = 5002,
        PutonDress = 6000,
        Focus0 = 7000, // a character has come to the front: at home, while another one spoke, to be dressed
        Focus1 = 7001,
        Focus2 = 7002,
        BannerTap = 8000,
        BannerTapGacha = 8001,
        BannerTapEventQuest = 8002,
        BannerTapInfo = 8003
    };
    using NodeInfo = Home::NodeInfo;
    using HomeCtrl = AvatarAnimCtrl::HomeCtrl;
    using Ids = std::vector<base::Hash>;
    using Names = std::vector<std::string>;

    ScenarioPlayerHome();
    ~ScenarioPlayerHome() override;

    // --- whose it is
    void setManager(Home::HomeStageManager* manager);
    void setStagePlayer(ScenarioPlayerHome* player) { stagePlayer_ = player; }
    void setHomeTopPage(Pages::Frame::HomeTop::MainPage* page, bool isDresserView);
    void resetHomeTopPage() { homeTopPage_ = nullptr; }
    ScenarioPlayer* Player() const; // of the scenes of the character in front
    ScenarioPlayer* HomeGame() const;

    // --- the page
    const Avatars& AvatarModels() const { return avatarModels_; }
    std::optional<Ids> UnreadScenarioActress() const;
    void curtainCtrl(bool open);
    bool transPage(const std::string& page); // false: it needs a character in front, and there is none
    void changeBanner(base::Hash bannerId);  // on the stage; 0: none
    void setupStageScript(const std::string& scriptName, engine::Object* layoutParent, ScenarioPlayerHome* parent);

    // --- events
    void touch(); // once a frame
    void setEvent(EventId event);
    void setFocusEvent(EventId event);                                // unless another one is kept for her
    void setOverrideFocusEvent(base::Hash exActressId, EventId mood); // for the next time that she comes to the front
    void setScriptEventEnabled(bool enabled) { scriptEventEnabled_ = enabled; }
    bool isScriptEventEnabled() const;
    bool isAllowOperation() const; // she is there, and nobody changes her

    // --- who is in front
    HomeCtrl* FocusAvatarCtrl() const { return focusAvatarCtrl_.get(); }
    Common::Avatar::AvatarBuilder* getFocusAvatar() const;
    base::Hash getFocusAvatarHandle() const;
    base::Hash getFocusCbaseId() const;
    std::optional<NodeInfo::Party> getFocusParty() const;
    const NodeInfo* getLinkedFocusNodeInfo() const { return root().focusNodeInfo_; }
    const std::vector<std::unique_ptr<NodeInfo>>& getLinkedNodeInfo() const { return root().nodeInfolList_; }
    int getLinkedDressBeforeFocusIdx() const { return root().dressBeforeFocusIdx_; }
    void transFocusAvatarMotion(HomeCtrl::Motion motion);
    void switchFocus(const NodeInfo& target);
    void switchNodeInfo(); // to whom the player has touched
    void focusNodeInfo(int index);
    void resetCameraCtrl();
    void resetNodeCache();       // nobody stands anywhere any more
    bool IsOtherCamMode = false; // a script has chosen a camera

    // --- characters
    void setupHomeAvatar(int idx, int partyIdx, int partySlot);
    static std::shared_ptr<UserData::Chara> getCharaDataFromParty(UserData::PlayerParty::Mode mode, int idx, int slot);
    std::shared_ptr<UserData::Chara> getRandomCharaData() const; // who isn't there yet
    void setAvatarLookAtCamera(base::Hash handle, bool enabled);
    bool isDiscrepancyParty() const; // others stand here than in the first party

    // --- the dresser
    void openDresserView();
    void closeDresserView();
    bool isDresserView() const;
    // Makes the new look beside the old one, which stays until `switchDresserAvatar`. False: she looks like that
    // already. A look that can't be made is given up, and calls back, too.
    struct Look {
        base::Hash charaBaseId, costumeId;
        Ids attachments;
    };
    bool createDresserAvatar(Look look, std::function<void()> onCreated, float delaySec);
    void switchDresserAvatar();
    const NodeInfo* getOverlapNI() const; // another place with the same actress
    void adjustNodeCreateAvatar();
    void adjustNodeUpdateCache();

    bool playAvatarAnim(base::Hash handle, base::Hash state, float transDuration, float normalizedTime) override;
    std::shared_ptr<Character::Avatar> addAnimStateLoading(base::Hash handle) override;
    void createAvatarAsync(base::Hash handle, base::Hash charaBaseId, base::Hash costumeId, base::Hash parentNodeId,
                           base::Hash nodeId) override;
    void bind(FunctionUtil::FunctionBinder& binder) override;
    void eachUpdate() override;

protected:
    std::optional<bool> VexilHeaderVisOverride() const override { return std::nullopt; }
    VoiceAsset VoiceAssetType() const override { return VoiceAsset::Home; }
    LoadEffect onLoadEffect() override { return nullptr; }
    void unloadResources() override;
    engine::Routine open() override;
    engine::Routine close(bool forceClose) override;
    void destroyModels() override;
    engine::Routine createStage(ScrArg name) override;

private:
    friend struct HomeFunctions;
    using TouchType = Home::TouchCollisionProvider::Type;

    ScenarioPlayerHome* homeParent() const; // who has started the present script; or null
    ScenarioPlayerHome& root() { return const_cast<ScenarioPlayerHome&>(std::as_const(*this).root()); }
    const ScenarioPlayerHome& root() const;
    void reportLinked() const;
    void takeStage(PageCommon::TheaterStage* stage);
    template <class T>
    T* onStage() const {
        return theater_.stage ? theater_.stage->template get<T>() : nullptr;
    }
    void evalCollaboration();

    NodeInfo* currentPlace() const; // the one in front, or where she stood before she was dressed
    NodeInfo* dresser() const;
    std::vector<NodeInfo*> otherPlaces(bool homeOnly) const;
    NodeInfo* placeOf(base::Hash avatarHandle) const;
    TouchType touchTypeOf(const NodeInfo& place) const;
    void focusCtrlFor(base::Hash avatarHandle);

    struct AvatarParts {
        Names states;
        Look look;
        base::Hash parentNodeId, nodeId;
    };
    void creteAvatarCore(base::Hash handle, const AvatarParts& parts);
    void createAvatarColliderAsync(const NodeInfo& place, const NodeInfo::ColliderCache& collider);
    void bindCollider(engine::Object& made, int homeInfoIdx);
    void fadeIn(base::Hash handle);
    void fadeNeighbours();

    void transHome2Dresser(base::Hash avatarHandle, base::Hash preNode, base::Hash nextNode);
    void setAvatarActive(bool active, int ignoreIdx, bool ignoreDress);
    engine::Stream<engine::Unit> makeDresserAvatar(Look look);
    void giveUpDresserAvatar();
    void modifyParty();
    void updateDressPreCache(bool checkOverlap);
    std::shared_ptr<UserData::Chara> ownedOrReport(base::Hash cbaseId) const;

    Names avatarAnimStateList_; // of whoever is made next
    std::unordered_map<base::Hash, EventId> actressMood_;
    std::vector<std::unique_ptr<NodeInfo>> nodeInfolList_;
    NodeInfo* focusNodeInfo_ = nullptr; // one of them
    std::shared_ptr<NodeInfo::AvatarCache> dressPreCache_,
        dressOldCache_; // before the dresser; before the present change
    EventId eventId_ = EventId::Invelid;
    std::optional<Home::TouchCollision::Information> switchTarget_;
    bool linkReady_ = false, scriptEventEnabled_ = true, pageEventEnabled_ = true;
    engine::Ref<Home::HomeStageManager> manager_;
    engine::Ref<ScenarioPlayerHome> stagePlayer_;
    engine::Ref<Pages::Frame::HomeTop::MainPage> homeTopPage_;
    int dressBeforeFocusIdx_ = 0;
    std::shared_ptr<Character::Avatar> dressPreAvatar_, dressNewAvatar_;
    bool isDresserView_ = false;
    std::unique_ptr<HomeCtrl> focusAvatarCtrl_;
    Home::Gimmick gimmick_;
    engine::Ref<Home::CollaboNodeManager> collaboNM_;
    bool checkAvatarInMotion_ = true; // scripts don't move her while her face does something
    engine::Ref<Home::BannerManager> bannerManager_;
    base::Hash bannerId_;
};
ENUM_NAMES(ScenarioPlayerHome::EventId, {"Invelid", 0}, {"Exit", 1}, {"InvelidTap", 2}, {"HomeTap0", 2000},
           {"HomeTap1", 2001}, {"HomeTap2", 2002}, {"CharaSwitch", 3000}, {"CharaChange", 3001}, {"DressTap0", 4000},
           {"DressTap1", 4001}, {"DressTap2", 4002}, {"Present0", 5000}, {"Present1", 5001}, {"Present2", 5002},
           {"PutonDress", 6000}, {"Focus0", 7000}, {"Focus1", 7001}, {"Focus2", 7002}, {"BannerTap", 8000},
           {"BannerTapGacha", 8001}, {"BannerTapEventQuest", 8002}, {"BannerTapInfo", 8003})

}
