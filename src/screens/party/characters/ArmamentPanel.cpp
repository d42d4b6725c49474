#include "screens/party/characters/ArmamentPanel.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/catalog/select/SelectCatWin.h"
#include "ui/UIImageEx.h"
#include "ui/controls/UIButtonEx.h"
#include "user/Chara.h"

namespace Pages::Frame::ArmamentTop::SubPages::CharaList {

COMPONENT(ArmamentPanel)
COMPONENT(ChangeBtn)

namespace Gear = Common::Gear;
using SelectWindow = Common::SelectCatWin::Body;

void ArmamentPanel::IconBtn::fields(engine::Fields& f) {
    f("button", button);
    f("empty", empty, 0);
    f("icon", icon);
}

void ArmamentPanel::fields(engine::Fields& f) {
    f("equipABtn", equipABtn_);
    f("equipLBtn", equipLBtn_);
    f("weapSBtn", weapSBtn_);
    f("weapLBtn", weapLBtn_);
}

void ArmamentPanel::setup(TexClusterForImage::ManagerRoot* texMngr, UpdateParam updateParam) {
    texMngr_ = texMngr;
    updateParam_ = std::move(updateParam);
    for (size_t slot = 0; slot < Gear::Slots.size(); ++slot) {
        buttons()[slot]->icon->setup(texMngr);
        buttons()[slot]->button->onClick.add([this, slot] { openSel(Gear::Slots[slot]); });
    }
}

void ArmamentPanel::setCharacter(const CharaPtr& chara) {
    chara_ = chara;
    resetIcons();
}

void ArmamentPanel::resetIcons() {
    for (size_t slot = 0; slot < Gear::Slots.size(); ++slot) {
        const Gear::ArmaPtr piece = chara_ ? Gear::pieceIn(*chara_, Gear::Slots[slot]) : nullptr;
        const IconBtn& button = *buttons()[slot];
        if (button.empty) button.empty->setEnabled(!piece);
        if (piece)
            button.icon->load(piece.get());
        else
            button.icon->release();
    }
}

std::array<ArmamentPanel::Worn, 4> ArmamentPanel::worn() const {
    std::array<Worn, 4> all;
    for (size_t slot = 0; slot < all.size(); ++slot)
        if (const Gear::ArmaPtr piece = Gear::pieceIn(*chara_, Gear::Slots[slot]); piece && piece->HasLvData())
            all[slot] = {piece->UniqueId(), piece->LvData().Lv(), piece->LvData().MaxLv()};
    return all;
}

void ArmamentPanel::openSel(Category category) {
    using Type = SelectWindow::ListType;
    if (!chara_) return;
    const Type type = category == Category::WeaponS   ? Type::WeaponS
                      : category == Category::WeaponL ? Type::WeaponL
                      : category == Category::EquipA  ? Type::EquipA
                                                      : Type::EquipL;
    const auto told = std::make_shared<std::array<Worn, 4>>(worn());
    const auto tell = [self = engine::Ref<ArmamentPanel>(this), category, told](bool isLevelUp) {
        *told = self->worn();
        self->resetIcons();
        self->updateParam_(self->chara_, category, isLevelUp);
    };
    // Pieces can be raised within the window, also where none is chosen, or become too dear for her.
    const auto onClose = [self = engine::Ref<ArmamentPanel>(this), before = worn(), told, tell] {
        if (!self) return;
        const auto now = self->worn();
        for (size_t slot = 0; slot < now.size(); ++slot)
            if (now[slot].uniqueId != (*told)[slot].uniqueId ||
                (now[slot].uniqueId == before[slot].uniqueId &&
                 (now[slot].lv > before[slot].lv || now[slot].maxLv != before[slot].maxLv)))
                return tell(true);
        self->resetIcons();
    };
    SelectWindow::show(texMngr_, {.lType = type,
                                  .onSubmit = engine::whileAlive(*this, [tell](base::Hash) { tell(false); }),
                                  .onClose = onClose,
                                  .data = chara_});
}

void ChangeBtn::refreshVis() {
    SelectBtnBase::refreshVis();
    for (size_t i = 0; i < obj_.size(); ++i) obj_[i]->setActive(int(i) == selIndex_);
}

void ChangeBtn::fields(engine::Fields& f) {
    SelectBtnBase::fields(f);
    f("obj_", obj_, 2);
}

}
