/*
 * Shows one figure put together from the parts, weapons and accessories picked in on-screen lists,
 * and plays motions, faces and skills on it. setup() fills the lists from tables and joins their
 * change streams into one that calls load() once it has been quiet for 5 frames; the builder then
 * makes the figure and show() applies the kept switches to her. From then on the GUI reaches her
 * through her(), which gives null until a load has ended with a usable figure. The mode decides
 * which motions are listed, the frame rate and which provider calls are used.
 */
#include "debug/viewers/AvatarViewer.h"
#include "app/Configs.h"
#include "avatar/AttachmentParts.h"
#include "avatar/MirelAvatar.h"
#include "avatar/MirelAvatarProvider.h"
#include "avatar/WeaponPartsSyncAnimController.h"
#include "base/Convert.h"
#include "base/Format.h"
#include "core/animation/AnimatorExtension.h"
#include "debug/viewers/AnimationRuleEditor.h"
#include "debug/viewers/AvatarBuilderViewer.h"
#include "debug/viewers/ModelSetting.h"
#include "debug/viewers/ViewerTables.h"
#include "engine/Time.h"

COMPONENT(Sandbox::MirelViewer::AvatarViewer)

namespace Sandbox::MirelViewer {

using Common::Avatar::MirelAvatar;
using engine::Gui, engine::Rect;
using Elements = std::vector<NamedElem>;

AvatarViewer::AvatarViewer() = default;
AvatarViewer::~AvatarViewer() = default;

void AvatarViewer::fields(engine::Fields& f) {
    ViewerElem::fields(f);
    f("facialCamera_", facialCamera_);
}

// Ask again each time and check for null, since a reload brings another figure. A provider without
// a body animator counts as none, which is why callers use BodyAnimator() without a check of their
// own.
AvatarViewer::Provider* AvatarViewer::her() const {
    Provider* provider = loading_ || !builder_ ? nullptr : builder_->AvatarProvider();
    return provider && provider->BodyAnimator() ? provider : nullptr;
}

// --- lists

void AvatarViewer::makeLists() {
    // Rows of both tables are merged, so a list finds its entries by category whichever table
    // holds them. A category without rows gives an empty list through operator[].
    std::map<std::string, Elements> all; // by category
    for (const char* table : {"avatarAttachment", "avatarParts"})
        for (const auto& [id, row] : ViewerTables::read(table)) all[row.category].emplace_back(id, row.name);
    // The order must stay that of Chosen: lists_[i] is filled from lists[i], and load() reads the
    // picks back as chosen[Body], chosen[Arm] and so on.
    const struct {
        Rect place;
        const char *title, *category;
    } lists[] = {{{10, 95, 180, 200}, "ボディ", "1"},
                 {{10, 305, 180, 200}, "上半身", "2"},
                 {{10, 515, 180, 200}, "下半身", "3"},
                 {{350, 10, 140, 200}, "近距離武器", "shortWeapon"},
                 {{500, 10, 140, 200}, "遠距離武器", "longWeapon"},
                 {{800, 10, 140, 200}, "SPスキル", "spSkill"}};
    for (int i = 0; i < ChosenCount; ++i) {
        lists_[i] = list(lists[i].place, lists[i].title, all[lists[i].category]);
        guiCollider_.add(lists[i].title, lists[i].place);
    }
    const Rect accessories{650, 10, 140, 200}, modes{200, 10, 140, 200};
    accessoryListView_ =
        std::make_unique<GUIMultiSelectScrollWindow>(accessories, "アクセサリー", all["accessory"],
                                                     GUIElementWindow::Options{.useSurch = true, .showCurrent = true});
    using Element = SelectElement<Mode>;
    avatarModeView_ = std::make_unique<GUISelectScrollWindow<Mode>>(
        modes, "モード",
        std::vector{Element{Mode::Home, "ホーム用", ""}, Element{Mode::Battle, "バトル用", ""},
                    Element{Mode::Organization, "編成用", ""}},
        GUIElementWindow::Options{.showCurrent = true});
    guiCollider_.add("Accessory", accessories);
    guiCollider_.add("Mode", modes);
    // Taller than the motion list, which ends at y 510: this area runs to 660 and so takes in the
    // skill and home tools drawn beneath, the lowest of which ends at 640.
    guiCollider_.add("Animation", {950, 10, 140, 650});
    guiCollider_.add("Log", {1100, 10, 140, 600});
    guiCollider_.add("FaceCheek", {800, 260, 140, 40});
    guiCollider_.add("FaceAnimation", {800, 330, 140, 280});
    guiCollider_.add("AnimFlamePlay", {380, 630, 500, 20});
    // Both areas start switched off because their controls are hidden at first. showHomeTools()
    // and showSteps() turn them on and off together with the controls.
    guiCollider_.setActive("FaceAnimation", false);
    guiCollider_.setActive("AnimFlamePlay", false);
}

void AvatarViewer::makeMotions() {
    static const std::map<std::string, std::string> unlisted{{"u01", "特殊バトル開始モーション"},
                                                             {"v04", "上半身パーツスキル単発ユニーク"},
                                                             {"w04", "下半身パーツスキル単発ユニーク"}};
    const auto names = ViewerTables::read("mirel_state_list");
    // The table's name wins, then the one in `unlisted`; a state found in neither is still listed,
    // with an empty name.
    const auto nameOf = [&](const std::string& state) {
        if (const auto* row = names.find(state)) return row->name;
        const auto other = unlisted.find(state);
        return other == unlisted.end() ? "" : other->second;
    };
    // Only these three modes get motions. For another mode, animStates_[mode] makes an empty list
    // when load() or changeAnimationList() looks it up.
    for (const auto& [mode, key] :
         {std::pair(Mode::Battle, "battle_viewer"), {Mode::Home, "home"}, {Mode::Organization, "organization_viewer"}})
        for (const std::string& state : AnimationSelectorViewer::getStateIds(key))
            animStates_[mode].emplace_back(state, nameOf(state));
}

// The order matters: changeMode() needs the motions from makeMotions(), and the subscriptions need
// the lists from makeLists(). The mode is subscribed to before the joined stream, so currentMode_
// is set by the time a load reads it.
void AvatarViewer::setup(MirelViewer& parent) {
    ViewerElem::setup(parent);
    makeLists();
    makeMotions();
    builder_ = std::make_shared<AvatarBuilderViewer>();
    modeChange_ = avatarModeView_->onChangedAsObservable().subscribe([this](Mode mode) { changeMode(mode); });
    std::vector<engine::Stream<std::string>> chosen;
    for (const auto& list : lists_) chosen.push_back(list->onChangedAsObservable());
    // The debounce turns a burst of changes, such as the first values of the lists, into one load.
    // Only the first two values are passed on: the mode is read from currentMode_, and
    // homePersonalObs_ is there just to set off a load.
    reload_ = engine::combineLatest(engine::combineLatest(chosen), accessoryListView_->onChangedAsObservable(),
                                    avatarModeView_->onChangedAsObservable(), homePersonalObs_.stream())
                  .debounceFrames(5)
                  .subscribe([this](const auto& all) { load(std::get<0>(all), std::get<1>(all)); });
}

// The reload subscription goes before the builder is disposed of, so that no late change can ask
// it for another figure. The builder is null if setup() has not run.
void AvatarViewer::destroyed() {
    if (animFlamePlaying_) engine::Time::setCaptureRate(0); // or the next scene would go frame by frame
    reload_ = nullptr;
    loadDisposable_ = nullptr;
    if (builder_) builder_->Dispose();
}

// --- loading

void AvatarViewer::load(const Names& chosen, const Names& accessories) {
    // A skill still running belongs to the old figure; without this, updateSpSkill() would go on
    // to end it on the new one.
    spSkill_.phase = SpPhase::Idle;
    if (chosen[Body].empty()) return setLoading(false); // there are none
    setLoading(true);
    // Relies on the order of Chosen: entries 0 to 2 are body parts, and everything from
    // ShortWeapon on, entries 3 to 5, is an attachment. The accessories are added behind them.
    Names attachments(chosen.begin() + ShortWeapon, chosen.end()), states;
    attachments.insert(attachments.end(), accessories.begin(), accessories.end());
    for (const NamedElem& state : animStates_[currentMode_]) states.push_back(state.output);
    // The picks are captured by value, since the references passed to load() may be gone when the
    // figure is ready.
    engine::track<engine::Ref<engine::Object>>(
        loadDisposable_,
        builder_->load({chosen[Body], chosen[Arm], chosen[Leg]}, attachments, states, currentMode_, root_),
        [this, chosen, accessories](const auto&) {
            // Must come before her() is asked below, because her() gives null while loading_ is
            // set.
            setLoading(false);
            // Remembers what is on show only after the load has succeeded. The long weapon goes
            // before the short one here, the reverse of their order in Chosen.
            ModelSettingManager::Instance().Current = {currentMode_,    chosen[Body],       chosen[Arm],
                                                       chosen[Leg],     chosen[LongWeapon], chosen[ShortWeapon],
                                                       chosen[SpSkill], accessories};
            if (Provider* provider = her()) show(*provider);
        },
        [this](std::exception_ptr error) { fail(error); });
}

// Member functions have to call this by its full name, because AvatarViewer::setActive(bool) hides
// it inside the class.
static void setActive(const auto& parts, bool on) {
    for (const auto& part : parts) part->setActive(on);
}

// Brings a fresh figure in line with the viewer. Choices kept in isShown_ and cheekValue_ outlive
// a reload and are applied again, while look-at goes back to off and physics to the default of the
// mode.
void AvatarViewer::show(Provider& provider) {
    Sandbox::MirelViewer::setActive(provider.getShortWeapon(), isShown_.shortWeapon);
    Sandbox::MirelViewer::setActive(provider.getLongWeapon(), isShown_.longWeapon);
    Sandbox::MirelViewer::setActive(provider.getAccessory(), isShown_.accessory);
    Sandbox::MirelViewer::setActive(provider.getAllSpAttack(), isShown_.spSkill);
    Sandbox::MirelViewer::setActive(provider.getVernier(), isShown_.vernier);
    // The motion picked in the list starts over on the new figure. False keeps its end out of the
    // log, as nobody pressed anything.
    playMotion(false);
    provider.setAvatarAlpha(1);
    provider.setOutLineWidth(1.2f);
    provider.setLineColor({54 / 255.0f, 36 / 255.0f, 28 / 255.0f, 1});
    provider.setsCheekColor(cheekValue_);
    enableLookAt_ = false;
    enablePhys_ = MirelAvatar::checkHomeMode(currentMode_);
}

// Home modes run at 60 frames a second, the others at 30. The lists are rebuilt because the
// motions depend on the mode.
void AvatarViewer::changeMode(Mode mode) {
    currentMode_ = mode;
    parent_->setFPS(MirelAvatar::checkHomeMode(mode) ? 60 : 30);
    changeAnimationList();
}

// Makes both the motion and the face list anew, so their old subscriptions are replaced too. It
// has to run before the first onGUIMotion(), which uses both lists unchecked.
void AvatarViewer::changeAnimationList() {
    animView_ = list({950, 10, 140, 500}, "アニメーション", animStates_[currentMode_], {.showCurrent = true});
    animChange_ = animView_->onChangedAsObservable().subscribe([this](const std::string&) {
        playMotion(true);
        // A motion picked by hand takes the place of a running skill, so its phases are no longer
        // followed.
        spSkill_.phase = SpPhase::Idle;
    });
    static constexpr const char* names[] = {"一度だけニコッとする",
                                            "困り眉で目がうるうる",
                                            "目を閉じる",
                                            "悲しい",
                                            "キリッ",
                                            "ちょっとはにかむ",
                                            "笑顔",
                                            "驚き",
                                            "憂い顔",
                                            "怒る",
                                            "強い動揺",
                                            "あくび",
                                            "考え込む",
                                            "疲れた",
                                            "うたた寝"};
    Elements faces;
    // Ids run from face_001 to face_030, but names has 15 entries: face_015 takes names[14], and
    // face_016 onwards are labelled as having none.
    for (size_t i = 1; i <= 30; ++i)
        faces.emplace_back(base::format("face_{0:D3}", i), i <= std::size(names) ? names[i - 1] : "なし");
    faceAnimView_ = list({800, 330, 140, 280}, "フェイスアニメーション", faces, {.showCurrent = true});
    faceChange_ = faceAnimView_->onChangedAsObservable().subscribe([this](const std::string& face) {
        // With face animation off the pick is only kept in the list; showHomeTools() plays it when
        // the animation is switched on.
        if (Provider* provider = her(); provider && enableFaceAnim_) provider->playAnimCrossFadeFace(face, 0.15f, 0);
    });
}

// Plays the motion picked in the list, and does nothing while there is no figure or no pick.
// `isTold` decides whether its end is written to the log.
void AvatarViewer::playMotion(bool isTold) {
    Provider* provider = her();
    if (!provider || animView_->value().empty()) return;
    const auto end = [this, isTold] {
        if (isTold) logView_.add("モーション終了");
    };
    if (MirelAvatar::checkHomeMode(currentMode_))
        provider->playAnimation(animView_->value(), end, 0);
    else
        provider->playSyncCrossFadeAnimation(animView_->value(), 0, end);
}

// --- each frame

void AvatarViewer::setActive(bool on) {
    ViewerElem::setActive(on);
    // Leaves the facial view along with the viewer, so that it comes back in the motion view.
    if (!on && viewMode_ == ViewMode::Facial) chnageMode();
}

// Flips the view and both cameras together; exactly one of the two is switched on afterwards.
void AvatarViewer::chnageMode() {
    viewMode_ = viewMode_ == ViewMode::Motion ? ViewMode::Facial : ViewMode::Motion;
    facialCamera_->object()->setActive(viewMode_ == ViewMode::Facial);
    camera_->object()->setActive(viewMode_ == ViewMode::Motion);
}

void AvatarViewer::update() {
    // A space typed into a text field must not switch the view.
    if (!Gui::isTyping() && engine::Input::keyDown(engine::Key::Space)) chnageMode();
    updateSpSkill();
    ViewerElem::update();
}

void AvatarViewer::onGUI() { viewMode_ == ViewMode::Facial ? onGUIFacial() : onGUIMotion(); }

void AvatarViewer::onGUIMotion() {
    std::vector<GUIElementWindow*> all{accessoryListView_.get(), animView_.get(), faceAnimView_.get()};
    for (const auto& list : lists_) all.push_back(list.get());
    showNameButton(all);
    if (Gui::button(Rect{115, 45, 80, 45}, "保存データ\nクリア")) ModelSettingManager::Instance(); // keeps nothing yet
    showCameraButton({200, 210, 140, 20});
    for (const auto& list : lists_) list->onGUI();
    accessoryListView_->onGUI();
    avatarModeView_->onGUI();
    animView_->onGUI();
    logView_.onGUI();
    Provider* provider = her();
    if (!provider) return;
    showSwitches(*provider);
    showTrigger(*provider, true, 250);
    // The leg panel moves down to make room for the arm panel. Open, that one takes three rows of
    // 20 from y 250, so the legs start at 310; closed, it takes one row and they start at 270. The
    // flag is read after the arm panel was drawn, so a press counts at once.
    showTrigger(*provider, false, isTriggerOpen_[true] ? 310 : 270);
    showSteps(*provider);
    if (currentMode_ == Mode::Battle) showSpSkill(*provider);
    if (MirelAvatar::checkHomeMode(currentMode_)) showHomeTools(*provider);
}

// The labels show the present state. A press changes the flag in isShown_ as well as the parts, so
// that show() can repeat the choice on the next figure.
void AvatarViewer::showSwitches(Provider& provider) {
    const auto button = [](Rect place, const char* title, bool& isShown, const auto& parts) {
        if (!Gui::button(place, std::string(title) + " : " + (isShown ? Shown : Hidden))) return;
        isShown = !isShown;
        Sandbox::MirelViewer::setActive(parts, isShown);
    };
    button({350, 210, 140, 20}, "近距離武器", isShown_.shortWeapon, provider.getShortWeapon());
    button({500, 210, 140, 20}, "遠距離武器", isShown_.longWeapon, provider.getLongWeapon());
    button({650, 210, 140, 20}, "アクセサリー", isShown_.accessory, provider.getAccessory());
    button({800, 210, 140, 20}, "SPスキル", isShown_.spSkill, provider.getAllSpAttack());
    button({200, 230, 140, 20}, "バーニア", isShown_.vernier, provider.getVernier());
    // Clearing the picks publishes an empty list, which sets off a reload without accessories.
    if (Gui::button(Rect{650, 230, 140, 20}, "アクセサリー全クリア")) accessoryListView_->forceSelect({});
}

// Gear that opens when its skill begins.
void AvatarViewer::showTrigger(Provider& provider, bool isArm, float y) {
    // The bool is the index: false for legs, true for arms.
    bool& isOpen = isTriggerOpen_[isArm];
    if (Gui::button(Rect{200, y, 140, 20}, std::string(isArm ? "腕anim: " : "足anim: ") + (isOpen ? Shown : Hidden)))
        isOpen = !isOpen;
    if (!isOpen) return;
    const bool isOn = Gui::button(Rect{200, y + 20, 93, 20}, "on"),
               isOff = Gui::button(Rect{200, y + 40, 93, 20}, "off");
    if (!isOn && !isOff) return;
    // Battle and organization have calls of their own for the same gear. In other modes the
    // buttons are drawn but do nothing.
    if (currentMode_ == Mode::Battle) {
        if (isArm)
            isOn ? provider.armSkillStart(false, 0) : provider.armSkillEnd(false, 0);
        else
            isOn ? provider.legSkillStart(false, 0) : provider.legSkillEnd(false, 0);
    } else if (currentMode_ == Mode::Organization) {
        if (isArm)
            isOn ? provider.hangerArmSkillStart(false, false) : provider.hangerArmSkillEnd(false, false);
        else
            isOn ? provider.hangerLegSkillStart(false, false) : provider.hangerLegSkillEnd(false, false);
    }
}

// Frame by frame.
void AvatarViewer::showSteps(Provider& provider) {
    // The label tells the mode that is on now, not the one a press leads to.
    if (Gui::button(Rect{190, 610, 150, 20}, animFlamePlaying_ ? "アニメモード: コマ送り" : "アニメモード: 通常再生")) {
        animFlamePlaying_ = !animFlamePlaying_;
        engine::Time::setCaptureRate(animFlamePlaying_ ? int(Configs::TargetFrameRate()) : 0);
        guiCollider_.setActive("AnimFlamePlay", animFlamePlaying_);
    }
    if (!animFlamePlaying_) return;
    float& progress = animFlameProgress_;
    // Kept as a percentage from 0 to 100. The slider and both buttons work on the same value, and
    // the buttons stop at the ends.
    progress = Gui::horizontalSlider(Rect{380, 630, 500, 20}, progress, 0, 100);
    Gui::label(Rect{190, 630, 150, 20}, base::format("{0:0.0}%", progress));
    if (Gui::button(Rect{340, 650, 20, 20}, "-")) progress = std::max(progress - 1, 0.0f);
    if (Gui::button(Rect{360, 650, 20, 20}, "+")) progress = std::min(progress + 1, 100.0f);
    // Played again on each pass with the chosen point, which holds the motion there. The animator
    // takes a fraction: 25 on the slider becomes 0.25.
    if (!animView_->value().empty())
        Anim::AnimatorExtension::play(*provider.BodyAnimator(), animView_->value(), -1, progress / 100);
}

void AvatarViewer::showHomeTools(Provider& provider) {
    showPersonality();
    showLookAt(provider);
    showPhysics();
    const Rect cheek{800, 260, 140, 40};
    Gui::box(cheek);
    Gui::label(Rect{cheek.x, cheek.y, cheek.width, 20}, "ホーム顔　チーク");
    const float value = Gui::horizontalSlider(Rect{cheek.x, cheek.y + 22, cheek.width, 16}, cheekValue_, 0, 1);
    // The figure is told only when the slider has moved; show() passes the kept value to a new
    // one.
    if (value != cheekValue_) provider.setsCheekColor(cheekValue_ = value);
    // This label names what a press will do, unlike the look-at and physics buttons, which show
    // the present state.
    if (Gui::button(Rect{800, 310, 140, 20}, enableFaceAnim_ ? "顔アニメーション無効" : "顔アニメーション有効")) {
        enableFaceAnim_ = !enableFaceAnim_;
        guiCollider_.setActive("FaceAnimation", enableFaceAnim_);
        if (enableFaceAnim_)
            provider.playAnimCrossFadeFace(faceAnimView_->value(), 0.15f, 0);
        else
            provider.stopAnimCrossFadeFace(0.15f);
    }
    if (enableFaceAnim_) faceAnimView_->onGUI();
}

}
