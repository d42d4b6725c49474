/*
 * Lists a character's special, active and passive skills and lets the special one be exchanged.
 * setup() notes the skill she starts with, and rebuildHolder() fills the list from data_. A choice
 * in the selection window is written to the shared character at once and the list is built anew;
 * the request to the server waits until destroyed(), which compares her skill with the noted one.
 * So several exchanges in one visit cost one request, and ending on the first skill costs none.
 */
#include "screens/catalog/detail/SkillDetailWin.h"
#include "app/Game.h"
#include "core/Singleton.h"
#include "net/webapi/caller/Unit.h"
#include "net/webapi/records/Unit.h"
#include "screens/catalog/detail/PassiveBlock.h"
#include "screens/catalog/detail/SkillSelectWin.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/skills/SkillactiveTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "user/Chara.h"

namespace Common::DetailWin::Skill {

COMPONENT(Body)

using ScrollHolder::Type;
using Sub::UI::SimpleWindow::SimpleWindow;

void Body::fields(engine::Fields& f) {
    f("holder_", holder_);
    f("closeBtn_", closeBtn_);
}

void Body::create(engine::RectTransform* parent, CharaPtr chara, OnClose onClose) {
    create(Game::TexManager(), parent, std::move(chara), std::move(onClose));
}

void Body::create(TexClusterForImage::ManagerRoot* texMngr, engine::RectTransform* parent, CharaPtr chara,
                  OnClose onClose) {
    // Without a body there is no destroyed() to answer the caller, so going back that early
    // reports false from here. Once the body exists this stays silent, or the caller would hear
    // twice.
    const auto goBack = [onClose](SimpleWindow* window) {
        if (!window->Body() && onClose) onClose(false);
        window->close();
    };
    SimpleWindow::create<Body>(parent, "SkillDetailWindow",
                               {.size = engine::Vector2{690, 719},
                                .backButtonCallback = goBack,
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [=, place = engine::Ref<engine::RectTransform>(parent)](Body* body) {
                                   body->setup(texMngr, place.get(), chara, onClose);
                               });
}

void Body::setup(TexClusterForImage::ManagerRoot* texMngr, engine::RectTransform* parent, CharaPtr chara,
                 OnClose onClose) {
    parentTrans_ = parent;
    data_ = std::move(chara);
    onClose_ = std::move(onClose);
    // Must be taken before the first exchange, since data_ is shared and setSpSkill() alters it in
    // place.
    spSkl_ = data_->SpSklId();
    closeBtn_->onClick.add([this] { close(nullptr, false); });
    holder_->setup(texMngr, ScrollHolder::ScrollHolder::Mode::Skill);
    rebuildHolder();
}

void Body::rebuildHolder() {
    holder_->removeAll();
    // The selection window is separate from this one, hence whileAlive() around a callback that
    // uses this body. Choosing the present skill again returns early and spares the rebuild.
    const auto choose = [this] {
        SkillSelectWin::Body::create(parentTrans_, data_, engine::whileAlive(*this, [this](base::Hash skill) {
                                         if (skill == data_->SpSklId()) return;
                                         data_->setSpSkill(skill);
                                         rebuildHolder();
                                     }));
    };
    holder_->add({.type = Type::SPLabel, .OnChangeBtn = choose});
    holder_->add({.type = Type::Blank});
    holder_->add({.type = Type::SkillBody, .data = data_});
    holder_->add({.type = Type::ActiveLabel});
    holder_->add({.type = Type::Blank});
    holder_->add({.type = Type::SkillTopFrame});
    addActiveSkills(*holder_, data_);
    holder_->add({.type = Type::Blank});
    const auto table = Singleton<Chara_BaseTableAccessor>::Instance();
    addPassiveSkills(
        *holder_, *data_,
        masterSkillsOf(table->getPassiveSkills(data_->Id()), table->getPassiveSkillsOpenLevel(data_->Id())));
}

void Body::destroyed() {
    // Null when the body goes before setup() ran; onClose_ is not set then either.
    if (!data_) return;
    const bool isChanged = data_->SpSklId() != spSkl_;
    if (isChanged) send();
    if (onClose_) onClose_(isChanged);
}

// Sends her equipment along with the skill, whether or not it changed. An empty slot goes as 0,
// and a hash without a key as an empty string.
void Body::send() const {
    const auto numberOf = [](const auto& piece) { return piece ? int64_t(piece->UniqueId()) : int64_t(0); };
    WebApi::Caller::api_unit_modify(
        {{"unit_id", Singleton<Chara_BaseTableAccessor>::Instance()->getKeyFromHash(data_->Id()).value_or("")},
         {"combat_weapon_number", numberOf(data_->WepShort())},
         {"shooting_weapon_number", numberOf(data_->WepLong())},
         {"arm_number", numberOf(data_->ArmEquip())},
         {"leg_number", numberOf(data_->LegEquip())},
         {"sp_skill_id",
          Singleton<SkillactiveTableAccessor>::Instance()->getKeyFromHash(data_->SpSklId()).value_or("")}})
        .subscribe();
}

}
