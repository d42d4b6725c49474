/*
 * Opens the window about one character and fills it. Both create calls end in a closure that runs
 * setup on the new Body; setup wires the close button, writes the heading and the points, then
 * queues the rows of the scrolling column. The holder numbers rows as they are added, so the order
 * of the add calls is the order on screen: figures, active skills, passive skills.
 */
#include "screens/catalog/detail/CharaDetailWin.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "screens/catalog/CatalogName.h"
#include "screens/catalog/detail/DetailList.h"
#include "screens/catalog/detail/PassiveBlock.h"
#include "tables/characters/ActressTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/characters/Chara_SkillsTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "user/Chara.h"
#include "user/UserStatus.h"

namespace Common::DetailWin::Chara {

COMPONENT(Body)

using ScrollHolder::Type;
using Sub::UI::SimpleWindow::SimpleWindow;

void Body::fields(engine::Fields& f) {
    f("name_", name_);
    f("ruby_", ruby_);
    f("actressPts_", actressPts_);
    f("trustPts_", trustPts_);
    f("holder_", holder_);
    f("closeBtn_", closeBtn_);
}

void Body::create(engine::RectTransform* parent, CharaPtr chara, std::function<void()> onClose, bool isMine) {
    create(Game::TexManager(), parent, std::move(chara), isMine, std::move(onClose));
}

void Body::create(TexClusterForImage::ManagerRoot* texMngr, engine::RectTransform* parent, CharaPtr chara, bool isMine,
                  std::function<void()> onClose) {
    // Leaving by the back button tells the owner first and then closes, in the same order as the
    // close button wired in setup. An empty onClose is allowed.
    const auto goBack = [onClose](SimpleWindow* window) {
        if (onClose) onClose();
        window->close();
    };
    SimpleWindow::create<Body>(parent, "CharaDetailWindow",
                               {.size = engine::Vector2{724, 1161},
                                .backButtonCallback = goBack,
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [=](Body* body) { body->setup(texMngr, chara, isMine, onClose); });
}

// Each is named by its row, which knows the skill itself.
static MasterSkills skillsOf(const UserData::Chara& chara) {
    // Entry i of skills is paired with key i, so the list from masterSkillsOf has to keep the
    // order of the keys. The table gives the open levels separately, by the same character id.
    const auto table = Singleton<Chara_BaseTableAccessor>::Instance();
    const auto rows = Singleton<Chara_SkillsTableAccessor>::Instance();
    const auto keys = table->getPassiveSkills(chara.Id());
    MasterSkills skills = masterSkillsOf(keys, table->getPassiveSkillsOpenLevel(chara.Id()));
    for (size_t i = 0; i < skills.size(); i++) {
        const std::string key = keys[int(i)];
        // An empty key is not looked up and leaves a null list. A null or empty list gives the
        // skill an empty id; otherwise the first catalogue id stands for it.
        const auto ids = key.empty() ? decltype(rows->getCatalogIds(key)){} : rows->getCatalogIds(key);
        skills[i].id = ids && ids.Count() ? StrId::cnv(ids[0]) : base::Hash();
    }
    return skills;
}

void Body::setup(TexClusterForImage::ManagerRoot* texMngr, CharaPtr chara, bool isMine, std::function<void()> onClose) {
    closeBtn_->onClick.add([this, onClose] {
        if (onClose) onClose();
        close(nullptr, false);
    });
    const base::Hash actress = chara->ActressId();
    ruby_->setText(Configs::getMessageStr(Singleton<ActressTableAccessor>::Instance()->getRuby(actress)));
    name_->setup(texMngr);
    name_->setName(chara->Id());
    const auto status = UserStatus::Instance();
    // Points are looked up by actress, not by character. Without an entry, or when the character
    // is not the player's own, both numbers get no value at all instead of a zero.
    const auto* mine = isMine ? status->actressList.find(actress) : nullptr;
    actressPts_->setValue(mine ? std::optional<double>((*mine)->AP()) : std::nullopt);
    trustPts_->setValue(mine ? std::optional<double>((*mine)->LP()) : std::nullopt);

    holder_->setup(texMngr, ScrollHolder::ScrollHolder::Mode::Skill);
    holder_->add({.type = Type::CharaSpec, .data = chara});
    holder_->add({.type = Type::SPLabel});
    holder_->add({.type = Type::Blank});
    holder_->add({.type = Type::SkillBody, .data = chara});
    holder_->add({.type = Type::ActiveLabel});
    holder_->add({.type = Type::Blank});
    holder_->add({.type = Type::SkillTopFrame});
    addActiveSkills(*holder_, chara);
    // This blank row is marked last to draw the lower edge of the frame that SkillTopFrame began,
    // so it has to follow the active skills directly.
    holder_->add({.type = Type::Blank, .isLast = true});
    addPassiveSkills(*holder_, *chara, skillsOf(*chara));
}

}
