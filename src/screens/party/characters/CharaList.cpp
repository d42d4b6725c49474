/*
 * Runs the page that lists the player's characters and shows figures, skills and gear of the
 * selected one. Setup wires the buttons, fills the list and then the panel; a tap on an element
 * moves the selection and refreshes the panel. The selection is held twice: as an element for the
 * present list, and as an id in a static that outlives the page and lets a refill find the same
 * character again. Changes made in the windows or the armament panel come back through callbacks,
 * which redraw the figures and put the selected element in its sorted place again.
 */
#include "screens/party/characters/CharaList.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "screens/catalog/CatalogName.h"
#include "screens/catalog/Gear.h"
#include "screens/catalog/ScrollHolders.h"
#include "screens/catalog/SortFilterWin.h"
#include "screens/catalog/detail/CharaDetailWin.h"
#include "screens/catalog/detail/FestaAdvChara.h"
#include "screens/catalog/detail/ResumeWin.h"
#include "screens/catalog/detail/SkillDetailWin.h"
#include "screens/catalog/levelup/LvUpWin.h"
#include "screens/party/characters/ArmamentPanel.h"
#include "sound/Player.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "tables/skills/SkillactiveTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/marks/Attributes.h"
#include "ui/marks/LvView.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "user/CalcCharacterParameter.h"
#include "user/Unit.h"
#include "user/UserStatus.h"

