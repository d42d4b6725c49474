/*
 * Opens the detail window of a weapon or a piece of equipment and fills its list. The create
 * overloads lead to one that takes a piece; given only an id, a piece is first made up with every
 * skill that the tables list for it. Body::setup then writes the name and maker and adds rows to
 * holder_ from top to bottom: figures, flavour, active skill, passive skills, memocas and
 * evolution. Sections with nothing to tell are left out, label included.
 */
#include "screens/catalog/detail/ArmamentDetailWin.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "screens/catalog/Gear.h"
#include "screens/catalog/detail/DetailList.h"
#include "screens/catalog/detail/Maker.h"
#include "screens/catalog/detail/PassiveBlock.h"
#include "screens/catalog/detail/Recipes.h"
#include "screens/shop/ItemWin.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/Equipment_SkillsTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "tables/gear/Weapon_SkillsTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"
#include "user/Arma.h"

namespace Common::DetailWin::Armament {

COMPONENT(Body)

using base::Hash;
using ScrollHolder::Type;
using Sub::UI::SimpleWindow::SimpleWindow;

void Body::fields(engine::Fields& f) {
    f("devName_", devName_);
    f("devIcon_", devIcon_);
    f("name_", name_);
    f("holder_", holder_);
    f("closeBtn_", closeBtn_);
}

// Takes the texture manager from the game; the work is done by the overload below.
void Body::create(engine::RectTransform* parent, ArmaPtr piece, std::function<void()> onClose) {
    create(Game::TexManager(), parent, std::move(piece), std::move(onClose));
}

void Body::create(TexClusterForImage::ManagerRoot* texMngr, engine::RectTransform* parent, ArmaPtr piece,
                  std::function<void()> onClose) {
    // onClose runs before the window closes, the same order as with the close button in setup.
    const auto goBack = [onClose](SimpleWindow* window) {
        if (onClose) onClose();
        window->close();
    };
    SimpleWindow::create<Body>(parent, "ArmamentDetailWindow",
                               {.size = engine::Vector2{741, 1082},
                                .backButtonCallback = goBack,
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [=](Body* body) { body->setup(texMngr, piece, onClose); });
}

// --- one that nobody owns

template <class Base, class Skills>
static UserData::IdList allSkillsOf(Hash id) {
    const auto keys = Singleton<Base>::Instance()->getPassiveSkills(id);
    const auto rows = Singleton<Skills>::Instance();
    std::vector<Hash> all;
    // Either lookup may come back empty, which is why keys and ids are tested in the loop
    // conditions.
    for (int i = 0; keys && i < keys.Count(); i++) {
        // A key that converts to the default Hash names no skill.
        if (StrId::cnv(keys[i]) == Hash()) continue;
        const auto ids = rows->getCatalogIds(keys[i]);
        for (int k = 0; ids && k < ids.Count(); k++) all.push_back(StrId::cnv(ids[k]));
    }
    return UserData::IdList(std::span<const Hash>(all));
}

// Picks what to open by the category of the id. Equipment and weapons get a piece built on the
// spot, a memoca goes to the item window, and an id of another kind is an error.
void Body::create(engine::RectTransform* parent, Hash id, const std::vector<Hash>& memocas,
                  std::function<void()> onClose) {
    const auto category = CatalogTableAccessor::categoryOf(id);
    const UserData::IdList cards{std::span<const Hash>(memocas)};
    if (Gear::isEquip(category))
        create(parent,
               std::make_shared<UserData::Equip>(
                   id, 1, 0, 0, allSkillsOf<Equipment_BaseTableAccessor, Equipment_SkillsTableAccessor>(id), 0, cards,
                   0, false),
               std::move(onClose));
    else if (Gear::isWeapon(category))
        create(parent,
               std::make_shared<UserData::Wep>(id, 1, 0, 0,
                                               allSkillsOf<Weapon_BaseTableAccessor, Weapon_SkillsTableAccessor>(id), 0,
                                               cards, 0, false),
               std::move(onClose));
    else if (category == Gear::Category::Memoca)
        ItemWin::ItemDetailWindow::create(parent, Game::TexManager(), id, nullptr);
    else
        Diagnostics::Error::stop("武器・装備・メモカのidではない");
}

// --- what it tells

void Body::setup(TexClusterForImage::ManagerRoot* texMngr, ArmaPtr piece, std::function<void()> onClose) {
    closeBtn_->onClick.add([this, onClose] {
        if (onClose) onClose();
        close(nullptr, false);
    });
    // Decided by the type of the object and not by the catalog, so it agrees with the cast that
    // WeaponSpec::reset makes.
    const bool isWeapon = std::dynamic_pointer_cast<UserData::Wep>(piece) != nullptr;
    const Hash id = piece->Id();
    // Has to come before the first add, as it gives the list its texture manager and mode.
    holder_->setup(texMngr, ScrollHolder::ScrollHolder::Mode::Armament);
    // An id without a catalog line leaves the name as it was.
    if (const auto* line = CatalogTableAccessor::lineOf(id)) name_->setText(Configs::getMessageStr(line->getName()));
    showMaker(Hash(isWeapon ? Singleton<Weapon_BaseTableAccessor>::Instance()->getCompany(id)
                            : Singleton<Equipment_BaseTableAccessor>::Instance()->getCompany(id)),
              *devName_, *devIcon_, texMngr);

    // The order of the add calls from here on is the order of the rows, so a new section belongs
    // at the place where it should be seen.
    holder_->add({.type = isWeapon ? Type::WeaponSpec : Type::EquipSpec, .data = piece});
    holder_->add({.type = Type::Flavour, .uid = id});
    // Weapons have no active skill section.
    if (!isWeapon) {
        holder_->add({.type = Type::ActiveLabel});
        holder_->add({.type = Type::Blank});
        holder_->add({.type = Type::SkillTopFrame});
        holder_->add({.type = Type::ActiveSkill, .isLast = true, .data = piece});
        holder_->add({.type = Type::Blank});
    }
    addPassiveSkills(*piece);
    addMemocas(*piece);
    addEvolution(piece);
}

// Shows the skills that the piece has, then a locked row for each master skill whose level it
// hasn't reached. The locked rows carry only the level that opens them, not the skill's id.
void Body::addPassiveSkills(const UserData::Arma& piece) {
    const MasterSkills masters = masterSkillsOf(piece);
    const std::span<const Hash> opened = piece.LvData().PsvSkills();
    MasterSkills locked;
    bool canHave = false;
    for (const MasterSkill& each : masters) {
        // Entries without an id are empty places; they neither count as a skill nor get a locked
        // row.
        if (each.id == Hash()) continue;
        canHave = true;
        // A skill opens at its level and not after it: with openLv 1, 10 and 20, a piece at level
        // 10 has only the last one locked.
        if (piece.LvData().Lv() < each.openLv) locked.push_back(each);
    }
    // The section stays if either source has something, since a piece may carry skills that its
    // masters don't list.
    if (!canHave && opened.empty()) return;

    holder_->add({.type = Type::Blank});
    holder_->add({.type = Type::PassiveLabel});
    holder_->add({.type = Type::Blank, .isLast = true});
    holder_->add({.type = Type::SkillTopFrame});
    // The last opened row is marked as last only if no locked rows follow it.
    for (size_t i = 0; i < opened.size(); i++)
        if (opened[i] != Hash())
            holder_->add(
                {.type = Type::PassiveSkill, .isLast = i + 1 == opened.size() && locked.empty(), .uid = opened[i]});
    for (size_t i = 0; i < locked.size(); i++)
        holder_->add({.type = Type::LockPassiveSkill,
                      .isLast = !opened.empty() && i + 1 == locked.size(),
                      .skillOpenLv = locked[i].openLv});
    holder_->add({.type = Type::Blank, .isLast = true});
    holder_->add({.type = Type::Blank, .isLast = true});
}

// Adds one row for each slot, whatever getMemoca gives for it, so the number of rows tells the
// number of slots. With 3 slots the row for slot 2 is the last.
void Body::addMemocas(const UserData::Arma& piece) {
    const int slots = piece.MemocaSlotNum();
    // Without slots even the label is left out.
    if (slots < 1) return;
    holder_->add({.type = Type::CustomLabel});
    holder_->add({.type = Type::Blank, .isLast = true});
    holder_->add({.type = Type::SkillTopFrame});
    for (int slot = 0; slot < slots; slot++)
        holder_->add({.type = Type::CustomInfo, .isLast = slot + 1 == slots, .uid = piece.getMemoca(slot)});
    holder_->add({.type = Type::Blank, .isLast = true});
    holder_->add({.type = Type::Blank, .isLast = true});
}

// Collects the results of all recipes that start from this piece and hands them to a single tree
// row, together with the piece itself.
void Body::addEvolution(const ArmaPtr& piece) {
    std::vector<Hash> targets;
    for (const Recipe& recipe : recipesOf(piece->Id())) targets.push_back(recipe.remodelId);
    // A piece that can't be remodelled gets neither label nor tree.
    if (targets.empty()) return;
    holder_->add({.type = Type::EvoTreeLabel});
    holder_->add({.type = Type::EvoTree, .data = piece, .ids = targets});
}

}
