/*
 * Shows the battle's commands with their keys and lets the player change them. A press on a row's
 * key button goes through ScrollHolder::OnPressed to BindListWindow, which opens CodeSelectWindow;
 * the key caught there comes back to settingKeyBind, which may ask before it takes the key from
 * another button. Changes go straight into the shared Manager, and the rows are rebuilt from it.
 * They reach the stored option when the list closes, and a running BattleInput reloads them then.
 */
#include "battle/hud/buttons/KeyBindListWindow.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "battle/hud/buttons/KeyBindManager.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "sound/Player.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleDialog.h"
#include "ui/windows/Toast.h"

COMPONENT(BattleUI::KeyBind::Edit::Elem)
COMPONENT(BattleUI::KeyBind::Edit::ScrollHolder)
COMPONENT(BattleUI::KeyBind::Edit::BindListWindow)
COMPONENT(BattleUI::KeyBind::Edit::CodeSelectWindow)

namespace BattleUI::KeyBind::Edit {

using engine::Key;
using Sub::UI::SimpleWindow::SimpleDialog, Sub::UI::SimpleWindow::SimpleWindow;
using Type = BattleInput::ButtonType;

static Singleton<Manager>::Pointer bindings() { return Singleton<Manager>::Instance(); }
static std::string getMsg(const char* key) { return Configs::getMessageStr(key); }

// The rows appear in this order. Lock, Pause, Continue and Snap have none and can't be changed
// here; the None row stands for the arrows.
static constexpr struct {
    Type button;
    const char *label, *detail = nullptr;
} commands[] = {{Type::Lock_L, "OPTION_MSG_BCMD_LOCK_L"},
                {Type::Lock_R, "OPTION_MSG_BCMD_LOCK_R"},
                {Type::SkillTop, "OPTION_MSG_BCMD_SKILL_TOPS"},
                {Type::SkillButtom, "OPTION_MSG_BCMD_SKILL_BTMS"},
                {Type::SkillSp, "OPTION_MSG_BCMD_SKILL_SP"},
                {Type::Change, "OPTION_MSG_BCMD_CHANGE"},
                {Type::Change1, "OPTION_MSG_BCMD_CHANGE_1"},
                {Type::Change2, "OPTION_MSG_BCMD_CHANGE_2"},
                {Type::Supporter, "OPTION_MSG_BCMD_SUPPORTER"},
                {Type::Combat, "OPTION_MSG_BCMD_COMBAT"},
                {Type::Tap, "OPTION_MSG_BCMD_TAP"},
                {Type::Assist, "OPTION_MSG_BCMD_ASSIST", "OPTION_MSG_BCMD_ASSIST_DETAIL"},
                {Type::None, "OPTION_MSG_BCMD_MOVE"}};

static std::string labelOf(int button) {
    for (const auto& command : commands)
        if (int(command.button) == button) return getMsg(command.label);
    // Reached for a button without a row, such as Pause.
    return "";
}

// --- a row

void Elem::fields(engine::Fields& f) {
    Common::PageLayout::BaseHolders::Elem<ElemInfo>::fields(f);
    f("label_", label_);
    f("detail_", detail_);
    f("padBtn_", padBtn_);
    f("keyBtn_", keyBtn_);
}

void Elem::firstInitialize(Common::PageLayout::BaseHolders::SlidableDirectionType slidableDirection,
                           Common::PageLayout::BaseHolders::TexManager* texClusterManager) {
    ElemCore::firstInitialize(slidableDirection, texClusterManager);
    // The pad button is optional and stays disabled, so a tap on it ends in the toast; the key
    // button must exist.
    if (padBtn_) {
        padBtn_->setInteractable(false);
        padBtn_->OnClickDisabled.add([] { Common::Toast::tell("OPTION_MSG_KEYBIND_DISABLED_TOAST"); });
    }
    // Handlers are added here and not in reset(), which would add them again whenever the row gets
    // an entry. Info() is read at the click, so the row reports the entry it shows by then. The
    // cast needs the row to live in this file's ScrollHolder.
    keyBtn_->onClick.add([this] {
        if (const auto& told = static_cast<ScrollHolder*>(Parent())->OnPressed; told && Info()) told(*Info());
    });
    keyBtn_->OnClickDisabled.add([] { Common::Toast::tell("OPTION_MSG_KEYBIND_NOEDIT_TOAST"); });
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Common::PageLayout::BaseHolders::Entry& info) {
    ElementBase::reset(parent, info);
    const ElemInfo& row = *Info();
    label_->setText(row.label);
    if (detail_) detail_->setText(row.detail);
    constexpr float raised = 16; // above a detail
    // The height is set in both cases, since the same element may have shown an entry with a
    // detail before. Of the commands above, Assist is the one that gets raised.
    label_->rectTransform()->setAnchoredPosition(
        {label_->rectTransform()->anchoredPosition().x, row.detail.empty() ? 0 : raised});
    // The arrows' row isn't interactable, so a tap on its key runs OnClickDisabled and shows the
    // toast instead of opening the key window.
    const bool isFixed = row.buttonType == Type::None;
    const InputParam param = bindings()->getAssignedParam(int(row.buttonType));
    if (padBtn_) padBtn_->setLabel(Manager::getDispPeripheralName(param.pad.peripheral));
    keyBtn_->setLabel(isFixed ? "↑↓←→" : Manager::getDispKeyName(param.keyboard.code));
    keyBtn_->setInteractable(!isFixed);
}

void ScrollHolder::setup() {
    setupCore({.elementPrefab = row_, .holdingMode = Common::PageLayout::BaseHolders::HoldingModeType::NoChange});
}

// --- the list

Common::FullscreenWindow::RootFrame* BindListWindow::show(TexMngr*, std::function<void()> onClose) {
    return showCore(
        "KeyBindEditListWindow", getMsg("OPTION_MSG_KEYBIND_TITLE"), {},
        [](BindListWindow* body, const engine::Unit&) { body->setup(); },
        [onClose = std::move(onClose)](BindListWindow* body) {
            // Without a body nothing is saved or announced, but the caller still hears of the
            // close.
            if (body) {
                bindings()->save();
                Common::Toast::tell("TOAST_MSG_KEYBIND_SUBMIT");
                // This has to follow save(), because setupKeyBind() loads the bindings from the
                // stored option again.
                if (auto* input = BattleInput::Instance()) input->setupKeyBind(); // it was opened from a pause
            }
            if (onClose) onClose();
        },
        false);
}

void BindListWindow::fields(engine::Fields& f) {
    f("holder_", holder_);
    f("closeBtn_", closeBtn_);
    f("resetBtn_", resetBtn_);
}

void BindListWindow::setup() {
    holder_->setup();
    // The key window may deliver its key after the list is gone; whileAlive drops the call then.
    holder_->OnPressed = [this](const ElemInfo& row) {
        CodeSelectWindow::create(
            Parent()->rectTransform(),
            engine::whileAlive(*this, [this, button = row.buttonType](Key key) { settingKeyBind(button, key); }));
    };
    closeBtn_->onClick.add([this] { onCloseBtn(); });
    resetBtn_->onClick.add([this] { askReset(); });
    // Starts from what is stored, so changes that were never saved are dropped. The rows read the
    // Manager, so this comes before createItems.
    bindings()->load();
    createItems(0);
}

// Rebuilds the whole list. Callers that want to keep the scroll position pass ViewPos(), which is
// read before the rows are removed.
void BindListWindow::createItems(float viewPosition) {
    holder_->removeAll();
    for (const auto& command : commands) {
        auto row = std::make_shared<ElemInfo>();
        row->buttonType = command.button;
        row->label = getMsg(command.label);
        if (command.detail) row->detail = getMsg(command.detail);
        holder_->pushBack(row);
    }
    holder_->resetViewPos(viewPosition);
}

void BindListWindow::askReset() {
    const auto stay = [](SimpleDialog*) { return true; };
    SimpleDialog::createOkCancel(
        Parent()->rectTransform(), "", getMsg("OPTION_MSG_KEYBIND_RESET_WIN_LBL"),
        [self = engine::Ref<BindListWindow>(this)](SimpleDialog*) {
            if (!self) return true;
            // The usual keys are set in the Manager at once, but stored when the list closes.
            bindings()->reset();
            self->createItems(self->holder_->ViewPos());
            return true;
        },
        stay, stay)
        ->wantClick();
}

void BindListWindow::settingKeyBind(Type button, Key key) {
    // Choosing the key a button already has isn't a conflict, so the button itself is taken out.
    // With the usual keys, S for Tap finds SkillTop and asks; a yes leaves SkillTop without a key
    // and gives S to Tap. X for Tap finds just Tap and is saved without a question.
    auto others = bindings()->checkAssignedKeyCode(key);
    std::erase(others, int(button));
    if (others.empty()) return saveData(button, key);
    const auto stay = [](SimpleDialog*) { return true; };
    SimpleDialog::createYesNo(
        Parent()->rectTransform(), "",
        base::format(getMsg("OPTION_MSG_KEYBIND_ALREADY_CHECK_WIN_LBL"), Manager::getDispKeyName(key),
                     labelOf(others.front())),
        [=, self = engine::Ref<BindListWindow>(this)](SimpleDialog*) {
            if (!self) return true;
            // The others are cleared first, so at no point do two buttons hold the key.
            for (const int other : others) self->saveData(Type(other), Key::None);
            self->saveData(button, key);
            return true;
        },
        stay, stay);
}

void BindListWindow::saveData(Type button, Key key) {
    // Keeps the pad and replaces the key. setup() takes the pad by value, so passing the param's
    // own one is fine. A button without an entry is left as it is.
    if (InputParam* param = bindings()->find(int(button))) param->setup(param->pad, key);
    createItems(holder_->ViewPos());
}

// --- the next key

void CodeSelectWindow::create(engine::RectTransform* parent, OnChange onChange) {
    SimpleWindow::create<CodeSelectWindow>(parent, "KeyBindCodeSelectWindow",
                                           {.size = engine::Vector2{678, 694.4f},
                                            .backButtonCallback = SimpleWindow::closing(),
                                            .showCloseButton = false,
                                            .showBodyFrame = false},
                                           [onChange](CodeSelectWindow* body) { body->setup(onChange); });
}

void CodeSelectWindow::fields(engine::Fields& f) {
    f("titleText_", titleText_);
    f("descText_", descText_);
    f("closeBtn_", closeBtn_);
}

void CodeSelectWindow::setup(OnChange onChange) {
    titleText_->setText(getMsg("OPTION_MSG_KEYBIND_SELECT_WINDOW_TITLE"));
    descText_->setText(getMsg("OPTION_MSG_KEYBIND_SELECT_WINDOW_LBL"));
    closeBtn_->onClick.add([this] {
        // Cleared before closing, so that a key pressed while the window goes away is no longer
        // taken.
        onChangeAction_ = nullptr;
        close();
    });
    onChangeAction_ = std::move(onChange);
}

void CodeSelectWindow::eachUpdate() {
    if (!onChangeAction_ || !engine::Input::anyKeyDown()) return;
    for (const Key key : Manager::AssignableKeys()) {
        if (!engine::Input::keyDown(key)) continue;
        // The action is emptied before it runs, so one window delivers at most one key. If several
        // keys go down in the same frame, the first in AssignableKeys() wins: A before Space, for
        // example.
        std::exchange(onChangeAction_, nullptr)(key);
        Sound::Player::playSE("button_positive");
        return close(nullptr, false);
    }
    // The pressed key can't be assigned; the window stays open and waits for another.
    Sound::Player::playSE("button_negative");
}

}
