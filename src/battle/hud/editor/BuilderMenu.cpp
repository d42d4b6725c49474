/*
 * Runs the editor's screen: it lets the player select elements, switch between slots, and store or
 * reset an arrangement. show() creates the menu and hides the page header; setup() starts the
 * builder's edit mode, connects the buttons and loads the present slot a moment later. The builder
 * holds the arrangement and knows whether it has changed. Leaving and changing slots both pass
 * through afterChanges(), so that unsaved changes are settled before the next step runs.
 */
#include "battle/hud/editor/BuilderMenu.h"
#include "app/Configs.h"
#include "app/OptionParameters.h"
#include "base/Format.h"
#include "battle/hud/editor/BuilderBody.h"
#include "battle/hud/editor/BuilderDragMove.h"
#include "battle/hud/editor/BuilderEditRect.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "engine/Stream.h"
#include "sound/Player.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/pages/VexilHeader.h"
#include "ui/shapes/GridRenderUI.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleDialog.h"
#include <cmath>

COMPONENT(BattleUI::Builder::Menu)

namespace BattleUI::Builder {

using Sub::UI::SimpleWindow::SimpleDialog;

void Menu::MenuBtn::fields(engine::Fields& f) {
    f("applay", applay);
    f("reset", reset);
    f("back", back);
}
void Menu::fields(engine::Fields& f) {
    f("builder_", builder_);
    f("manager_", manager_);
    f("menuBtn_", menuBtn_);
    f("slotBtn_", slotBtn_);
    f("currentElemName_", currentElemName_);
    f("bgGPIC_", bgGPIC_);
    f("grid_", grid_);
}

// --- it comes and goes

Menu* Menu::show(const engine::Object* source, engine::Transform* parent, OnClose onClose,
                 std::function<void()> onDestroy) {
    auto* menu = engine::instantiate(source, parent)->get<Menu>();
    const auto header = Common::VexilHeader::Root::Instance();
    // Remembered so that closing doesn't bring up a header that was hidden before.
    const bool hadHeader = header && header->IsVisible;
    if (header) header->IsVisible = false;
    menu->setup(
        [=, onClose = std::move(onClose)](int slot) {
            if (header) header->IsVisible = hadHeader;
            menu->hideCore(false, false, 0);
            if (onClose) onClose(slot);
        },
        std::move(onDestroy));
    menu->showCore(false, true, 0);
    return menu;
}

void Menu::destroyed() {
    if (onDestroy_) onDestroy_();
}

void Menu::setup(OnClose onClose, Action onDestroy) {
    onClose_ = std::move(onClose);
    onDestroy_ = std::move(onDestroy);
    backKey_ = get<InputSystem::SystemButtonListener>();
    // The builder must be set up and in edit mode before select() goes through its frames.
    builder_->setup();
    builder_->startEdit();
    builder_->OnDragDown = [this](engine::RectTransform* element) { select(element); };
    select(nullptr);
    menuBtn_.applay->onClick.add([this] { apply(); });
    menuBtn_.reset->onClick.add([this] { reset(); });
    menuBtn_.back->onClick.add([this] { back(); });
    for (size_t i = 0; i < slotBtn_.size(); ++i) {
        slotBtn_[i]->setLabel(base::format(Configs::getMessageStr("OPTION_MSG_BUI_MENU_CUSTOM_BTN"), int(i) + 1));
        // The index is captured by value, as the loop has moved on when the button is pressed.
        // Slot 0 carries the number 1 on its label.
        slotBtn_[i]->onClick.add([this, i] {
            select(nullptr);
            changeSlot(int(i));
        });
    }
    setupGrids();
    slotNum_ = Singleton<Config::OptionParameters>::Instance()->BattleUIArrangeIdx;
    engine::timer(0).bindTo(*this).subscribe([this](int64_t) { takeSlot(slotNum_); }); // laid out by then
}

void Menu::setupGrids() {
    const engine::Vector2 size = gridSize_ = manager_->rectTransform()->size();
    for (const auto& grid : grid_) {
        // The longer side sets the number of lines, rounded up to an even one: 2100 at a spacing
        // of 100 gives 21, then 22. The lower bound of 1 keeps a spacing of 0 from dividing.
        const int lines = int(std::ceil(std::max(size.x, size.y) / std::max(1.f, grid->GridSize())));
        grid->reset(lines + lines % 2);
        grid->markVertices();
    }
}

void Menu::eachUpdate() {
    FadeIORootBase::eachUpdate();
    // The size is compared in each update, so the grids are made anew when the rectangle changes
    // after setup().
    if (manager_ && gridSize_ != manager_->rectTransform()->size()) setupGrids();
    if (backKey_ && backKey_->IsEscapeKeyTapped(false)) {
        Sound::Player::playSE("button_negative");
        return back();
    }
    if (!bgGPIC_) return;
    fInput_.update(bgGPIC_->IsPointerInside());
    if (fInput_.IsLastTapped && fInput_.LastTappedParam.isShortTap) select(nullptr);
}

// --- an element

void Menu::select(engine::RectTransform* element) {
    // An element without an EditParam counts as no selection: the name is emptied and no frame is
    // marked, not even its own.
    const EditParam* param = element ? element->get<EditParam>() : nullptr;
    if (currentElemName_)
        currentElemName_->setText(param && !param->MsgId().empty() ? Configs::getMessageStr(param->MsgId()) : "");
    for (const auto& frame : builder_->ElemRectList())
        if (frame) frame->setVis(param && frame->Target() == element);
}

// --- the slots

void Menu::changeSlot(int slot) {
    afterChanges([this, slot] { takeSlot(slot); });
}
void Menu::takeSlot(int slot) {
    slotNum_ = slot;
    // Written before build(), which takes the arrangement of the present slot. The option changes
    // here, not when the editor closes.
    Singleton<Config::OptionParameters>::Instance()->BattleUIArrangeIdx = slot;
    builder_->build(false);
    // The button of the slot that is shown is off, so it can't be chosen again.
    for (size_t i = 0; i < slotBtn_.size(); ++i) slotBtn_[i]->setInteractable(int(i) != slot);
}

void Menu::afterChanges(Action then) {
    // Without changes the next step follows at once. Otherwise yes stores them, no builds the
    // stored arrangement again, and both go on; cancel leaves everything as it is.
    if (!builder_->IsChanged()) return then();
    const auto answer = [self = engine::Ref<Menu>(this), then](bool isKept) {
        return [=](SimpleDialog*) {
            if (!self) return true;
            // This has to come before then(): on a change from slot 0 to slot 2, then() makes 2
            // the present slot, and apply() would store the changes there.
            isKept ? self->builder_->apply() : self->builder_->build(false);
            then();
            return true;
        };
    };
    const auto stay = [](SimpleDialog*) { return true; };
    SimpleDialog::createYesNoCancel(rectTransform(), "", Configs::getMessageStr("OPTION_MSG_BUI_DIALOG_APPLY"),
                                    answer(true), answer(false), stay, stay);
}

// --- the buttons above

void Menu::openYNWindow(const std::string& text, Action yes) {
    const auto stay = [](SimpleDialog*) { return true; };
    SimpleDialog::createYesNo(
        rectTransform(), "", text,
        [self = engine::Ref<Menu>(this), yes](SimpleDialog*) {
            // The action uses the menu, so it is dropped if the menu has gone by the time of the
            // answer.
            if (self) yes();
            return true;
        },
        stay, stay);
}

void Menu::apply() {
    select(nullptr);
    // With nothing changed there is nothing to ask, and the arrangement is stored straight away.
    if (!builder_->IsChanged()) return builder_->apply();
    openYNWindow(Configs::getMessageStr("OPTION_MSG_BUI_DIALOG_APPLY"), [this] { builder_->apply(); });
}

void Menu::reset() {
    select(nullptr);
    openYNWindow(Configs::getMessageStr("OPTION_MSG_BUI_DIALOG_RESET"), [this] {
        Sound::Player::playSE("option_battle_button_reset");
        builder_->reset();
    });
}

void Menu::back() {
    select(nullptr);
    afterChanges([this] {
        if (backKey_) backKey_->setForceDisabled(true); // what lies below takes it while this one fades
        // Taken out before the call, so a second press while the menu fades can't close it twice.
        if (const OnClose onClose = std::exchange(onClose_, nullptr)) onClose(slotNum_);
    });
}

}
