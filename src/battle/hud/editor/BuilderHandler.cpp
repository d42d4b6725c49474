/*
 * Opens the battle display's editor and puts the screen area back afterwards. show() prepares a
 * root object, lifts the forced 9:16 area and loads the editor's source behind a loading effect;
 * open() then starts the menu on that root. Closing, a failed load and the handler's own
 * destruction all end in restoreArea().
 */
#include "battle/hud/editor/BuilderHandler.h"
#include "assets/SceneResources.h"
#include "battle/hud/editor/BuilderMenu.h"
#include "core/Diagnostics.h"
#include "engine/RectTransform.h"
#include "engine/Report.h"
#include "ui/AutoSafeAreaRectTransform.h"
#include "ui/covers/LoadingEffect.h"

COMPONENT(BattleUI::Builder::Handler)

namespace BattleUI::Builder {

using Core::SafeArea::AutoSafeAreaRectTransform;
using engine::Object, engine::Ref;

void Handler::fields(engine::Fields& f) { f("rootPrefab_", rootPrefab_); }

void Handler::show(TexMngr*, engine::Transform* parent, std::function<void(int)> onClose) {
    if (!root_) {
        root_ = rootPrefab_ ? engine::instantiate(rootPrefab_, parent) : Object::createRect("editor", parent);
        if (!rootPrefab_) root_->rect()->stretch();
    }
    // Noted once until it is restored: a second show() before that would read the false set below
    // and lose the player's own setting.
    if (!forced9x16_) forced9x16_ = AutoSafeAreaRectTransform::ForceSet9x16();
    AutoSafeAreaRectTransform::setForceSet9x16(false);

    const auto giveUp = [this](const std::string& why) {
        Diagnostics::Error::warn("BattleUIEdit: " + why);
        restoreArea();
    };
    auto source = SceneResources::loadAsync<Object>("BattleUIEdit");
    if (!source) return giveUp("there is none");
    disp_ =
        Common::LoadingEffect::playWithStream(*source, Common::LoadingEffect::Type::Connecting, 1)
            .bindTo(*this)
            .subscribe([=, this](const Ref<Object>& found) { found ? open(found, onClose) : giveUp("there is none"); },
                       [=](std::exception_ptr error) { giveUp(engine::textOf(error)); });
}

void Handler::open(const Object* source, std::function<void(int)> onClose) {
    Menu::show(
        source, root_->transform(),
        [self = Ref<Handler>(this), onClose = std::move(onClose)](int slot) {
            // The editor may outlast this handler, so a weak look at it comes first; onClose is
            // called either way.
            if (self) {
                self->restoreArea();
                self->root_ = nullptr; // it goes with the editor, which still fades
            }
            if (onClose) onClose(slot);
        },
        [root = root_] {
            if (root) engine::destroy(root.get());
        });
}

void Handler::restoreArea() {
    // The exchange empties the stored value, so a further call, such as the one from destroyed(),
    // changes nothing.
    if (const auto was = std::exchange(forced9x16_, std::nullopt)) AutoSafeAreaRectTransform::setForceSet9x16(*was);
}

}
