/*
 * Holds the simpler blocks of the column: headings with an optional button, descriptions of gear
 * and memory cards in a large and a small form. Each reset turns the ids in the block into texts
 * through the tables, then settles the height, which the row reads afterwards. Blocks that grow
 * add to the height of a fresh copy of their template.
 */
#include "screens/catalog/detail/DetailParts.h"
#include "app/Configs.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "engine/RectTransform.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "screens/catalog/Gear.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/MemocaTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "tables/skills/SkillpassiveTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"

namespace Common::DetailWin {

COMPONENT(Blank)
COMPONENT(Label)
COMPONENT(Flavour)
COMPONENT(CustomInfo)
COMPONENT(CustomInfoMini)

using base::Hash;

// An empty key gives an empty text without asking Configs.
std::string message(const std::string& key) { return key.empty() ? "" : Configs::getMessageStr(key); }

// --- a heading

void Label::fields(engine::Fields& f) { f("changeBtn_", changeBtn_); }

void Label::halt() {
    // Reaches the list through the row, and does nothing if either of them is absent.
    if (parent_ && parent_->Parent()) parent_->Parent()->haltControl();
}

void Label::setup(ScrollHolder::TexManager* texMngr, ScrollHolder::Elem* parent) {
    DetailCompenent::setup(texMngr, parent);
    if (!changeBtn_) return;
    // Listeners are added here, not in reset, so that filling the block again does not add them
    // twice.
    changeBtn_->OnPressedBegin.add([this] { halt(); });
    changeBtn_->onClick.add([this] {
        // The callback is read at the click, so it belongs to the block shown then. It is called
        // through a local copy, which stays alive even if the call removes this row.
        if (const auto told = elemInfo_ ? elemInfo_->OnChangeBtn : nullptr) told();
    });
}

void Label::reset(const ScrollHolder::Info& info) {
    DetailCompenent::reset(info);
    // A heading without a callback hides the button that its template brings.
    if (changeBtn_) changeBtn_->object()->setActive(bool(info->OnChangeBtn));
}

void Label::onHoldingBegin() {
    if (changeBtn_ && changeBtn_->IsHolded()) halt();
}

// --- what is told

void Flavour::fields(engine::Fields& f) { f("desc_", desc_); }

void Flavour::reset(const ScrollHolder::Info& info) {
    DetailCompenent::reset(info);
    // Only weapons and equipment have a description here. For other ids it warns and leaves text
    // and height as they are.
    const auto category = CatalogTableAccessor::categoryOf(info->uid);
    if (!Gear::isWeapon(category) && !Gear::isEquip(category))
        return Diagnostics::Error::warn("詳細画面が違う気がする");
    desc_->setText(message(Gear::isWeapon(category)
                               ? Singleton<Weapon_BaseTableAccessor>::Instance()->getDesc(info->uid)
                               : Singleton<Equipment_BaseTableAccessor>::Instance()->getDesc(info->uid)));
    // The text has to be set before it is measured. A template 40 high with a text of 60 becomes
    // 100.
    grow(desc_->calcPreferredSize().y);
}

// --- a memory card

static void tellCard(Hash card, ::UI::UITextEx& name, ::UI::UITextEx& desc) {
    const auto cards = Singleton<MemocaTableAccessor>::Instance();
    name.setText(message(cards->getName(card)));
    // The description is that of the card's passive skill, so it takes two lookups. A card without
    // a skill gets an empty one.
    const Hash skill = StrId::cnv(cards->getPassiveSkillId(card));
    desc.setText(skill == Hash() ? "" : message(Singleton<SkillpassiveTableAccessor>::Instance()->getDesc(skill)));
}

void CustomInfo::fields(engine::Fields& f) {
    frame_.fields(f);
    f("icon_", icon_);
    f("name_", name_);
    f("desc_", desc_);
    f("cursor_", cursor_);
}

void CustomInfo::setup(ScrollHolder::TexManager* texMngr, ScrollHolder::Elem* parent) {
    DetailCompenent::setup(texMngr, parent);
    // An icon that is already set up is left as it is.
    if (!icon_->IsInitiaized()) icon_->setup(texMngr);
}

void CustomInfo::reset(const ScrollHolder::Info& info) {
    DetailCompenent::reset(info);
    const bool hasCard = info->uid != Hash();
    // This picture stays both when the slot is empty and when the card has no line in the
    // catalogue.
    std::string image = NO_MEMOCA_IMAGE;
    if (hasCard) {
        const auto* line = CatalogTableAccessor::lineOf(info->uid);
        if (line) image = line->icon;
        tellCard(info->uid, *name_, *desc_);
    } else {
        name_->setText(message("DETAILWIN_MSG_SKILL_NO_MEMOCA"));
        desc_->setText("");
    }
    icon_->load(image, image);
    if (cursor_) cursor_->setActive(hasCard);
    // The height is one of two fixed values and does not follow the length of the description.
    rectTransform()->setHeight(hasCard ? MEMOCA_HEIGHT : NO_MEMOCA_HEIGHT);
    frame_.show(info->isLast);
}

void CustomInfoMini::fields(engine::Fields& f) {
    frame_.fields(f);
    f("name_", name_);
    f("desc_", desc_);
}

void CustomInfoMini::reset(const ScrollHolder::Info& info) {
    DetailCompenent::reset(info);
    tellCard(info->uid, *name_, *desc_);
    frame_.show(info->isLast);
    // The last card of a group is 9 higher than the others, so a template of 50 becomes 59.
    if (info->isLast) grow(9);
}

}
