/*
 * Declares the viewer that dresses a figure in freely chosen parts and tries out her motions,
 * faces and skills. Picks in the lists lead to load(), which has the builder make her, and to
 * show(), which applies the switches kept here. The state of the tools lives in this class and not
 * in the figure, so it can be carried over when she is replaced. The member functions are spread
 * over two source files that share these fields.
 */
#pragma once
#include "avatar/ModelMode.h"
#include "debug/viewers/ModelViewer.h"

namespace Common::Avatar {
// A declaration is enough, as this header names the provider only through pointers and references.
class MirelAvatarProvider;
}

namespace Sandbox::MirelViewer {

// Held by shared_ptr, which may be declared for a type that is still incomplete.
class AvatarBuilderViewer;

// Any body with any gear, and all that she can do.
class AvatarViewer : public ViewerElem {
public:
    using Mode = Common::Avatar::AvatarModelMode;
    enum class ViewMode { Motion, Facial };
    // Runs from Idle through Begins, Enters and Loops back to Idle. It is public because the
    // tools' source file names it outside the class.
    enum class SpPhase { Idle, Begins, Enters, Loops };

    AvatarViewer();
    ~AvatarViewer() override;

    void setup(MirelViewer& parent) override;
    void update() override;
    void onGUI() override;
    void setActive(bool on) override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    using Provider = Common::Avatar::MirelAvatarProvider;
    using Names = std::vector<std::string>;
    // Also the index into lists_ and into the picks given to load(). Body parts must stay in front
    // and attachments behind, since load() takes everything from ShortWeapon on as an attachment.
    enum Chosen { Body, Arm, Leg, ShortWeapon, LongWeapon, SpSkill, ChosenCount };
    // The texts hold what is being typed, the numbers what was last read from it, so a half-typed
    // value can stay in its field.
    struct SPSkillPlayer {
        SpPhase phase = SpPhase::Idle;
        float timeCnt = 0, loopTime = 1;
        int index = 0;
        std::string indexText = "0", loopTimeText = "1.0";
    };

    Provider* her() const; // null while she comes
    void makeLists();
    void makeMotions();
    void load(const Names& chosen, const Names& accessories);
    void show(Provider& provider);
    void changeMode(Mode mode);
    void changeAnimationList();
    void playMotion(bool isTold);
    void chnageMode();

    void onGUIMotion();
    void showSwitches(Provider& provider);
    void showTrigger(Provider& provider, bool isArm, float y);
    void showSteps(Provider& provider);
    void showHomeTools(Provider& provider);
    void onGUIFacial();

    // AvatarViewerTools.cpp
    void showSpSkill(Provider& provider);
    void updateSpSkill();
    void showPersonality();
    void reloadAs(const std::string& personality);
    void showLookAt(Provider& provider);
    void showPhysics();

    engine::Ref<engine::Camera> facialCamera_;
    ViewMode viewMode_ = ViewMode::Motion;
    std::unique_ptr<List> lists_[ChosenCount], animView_, faceAnimView_;
    std::unique_ptr<GUIMultiSelectScrollWindow> accessoryListView_;
    std::unique_ptr<GUISelectScrollWindow<Mode>> avatarModeView_;
    GUIScrollWindow logView_{{1100, 10, 140, 500}, "ログ"};
    std::map<Mode, std::vector<NamedElem>> animStates_;
    std::shared_ptr<AvatarBuilderViewer> builder_;
    engine::BehaviourSubject<engine::Unit> homePersonalObs_; // she is loaded anew
    // Assigning a new subscription replaces the one before, which changeAnimationList() relies on
    // whenever it rebuilds its lists.
    engine::Serial modeChange_, reload_, animChange_, faceChange_;
    // Stays Invalid until the mode list has told its value to changeMode().
    Mode currentMode_ = Mode::Invalid;

    struct {
        bool shortWeapon = true, longWeapon = true, accessory = true, spSkill = false, vernier = true;
    } isShown_;
    bool isTriggerOpen_[2] = {}; // legs, arms
    bool enableFaceAnim_ = false, enableLookAt_ = false, enablePhys_ = false, animFlamePlaying_ = false;
    float cheekValue_ = 0, animFlameProgress_ = 0; // 0 to 100
    std::string lipSyncMsg_ = "text", lipSyncTime_ = "1", lipSyncTargetName_ = "mouth_paku2", personal_ = "001";
    SPSkillPlayer spSkill_;
};

}