namespace Pages::Frame::ArmamentTop::SubPages::CharaList {

COMPONENT(Main)

using base::Hash;
using Category = CatalogTableAccessor::Category;
using Charas = Singleton<Chara_BaseTableAccessor>;

void Main::Skill::fields(engine::Fields& f) {
    f("name", name);
    f("icon", icon);
}

void Main::StatusAccessor::fields(engine::Fields& f) {
    f("icon", icon);
    // These two are the ones passed with a 0, and setupInfo checks both for null before it uses
    // them.
    f("fesAdvCharaIcon", fesAdvCharaIcon, 0);
    f("fesAdvCharaDetail", fesAdvCharaDetail, 0);
    f("starList", starList, 4);
    f("level", level);
    f("levelMax_", levelMax_);
    f("lvLimit_", lvLimit_);
    f("nameLbl_", nameLbl_);
    f("hp", hp);
    f("lAtk", lAtk);
    f("lAtr", lAtr);
    f("lAtrZero", lAtrZero);
    f("sAtk", sAtk);
    f("sAtr", sAtr);
    f("sAtrZero", sAtrZero);
    f("def", def);
    f("spd", spd);
    f("special", special);
    f("ofArm", ofArm);
    f("ofLeg", ofLeg);
    f("lAttrIcon_", lAttrIcon_);
    f("sAttrIcon_", sAttrIcon_);
    f("attrTextColor_", attrTextColor_);
}

// Only what is bound from outside stands here. The texture manager, the sort list and the selected
// element are state of the running page, and setup or fill provides them.
void Main::fields(engine::Fields& f) {
    f("lvUpBtn_", lvUpBtn_);
    f("toHangerBtn_", toHangerBtn_);
    f("catHolder_", catHolder_);
    f("capacity_", capacity_);
    f("sortButton_", sortButton_);
    f("sortType_", sortType_);
    f("sortAscDsc_", sortAscDsc_);
    f("statusAccessor_", statusAccessor_);
    f("armamentPanel_", armamentPanel_);
    f("charaDetailBtn_", charaDetailBtn_);
    f("resumeBtn_", resumeBtn_);
    f("skillBtn_", skillBtn_);
    f("strongPoint_", strongPoint_);
    f("strongGear_", strongGear_);
    f("strongAttr_", strongAttr_);
}

// Null while nothing is selected, which is the case when fill found nobody to show.
Main::CharaPtr Main::selected() const { return selElemInfo_ ? selElemInfo_->charaData : nullptr; }

// The first member of the first normal party. An empty Hash comes back when the party, the slot or
// its character is missing; fill then finds no match and takes the first one shown.
static Hash leader() {
    const auto party = UserStatus::Instance()->partySetting.getParty(UserData::PlayerParty::Mode::Normal, 0);
    const auto unit = party ? party->getPlayerSetting(0) : nullptr;
    return unit && unit->Character() ? unit->Character()->Id() : Hash();
}

void Main::setup(TexManager* texManager, std::function<void(const CharaPtr&)> onHangerBtn, bool isBack) {
    texManager_ = texManager;
    // Coming back keeps the earlier selection; a fresh entry, or a return with nothing remembered,
    // starts from the leader. This must be settled before fill runs, since fill looks for this id.
    if (!isBack || backableData_g == Hash()) backableData_g = leader();
    // Wraps an action so that it runs with whoever is selected at the time of the click, not at
    // the time of setup, and does nothing when there is nobody.
    const auto onSelected = [this](const engine::Ref<::UI::UIButtonEx>& button, auto action) {
        button->onClick.add([this, action] {
            if (const CharaPtr chara = selected()) action(chara);
        });
    };
    // Not guarded as the others are: with nobody selected the callback is still called, and gets
    // null.
    toHangerBtn_->onClick.add([this, onHangerBtn] { onHangerBtn(selected()); });
    // Handed to windows opened from here, so it is tied to the life of this page rather than
    // capturing it bare.
    const auto changed = engine::whileAlive(*this, [this] { onPrmChanged(); });
    onSelected(lvUpBtn_, [=, this](const CharaPtr& chara) {
        Common::LvUpUpgWindow::LvUpWin::create(texManager_, chara, {.onSubmit = changed});
    });
    onSelected(resumeBtn_,
               [this](const CharaPtr& chara) { Common::CharaDetailWin::Resume::Body::create(texManager_, chara); });
    onSelected(charaDetailBtn_, [](const CharaPtr& chara) {
        Common::DetailWin::Chara::Body::create(FramePageController::WindowRoot(), chara, nullptr, true);
    });
    onSelected(skillBtn_, [=](const CharaPtr& chara) {
        Common::DetailWin::Skill::Body::create(FramePageController::WindowRoot(), chara, [=](bool isChanged) {
            if (isChanged) changed();
        });
    });
    // The panel, the list and the pictures get their texture manager here, before fill and
    // setupInfo further down put content into them.
    armamentPanel_->setup(texManager, [this](const CharaPtr& chara, Category category, bool isLevelUp) {
        updateParam(chara, category, isLevelUp);
    });
    catHolder_->setup(texManager, [this](const ElemPtr& elem) { onElemTapped(elem); }, true);
    statusAccessor_.setup(texManager);
    const SaveData settings = getSortSaveData();
    if (settings.filterSetting) settings.filterSetting->resetSelection(); // who was hidden the last time is seen again
    settings.save();
    // Unfiltered, so each known character is listed on entry; the filter counts only after the
    // sort window has reported back.
    fill(settings, false);
    setupInfo();
    setSortLabel();
    sortButton_->onClick.add([this] { openSort(); });
    strongPoint_->setActive(false);
}

bool Main::update(float dt) {
    // When the base says no, the level view is not advanced either, and the caller gets the same
    // answer.
    if (!SubPageBaseT::update(dt)) return false;
    statusAccessor_.level->update(false);
    return true;
}

// --- the list

Main::SaveData Main::getSortSaveData() const {
    return {SORT_SAVE_NAME, sortList_.createFilterSetting(SORT_ID), sortList_.createSortSetting(SORT_ID)};
}

// Who is selected stays so, also where the filter hides her.
void Main::fill(const SaveData& settings, bool isFiltered) {
    // One object serves all the elements built below, so it is made once, ahead of the loop.
    const Common::Gear::InUse inUse;
    const auto status = UserStatus::Instance();
    std::vector<ElemPtr> shown;
    selElemInfo_ = nullptr;
    for (const auto& [id, chara] : status->characterList) {
        const auto elem = std::make_shared<Elem>(chara, inUse);
        if (!elem->IsKnown()) continue;
        // Noted before the filter is asked, so a hidden character can remain selected without
        // being in the list. Such an element exists only in selElemInfo_.
        if (id == backableData_g) selElemInfo_ = elem;
        if (!isFiltered || !settings.filterSetting || settings.filterSetting->filterCore(*elem)) shown.push_back(elem);
    }
    // Reached when the remembered id is not among the known characters. The list is not sorted
    // yet, so this is the first in the order of characterList, not the one that will stand on top.
    if (!selElemInfo_ && !shown.empty()) selElemInfo_ = shown.front();
    if (selElemInfo_) {
        selElemInfo_->isSelected = true;
        // Keeps the static in step with the fallback. With nobody to select it stays as it was.
        backableData_g = selElemInfo_->id;
    }
    sortList_.sort(shown, *settings.sortSetting);
    catHolder_->removeAll();
    catHolder_->pushAll(shown, settings.sortSetting->currentIsAsc,
                        sortList_.getSortFldFunc(settings.sortSetting->currentOrder));
    catHolder_->resetViewPos(0);
    // Counts the whole characterList, so the number does not shrink with the filter and includes
    // those skipped as unknown.
    capacity_->setText(std::to_string(status->characterList.size()));
}

void Main::onElemTapped(const ElemPtr& elem) {
    // Clearing comes first because the tapped element may be the selected one already; the other
    // way round it would end up unmarked.
    if (selElemInfo_) selElemInfo_->isSelected = false;
    selElemInfo_ = elem;
    elem->isSelected = true;
    backableData_g = elem->id;
    ::Sound::Player::playSE("button_positive");
    setupInfo();
}

void Main::openSort() {
    const SaveData settings = getSortSaveData();
    // The window and this callback work with the same settings. Here fill gets true, so the filter
    // chosen in the window applies from now on.
    const auto sorted = engine::whileAlive(*this, [this, settings] {
        fill(settings, true);
        setSortLabel();
    });
    Common::SortFilterWin::Body::create(FramePageController::WindowRoot(), texManager_, settings, sorted);
}

void Main::setSortLabel() {
    const SaveData settings = getSortSaveData();
    sortType_->setText(Configs::getMessageStr(sortList_.getOrderLabel(settings.sortSetting->currentOrder)));
    sortAscDsc_->setText(settings.sortSetting->directionLabel());
}

// --- the selected one

void Main::StatusAccessor::setup(TexManager* texManager) const {
    // Needed before show or setupInfo loads anything into these four pictures; Main::setup sees to
    // that order.
    for (const Picture& picture : {icon, special.icon, ofArm.icon, ofLeg.icon}) picture->setup(texManager);
    nameLbl_->setup(texManager);
}

void Main::setupInfo() {
    const CharaPtr chara = selected();
    // Set before the early return, so that with nobody selected the button is off. At the maximum
    // level it is off as well.
    lvUpBtn_->setInteractable(chara && chara->LvData().Lv() < chara->LvData().MaxLv());
    if (!chara) return;
    const StatusAccessor& panel = statusAccessor_;
    const std::string picture = Charas::Instance()->getImage(chara->Id());
    panel.icon->load(picture, picture);
    if (panel.fesAdvCharaIcon) panel.fesAdvCharaIcon->refresh(chara->Id());
    if (panel.fesAdvCharaDetail) panel.fesAdvCharaDetail->refresh(chara->Id());
    panel.nameLbl_->setName(chara->Id());
    // Rarity 3 with four stars bound lights indices 0, 1 and 2 and turns off index 3.
    for (size_t i = 0; i < panel.starList.size(); ++i) panel.starList[i]->setActive(i < selElemInfo_->rarity);
    viewParam();
    // Showing a character here is enough for her to stop counting as new.
    UserStatus::Instance()->newMarkData.setOld(chara->Id());
    armamentPanel_->setCharacter(chara);
}

void Main::Skill::show(const std::string& skillId) const {
    const auto skills = Singleton<SkillactiveTableAccessor>::Instance();
    const auto isThere = [](const std::string& text) { return !text.empty() && text != "none"; };
    // The name passes the same test as the id: a skill whose table name is empty or "none" is
    // treated as no skill. For the id "none" the table is not asked at all, the icon is hidden and
    // the text says that there is no active skill.
    const std::string key = isThere(skillId) ? skills->getName(skillId) : "";
    icon->object()->setActive(isThere(key));
    name->setText(Configs::getMessageStr(isThere(key) ? key : "P_ARMATOP_MSG_CHARALIST_NO_ACTIVESKILL"));
    // The icon is hidden by now, so whatever picture it had before can stay loaded.
    if (!isThere(key)) return;
    const std::string picture = skills->getIcon(skillId);
    icon->load(picture, picture);
}

void Main::viewParam() {
    const CharaPtr chara = selected();
    // The parameters are computed afresh on each call, so a change of level or gear shows without
    // clearing anything first. Somebody must be selected, as chara is used unchecked below;
    // setupInfo returns before this call when there is nobody.
    statusAccessor_.viewParam(chara, Parameter(chara));
    const auto skills = Singleton<SkillactiveTableAccessor>::Instance();
    statusAccessor_.special.show(skills->getKeyFromHash(chara->SpSklId()).value_or(""));
    // An empty slot gives an empty id, which show turns into the text for no skill.
    const auto skillOf = [](const auto& piece) {
        return piece ? Singleton<Equipment_BaseTableAccessor>::Instance()->getActiveSkill(piece->Id()) : "";
    };
    statusAccessor_.ofArm.show(skillOf(chara->ArmEquip()));
    statusAccessor_.ofLeg.show(skillOf(chara->LegEquip()));
}

void Main::StatusAccessor::viewParam(const CharaPtr& chara, const Parameter& param) const {
    // How far her own maximum lies from the one in the table. With 50 in the table, a maximum of
    // 60 gives "+10", 50 gives "-" and 45 gives "-5", where the minus comes from the number
    // itself.
    const int maxLv = chara->LvData().MaxLv(), more = maxLv - Charas::Instance()->getMaxLv(chara->Id());
    level->setData(chara, false);
    levelMax_->setText(base::format(Configs::getMessageStr("P_ARMATOP_MSG_CHARALIST_MAXLEVEL"), maxLv));
    lvLimit_->setText(more == 0 ? "-" : (more > 0 ? "+" : "") + std::to_string(more));
    hp->setValue(param.Hp().Total());
    lAtk->setValue(param.LAtk().Total());
    sAtk->setValue(param.SAtk().Total());
    def->setValue(param.Def().Total());
    spd->setValue(param.Spd().Total());
    viewAttribute(true, param.Attr().infoL.index, param.Attr().infoL.value);
    viewAttribute(false, param.Attr().infoS.index, param.Attr().infoS.value);
}

void Main::StatusAccessor::viewAttribute(bool isFar, int index, int value) const {
    const Number& number = isFar ? lAtr : sAtr;
    // Number and zero marker exclude each other. At 0 the marker stands in, the icon gets index
    // -1, and the number keeps its old text and colour unseen.
    number->object()->setActive(value != 0);
    (isFar ? lAtrZero : sAtrZero)->setActive(value == 0);
    (isFar ? lAttrIcon_ : sAttrIcon_)->setIdx(value == 0 ? -1 : index);
    if (value == 0) return;
    number->setValue(value);
    number->setColour(attrTextColor_->getBattleColor(index));
}

// --- after she has changed

void Main::onPrmChanged() {
    // The panel is redrawn first; replaceSelected then deals with the list, and returns at once if
    // nobody is selected.
    setupInfo();
    replaceSelected();
}

void Main::replaceSelected() {
    if (!selElemInfo_) return;
    const std::vector<ElemPtr> shown = catHolder_->Elements();
    for (const ElemPtr& elem : shown) elem->param = nullptr; // a piece may have come from any of them
    // Done apart from the loop, since the filter may have kept her out of the shown elements.
    selElemInfo_->param = nullptr;
    // Only an element that is in the list may be taken out and put back; a hidden one must not
    // slip in this way. The figures were dropped above, before the new place is sought. The others
    // keep their places, even if they lost a piece to her.
    if (std::ranges::find(shown, selElemInfo_) != shown.end()) {
        const SaveData settings = getSortSaveData();
        const auto order = settings.sortSetting->currentOrder;
        catHolder_->remove(selElemInfo_);
        catHolder_->push(selElemInfo_, settings.sortSetting->currentIsAsc, sortList_.getSortFunc(order),
                         sortList_.getSortFldFunc(order));
    }
    // Comes last, when each element has its place and the old figures are gone; it also runs when
    // she is hidden, because others may have changed.
    catHolder_->refreshParam();
}

void Main::updateParam(const CharaPtr& chara, Category category, bool isLevelUp) {
    viewParam();
    replaceSelected();
    // Any category but WeaponL reads the short weapon here. That is harmless for armour, as the
    // isWeapon test below leaves before the weapon is used.
    const bool isFar = category == Category::WeaponL;
    const auto& weapon = isFar ? chara->WepLong() : chara->WepShort();
    // The hint is about a newly chosen weapon: levelling up a piece, changing something else or
    // leaving the slot empty shows none.
    if (isLevelUp || !Common::Gear::isWeapon(category) || !weapon) return;
    const auto weapons = Singleton<Weapon_BaseTableAccessor>::Instance();
    const int good =
        isFar ? Charas::Instance()->getGoodLWeapon(chara->Id()) : Charas::Instance()->getGoodSWeapon(chara->Id());
    // A 0 in the table must not match a weapon whose type happens to be 0.
    const bool isGear = good != 0 && good == weapons->getType(weapon->Id());
    const bool isAttr = Charas::Instance()->getGoodAttr(chara->Id()) == weapons->getAttribute2nd(weapon->Id());
    strongGear_->setActive(isGear);
    strongAttr_->setActive(isAttr);
    // With neither match the timer isn't started, and strongPoint_ is left as it is.
    if (!isGear && !isAttr) return;
    engine::timer(1).bindTo(*this).subscribe([this](int64_t) {
        // Off and on again, so that it is activated anew even if it is still showing from the
        // weapon before. Its two parts were already chosen above.
        strongPoint_->setActive(false);
        strongPoint_->setActive(true);
    });
}

}
