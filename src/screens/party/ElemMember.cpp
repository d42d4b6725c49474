/*
 * Shows one place of a party, with the character's picture, values and four pieces of gear, and
 * opens the windows that change them. firstInitialize has to come first, as it gives the images
 * their texture manager and wires the buttons. Then reset ties the element to a party and a place,
 * fetches `playerSetting_` from PartyEditManager and fills the view through setCharacter or
 * setEmpty. From then on update compares what is shown with the character's current gear and
 * level, and recalculates the values when something differs. The marks at the end belong to
 * suggestions and are switched separately.
 */
#include "screens/party/ElemMember.h"
#include "app/Configs.h"
#include "base/Text.h"
#include "core/Attribute.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/catalog/detail/FestaAdvChara.h"
#include "screens/catalog/detail/SkillDetailWin.h"
#include "screens/catalog/select/SelectCatWin.h"
#include "screens/party/DragMove.h"
#include "screens/party/PartyEditManager.h"
#include "screens/party/PartyHolder.h"
#include "sound/Player.h"
#include "tables/characters/ActressTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "ui/UIImageEx.h"
#include "ui/controls/UIFlipButton.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/marks/Attributes.h"
#include "ui/marks/LvView.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/FullscreenWindow.h"
#include "user/CalcCharacterParameter.h"
#include "user/Lessons.h"
#include "user/Unit.h"

namespace Pages::Frame::PartyTop::PartyHolder {

COMPONENT(ElemMember)

namespace Gear = Common::Gear;
using base::Hash;
using Mode = PartyEditManager::Mode;
using Charas = Singleton<Chara_BaseTableAccessor>;
using Weapons = Singleton<Weapon_BaseTableAccessor>;
using SelectWindow = Common::SelectCatWin::Body;

// Her gear is still a secret then.
static bool isBeforeFirstGear() { return Lessons::isAt("main_armaChg"); }

void ElemMember::CharaButton::fields(engine::Fields& f) {
    f("image", image);
    f("button", button);
}

void ElemMember::IconButton::fields(engine::Fields& f) {
    f("image", image);
    f("button", button);
    f("equipIcon", equipIcon);
}

void ElemMember::fields(engine::Fields& f) {
    f("characterBtn_", characterBtn_);
    f("skillBtn_", skillBtn_);
    f("meleeWpnBtn_", meleeWpnBtn_);
    f("rangeWpnBtn_", rangeWpnBtn_);
    f("upperArmBtn_", upperArmBtn_);
    f("lowerArmBtn_", lowerArmBtn_);
    f("leaderIcon_", leaderIcon_);
    f("no2Icon_", no2Icon_);
    f("no3Icon_", no3Icon_);
    f("nameText_", nameText_);
    f("lvView_", lvView_);
    f("hpText_", hpText_);
    f("sAtr_", sAtr_);
    f("sAtrZero_", sAtrZero_);
    f("meleeText_", meleeText_);
    f("meleeAtrText_", meleeAtrText_);
    f("lAtr_", lAtr_);
    f("lAtrZero_", lAtrZero_);
    f("rangeText_", rangeText_);
    f("rangeAtrText_", rangeAtrText_);
    f("defText_", defText_);
    f("spdText_", spdText_);
    f("detailBase_", detailBase_);
    f("noData_", noData_);
    f("dragMove_", dragMove_);
    f("checker_", checker_);
    f("rarityIcon_", rarityIcon_, 4);
    f("lAttrIcon_", lAttrIcon_);
    f("sAttrIcon_", sAttrIcon_);
    f("attrTextColor_", attrTextColor_);
    f("multi_", multi_);
    f("capaOver_", capaOver_);
    f("hangerBtn_", hangerBtn_);
    f("strongPoint_", strongPoint_);
    f("strongGear_", strongGear_);
    f("strongAttr_", strongAttr_);
    // These two may be absent, so setEmpty and setCharacter test them before use.
    f("festaACIcon_", festaACIcon_, 0);
    f("festaACDetail_", festaACDetail_, 0);
    f("lAtkNone_", lAtkNone_);
    f("sAtkNone_", sAtkNone_);
    f("aEquipNone_", aEquipNone_);
    f("lEquipNone_", lEquipNone_);
    f("hpEffect_", hpEffect_);
    f("latkEffect_", latkEffect_);
    f("satkEffect_", satkEffect_);
    f("defEffect_", defEffect_);
    f("spdEffect_", spdEffect_);
}

// Null both without a setting and for a setting that holds no character; callers treat the two
// alike as an empty place.
ElemMember::CharaPtr ElemMember::CharaData() const { return playerSetting_ ? playerSetting_->Character() : nullptr; }

// After this CharaData() gives null, and callbacks that test `elem_` or the character do nothing.
void ElemMember::destroyed() {
    elem_ = nullptr;
    playerSetting_ = nullptr;
}

// --- a piece

void ElemMember::IconButton::setup(TexManager* texManager) {
    image->setup(texManager);
    equipIcon->setup(texManager);
    equipIcon->transform()->setLast();
    // Stays hidden until showFormerOwner has somebody to show.
    equipIcon->object()->setActive(false);
}

void ElemMember::IconButton::setButtonImage(const std::shared_ptr<UserData::Arma>& arma) {
    // A missing piece and one without level data both leave the button empty, so the lines below
    // can read LvData().
    if (!arma || !arma->HasLvData()) return release();
    // Remembers what the picture was loaded for; update compares exactly these four values with
    // the piece in the slot.
    arma_ = arma->Id();
    uniqueId_ = arma->UniqueId();
    lv_ = arma->LvData().Lv();
    maxLv_ = arma->LvData().MaxLv();
    image->load(arma.get());
}

void ElemMember::IconButton::release() {
    // Clearing the id is enough to mark the button as empty, because update tests it before it
    // looks at the other remembered values.
    arma_ = {};
    image->release();
}

// Tells whether the picture was loaded anew, so that the caller knows to recalculate. A button
// that shows no piece isn't compared at all; setCharacter is what fills it.
bool ElemMember::IconButton::update(Category slot, const CharaPtr& chara) {
    const Gear::ArmaPtr now = chara && arma_ != Hash() ? Gear::pieceIn(*chara, slot) : nullptr;
    // The id alone wouldn't do: another copy of the same piece differs only in UniqueId, and one
    // raised from level 10 to 11 only in its level.
    if (!now || !now->HasLvData() ||
        (now->Id() == arma_ && now->UniqueId() == uniqueId_ && now->LvData().Lv() == lv_ &&
         now->LvData().MaxLv() == maxLv_))
        return false;
    setButtonImage(now);
    return true;
}

// --- what taps do

void ElemMember::onTapped(::UI::UIButtonEx& button, std::function<void()> action) {
    // Adds a handler and doesn't replace earlier ones, so wiring a button twice would play the
    // sound and run the action twice.
    button.onClick.add([action = std::move(action)] {
        ::Sound::Player::playSE("button_positive");
        action();
    });
}

// Meant to run once per element, since the handlers it adds pile up. They read the party and place
// when they are tapped, so the element can be given another member by reset without being wired
// again.
void ElemMember::firstInitialize(TexManager* texClusterManager, Elem* elem) {
    texMngr_ = texClusterManager;
    elem_ = elem;
    characterBtn_.image->setup(texClusterManager);
    for (IconButton* button : iconButtons()) button->setup(texClusterManager);
    strongPoint_->setActive(false);
    hideMarks();

    onTapped(*characterBtn_.button, [this] {
        openSelectWindow(Category::Character, engine::whileAlive(*this, [this](Hash id) {
                             // Stores the choice first, then has the party's element refresh, so
                             // that the view is filled from the new setting.
                             PartyEditManager::Instance()->setSlotCharacter(Mode::Normal, partyIdx_, slotIdx_, id);
                             if (elem_) elem_->refresh(partyIdx_);
                         }));
    });
    onTapped(*skillBtn_, [this] {
        const auto& windows = Common::FullscreenWindow::RootFrame::AllRoots();
        engine::RectTransform* parent = FramePageController::WindowRoot();
        // Over a full-screen window the details must hang beside that window's root, two levels up
        // from its transform. Without such a window the page's own root serves.
        if (isFullScreen_ && !windows.empty()) parent = windows.front()->transform()->parent()->object()->rect();
        if (const CharaPtr chara = CharaData()) Common::DetailWin::Skill::Body::create(parent, chara, nullptr);
    });
    for (const auto& [button, slot] : {std::pair(&rangeWpnBtn_, Category::WeaponL),
                                       {&meleeWpnBtn_, Category::WeaponS},
                                       {&upperArmBtn_, Category::EquipA},
                                       {&lowerArmBtn_, Category::EquipL}})
        onTapped(*button->button, [this, slot] {
            openSelectWindow(slot, engine::whileAlive(*this, [this, slot](Hash id) {
                                 // For gear this callback stores nothing; it only lights the marks
                                 // for a weapon that suits her.
                                 if (Gear::isWeapon(slot)) praise(id, slot);
                             }));
        });
    onTapped(*hangerBtn_, [this] {
        if (const CharaPtr chara = CharaData())
            FramePageController::transHangerPage(chara->Id(), Hanger::PageBackType::Party);
    });
}

void ElemMember::openSelectWindow(Category kind, std::function<void(Hash catId)> onSubmit) {
    using Type = SelectWindow::ListType;
    const bool isCharacter = kind == Category::Character;
    const CharaPtr chara = CharaData();
    // Gear can only be chosen for somebody, while an empty place may still open the list of
    // characters.
    if (!isCharacter && !chara) return;
    const Type type = kind == Category::WeaponS   ? Type::WeaponS
                      : kind == Category::WeaponL ? Type::WeaponL
                      : kind == Category::EquipA  ? Type::EquipA
                      : kind == Category::EquipL  ? Type::EquipL
                                                  : Type::Character;
    // Another card of an actress who is in the party can't come, too.
    const auto statusOf = [party = partyIdx_, slot = slotIdx_](const UserData::Chara& candidate) {
        // Party and place are captured by value, so the check keeps asking about the place the
        // window was opened for, even if reset moves this element on.
        return PartyEditManager::Instance()->isPartyJoinPermit(Mode::Normal, party, slot, candidate.ActressId())
                   ? Common::SelectCatWin::CatStatus::Valid::inst_g
                   : Common::SelectCatWin::CatStatus::SameCharaIsInParty::inst_g;
    };
    SelectWindow::show(texMngr_, {.lType = type,
                                  .onSubmit = std::move(onSubmit),
                                  .data = chara,
                                  .getStatus = statusOf,
                                  .canDetach = slotIdx_ != 0, // there is always a leader
                                  .idx = isCharacter ? partyIdx_ : -1});
}

// A weapon of the kind or the element that she is good with.
void ElemMember::praise(Hash weapon, Category category) {
    const CharaPtr chara = CharaData();
    if (!chara) return;
    const int good = category == Category::WeaponS ? Charas::Instance()->getGoodSWeapon(chara->Id())
                                                   : Charas::Instance()->getGoodLWeapon(chara->Id());
    // 0 stands for no favoured kind and must not match a weapon whose type is 0.
    const bool isGear = good != 0 && good == Weapons::Instance()->getType(weapon);
    const bool isAttr = Charas::Instance()->getGoodAttr(chara->Id()) == Weapons::Instance()->getAttribute2nd(weapon);
    // Both marks are set even when neither applies, which clears what an earlier weapon left. A
    // weapon of her element but not her kind shows `strongAttr_` alone.
    strongGear_->setActive(isGear);
    strongAttr_->setActive(isAttr);
    if (!isGear && !isAttr) return;
    // Bound to this element, so the timer has no effect once the element is gone.
    engine::timer(1).bindTo(*this).subscribe([this](int64_t) {
        // Switching it off first makes it start afresh if it is still active from the weapon
        // before.
        strongPoint_->setActive(false);
        strongPoint_->setActive(true);
    });
}

// --- what it shows

void ElemMember::reset(int partyIdx, int memberIdx, bool isFullScreen) {
    const engine::Ref<::UI::UIImageEx> headers[] = {leaderIcon_, no2Icon_, no3Icon_};
    // Exactly one header is on for places 0 to 2: `memberIdx` 1 shows `no2Icon_` and hides the
    // other two.
    for (int i = 0; i < 3; ++i) headers[i]->object()->setActive(i == memberIdx);
    partyIdx_ = partyIdx;
    slotIdx_ = memberIdx;
    isFullScreen_ = isFullScreen;
    // Must come before CharaData(), which reads this setting to choose between the two views.
    playerSetting_ = PartyEditManager::Instance()->getPartySlot(Mode::Normal, partyIdx, memberIdx);
    if (CharaData())
        setCharacter();
    else
        setEmpty();
    multi_->setActive(partyIdx == 0 && memberIdx == 0);
    hangerBtn_->object()->setActive(!isFullScreen);
}

// Has to undo whatever setCharacter may have shown, because the same element is used again for
// other places.
void ElemMember::setEmpty() {
    noData_->setActive(true);
    detailBase_->setActive(false);
    characterBtn_.image->forceRelease();
    // Also forgets the remembered pieces, so update won't compare gear of the member who stood
    // here before.
    for (IconButton* button : iconButtons()) button->release();
    lvView_->setData(nullptr, true);
    lvView_->object()->setActive(false);
    for (const Number& number : {hpText_, meleeText_, meleeAtrText_, rangeText_, rangeAtrText_, defText_, spdText_})
        number->setValue(0, true);
    for (const Marker& star : rarityIcon_) star->setActive(false);
    if (festaACIcon_) festaACIcon_->refresh(Hash());
    if (festaACDetail_) festaACDetail_->refresh(Hash());
    nameText_->setText("");
}

// Needs a character: reset calls it only after CharaData() has given one, so neither the pointer
// nor `playerSetting_` is tested again.
void ElemMember::setCharacter() {
    const CharaPtr chara = CharaData();
    const Hash id = chara->Id();
    const Parameter param(*playerSetting_);
    detailBase_->setActive(true);
    noData_->setActive(false);
    const std::string picture = Charas::Instance()->getImage(id);
    characterBtn_.image->load(picture, picture);
    if (festaACIcon_) festaACIcon_->refresh(id);
    if (festaACDetail_) festaACDetail_->refresh(id);

    const std::string name =
        Configs::getMessageStr(Singleton<ActressTableAccessor>::Instance()->getName(chara->ActressId()));
    nameText_->setText(name);
    // Counts UTF-16 units, not bytes, so a name in kana isn't taken for a long one: 7 characters
    // keep 0.75, and 8 shrink to 0.625.
    const float scale = base::toUtf16(name).size() > 7 ? 0.625f : 0.75f;
    nameText_->transform()->setLocalScale({scale, scale, 1});
    lvView_->object()->setActive(true);
    lvView_->setData(chara, true);
    setParam(param);

    const bool isSecret = isBeforeFirstGear();
    // Same order as iconButtons() and Gear::Slots, since one index runs through all three. A
    // change to one of them must be made in the others, or a slot would show another slot's piece
    // or marker.
    const Marker none[] = {lAtkNone_, sAtkNone_, aEquipNone_, lEquipNone_};
    for (size_t slot = 0; slot < Gear::Slots.size(); ++slot) {
        IconButton& button = *iconButtons()[slot];
        button.image->object()->setActive(!isSecret);
        none[slot]->setActive(isSecret);
        if (!isSecret) button.setButtonImage(Gear::pieceIn(*chara, Gear::Slots[slot]));
    }
    const size_t rarity = CatalogTableAccessor::rarityOf(id);
    // Rarity 3 lights icons 0 to 2. A rarity beyond the number of icons just lights them all.
    for (size_t i = 0; i < rarityIcon_.size(); ++i) rarityIcon_[i]->setActive(i < rarity);
    capaOver_->setActive(param.Cost().IsOver());
}

// Shared by setCharacter and update. It asks about the secret each time, so the numbers come back
// with the next call after that lesson is over.
void ElemMember::setParam(const Parameter& param) {
    const bool isSecret = isBeforeFirstGear();
    for (const Number& number : {hpText_, meleeText_, meleeAtrText_, rangeText_, rangeAtrText_, defText_, spdText_})
        number->object()->setActive(!isSecret);
    if (isSecret) {
        lAttrIcon_->setIdx(-1);
        sAttrIcon_->setIdx(-1);
        // Both markers of each weapon go off here, whereas setAttribute always leaves one of the
        // two on.
        for (const Marker& marker : {sAtr_, sAtrZero_, lAtr_, lAtrZero_}) marker->setActive(false);
        return;
    }
    hpText_->setValue(param.Hp().Total());
    meleeText_->setValue(param.SAtk().Total());
    rangeText_->setValue(param.LAtk().Total());
    defText_->setValue(param.Def().Total());
    spdText_->setValue(param.Spd().Total());
    meleeAtrText_->setValue(param.Attr().infoS.value);
    rangeAtrText_->setValue(param.Attr().infoL.value);
    setAttribute(param.setting.wepS, param.Attr().infoS.index, false);
    setAttribute(param.setting.wepL, param.Attr().infoL.index, true);
}

// Fills the far or the near set of widgets, depending on `isFar`. Without a weapon, or with one
// that has no element, the icon gets -1, the zero marker replaces the normal one, and `index`
// isn't used for a colour.
void ElemMember::setAttribute(const std::shared_ptr<UserData::Arma>& weapon, int index, bool isFar) {
    const bool isThere = weapon && Weapons::Instance()->getAttribute2nd(weapon->Id()) != Common::Attribute::Nothing;
    (isFar ? lAttrIcon_ : sAttrIcon_)->setIdx(isThere ? index : -1);
    if (isThere) (isFar ? rangeAtrText_ : meleeAtrText_)->setColour(attrTextColor_->getBattleColor(index));
    (isFar ? lAtr_ : sAtr_)->setActive(isThere);
    (isFar ? lAtrZero_ : sAtrZero_)->setActive(!isThere);
}

void ElemMember::update() {
    bool isChanged = lvView_->update(false);
    const CharaPtr chara = CharaData();
    // `|=` still calls update on the remaining buttons after one has reported a change. With `||`
    // they would be skipped, and two pieces changed together would not both be redrawn in this
    // pass.
    for (size_t slot = 0; slot < Gear::Slots.size(); ++slot)
        isChanged |= iconButtons()[slot]->update(Gear::Slots[slot], chara);
    // The parameters are worked out again only after a change. The weight mark goes with them, as
    // new gear can push the cost over the limit or back under it.
    if (isChanged && chara) {
        const Parameter param(*playerSetting_);
        setParam(param);
        capaOver_->setActive(param.Cost().IsOver());
    }
    // Who takes a member means her, not the next party.
    if (elem_ && elem_->Parent() && (characterBtn_.button->IsHolded() || checker_->IsPointerInside()))
        elem_->Parent()->haltControl();
}

// Turning the object off and on again is what restarts the animation.
void ElemMember::resetBtnAnim() {
    characterBtn_.button->object()->setActive(false);
    characterBtn_.button->object()->setActive(true);
}

// The indices are the caller's and may differ from those that reset stored, so a member who has
// changed places can be written to the new one. `partyIdx_` and `slotIdx_` stay as they were.
void ElemMember::saveMember(int partyIdx, int memberIdx) const {
    PartyEditManager::Instance()->setPartySlot(Mode::Normal, partyIdx, memberIdx, playerSetting_);
}

// --- what a suggestion changes

void ElemMember::showFormerOwner(size_t slot, const CharaPtr& chara) {
    // `slot` is a position in iconButtons(), not a Category. Null hides the icon, and the picture
    // loaded before stays in it unseen.
    const Picture& icon = iconButtons()[slot]->equipIcon;
    icon->object()->setActive(!!chara);
    if (!chara) return;
    const std::string name = Charas::Instance()->getMiniIcon(chara->Id());
    icon->load(name, name);
}

// The order is fixed: far attack, near attack, hp, defence, speed. With only `isRaised[2]` set,
// `hpEffect_` alone is shown; entries that are false switch their effect off.
void ElemMember::showRaised(const std::array<bool, 5>& isRaised) {
    const Marker effects[] = {latkEffect_, satkEffect_, hpEffect_, defEffect_, spdEffect_};
    for (size_t i = 0; i < isRaised.size(); ++i) effects[i]->setActive(isRaised[i]);
}

void ElemMember::hideMarks() {
    // The empty braces make an array of five false values, so every effect goes off.
    showRaised({});
    for (IconButton* button : iconButtons()) button->equipIcon->object()->setActive(false);
}

}
