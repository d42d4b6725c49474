/*
 * Builds the list of a stage's areas, each shown as a map picture followed by its bosses, and lets
 * the player pick one picture to learn its weak attribute. ElemInfo works out the pictures from
 * the stage and wave tables, Elem lays them out as OneIcon views, and ScrollHolder keeps at most
 * one picked across all areas. A tap goes from OneIcon through Elem to the holder, which clears
 * the old choice, marks the new one and passes the weak attribute on. The holder's setup has to
 * come before its elements are made, since they take the texture manager from it.
 */
#include "screens/quest/briefing/AreaHolder.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "battle/areas/WaveManager.h"
#include "battle/enemies/EnemyParams.h"
#include "battle/enemies/EnemyParamsExtension.h"
#include "core/Singleton.h"
#include "gfx/effects/ButtonParticleManager.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "math/Statics.h"
#include "sound/Player.h"
#include "tables/battle/EnemyattributesetTableAccessor.h"
#include "tables/battle/MapTableAccessor.h"
#include "tables/battle/Wave_DataTableAccessor.h"
#include "tables/quest/Stage_Data_TableAccessor.h"
#include "ui/text/UITextEx.h"
#include <cmath>

namespace Pages::Frame::QuestTop::SubPages::StoryBriefing::AreaHolder {

COMPONENT(OneIcon)
COMPONENT(Elem)
COMPONENT(ScrollHolder)

using base::Hash;
using Sub::UI::FastScrollHolder::Entry;

// --- an area

using Bosses = std::vector<ElemInfo::BossInfo>;

// Null: the group brings none.
static std::shared_ptr<EnemyParams> bossIn(const Wave_DataTableAccessor& groups, Hash group, Hash attributes) {
    // A group without an enemy id, an id the table doesn't know and a body type that isn't a boss
    // all give null. The overrides run before the return, so lookOf reads the icon and weakness
    // they leave.
    const auto enemies = Singleton<EnemyparameterTableAccessor>::Instance();
    const std::string id = groups.getEnemy(group);
    if (id.empty() || !enemies->containsKey(id)) return nullptr;
    const std::shared_ptr<EnemyParams> enemy = EnemyParamsExtension::convert(*enemies, id);
    if (!EnemyParams::isBossBodyType(enemy->type)) return nullptr;
    EnemyParams::overrideAttributeSet(enemy.get(), attributes);
    EnemyParams::overrideAppearance(enemy.get());
    return enemy;
}

// A set attribute beats the enemy's own weakness, but a hidden boss gets neither: its weakness
// stays empty, so the icon can't give it away. For a boss whose two pictures are the same, hiding
// therefore changes only the weakness.
static ElemInfo::BossInfo lookOf(const EnemyParams& enemy, bool isHidden, const std::optional<WeakAttr>& setAttr) {
    if (isHidden) return {enemy.udIcon, WeakAttr::createAsEmpty()};
    return {enemy.icon, setAttr.value_or(WeakAttr{uint8_t(enemy.weakAttr)})};
}

// All bosses of its groups. One that comes by chance stands once for each group that can bring it.
static Bosses bossesOf(const Wave_DataTableAccessor& groups, Hash attributes, bool isUnknown,
                       const std::optional<WeakAttr>& setAttr) {
    Bosses all;
    std::optional<ElemInfo::BossInfo> random; // waits for the groups that bring it
    for (Hash group : groups.HashKeys()) {
        // Counts only once a random boss has been found; until then such a group is read like any
        // other. With a random boss in group 1 and groups 2 and 3 able to bring it, the list gets
        // it twice.
        if (random && WaveManager::isRandomBossEnter(&groups, group)) {
            all.push_back(*random);
            continue;
        }
        const auto enemy = bossIn(groups, group, attributes);
        const bool isRandom = WaveManager::isRandomBossAreaQuest(&groups, group);
        // Only the first random boss is taken. It isn't listed here but by the later groups that
        // let it enter, so without such a group it doesn't appear.
        if (!enemy || (isRandom && random)) continue;
        // One that comes by chance and has no other picture stays unknown for good.
        const bool isHidden = (isUnknown && enemy->hasUdIcon) || (isRandom && enemy->udIcon == enemy->icon);
        if (isRandom)
            random = lookOf(*enemy, isHidden, setAttr);
        else
            all.push_back(lookOf(*enemy, isHidden, setAttr));
    }
    return all;
}

// A map of the frontier tells who fights there, and the first monster, which comes last. Of those who come by chance
// the first one stands for all.
static Bosses bossesOnMap(const Wave_DataTableAccessor& groups, Hash attributes, bool isUnknown,
                          const std::optional<WeakAttr>& setAttr) {
    Bosses all;
    std::optional<ElemInfo::BossInfo> monster;
    bool hasRandom = false;
    for (Hash group : groups.HashKeys()) {
        const auto enemy = bossIn(groups, group, attributes);
        // The exchange runs only for a random group that really has a boss, so a group without one
        // doesn't use up the single place.
        if (!enemy || (WaveManager::isRandomBossAreaQuest(&groups, group) && std::exchange(hasRandom, true))) continue;
        if (!EnemyParams::isBossBodyTypeNotHumanoid(enemy->type))
            all.push_back(lookOf(*enemy, false, setAttr));
        else if (!monster)
            monster = lookOf(*enemy, isUnknown && enemy->hasUdIcon, setAttr);
    }
    // Humanoid bosses went in during the loop and are never hidden. The monster was held back so
    // that it ends up last wherever its group stood.
    if (monster) all.push_back(*monster);
    return all;
}

// Returns early when data is missing and leaves the remaining fields as they were initialized. An
// unknown stage or an areaNo past the last area gives no picture at all; an area without a wave
// still has its map picture and weakness, but no bosses.
ElemInfo::ElemInfo(const Param& param) : areaNo(param.areaNo), imgDelayTime(param.imgDelayTime) {
    const auto stages = param.questType->StgTbl();
    const Stage_Data_TableAccessor::Line* stage = stages->get(param.stageId);
    if (!stage || areaNo >= int(stage->areas.size())) return;
    const Stage_Data_TableAccessor::Area& area = stage->areas[size_t(areaNo)];
    mapSpName = Singleton<MapTableAccessor>::Instance()->getIcon(area.map);
    const auto& sets = *Singleton<EnemyattributesetTableAccessor>::Instance();
    // An attribute set given for the area replaces the weakness from the stage table.
    mapWeakAttr = param.areaEAId != Hash() ? WeakAttr{sets.getWeakAttr(param.areaEAId)} : area.weakAttr;
    if (area.wave.empty()) return;
    std::optional<WeakAttr> ofBosses;
    // bossEAId is used twice: here for the weakness shown on all bosses that aren't hidden, and in
    // bossIn to change the enemy's attributes.
    if (param.bossEAId != Hash()) ofBosses = WeakAttr{sets.getWeakAttr(param.bossEAId)};
    const bool isUnknown =
        param.playStatus == OpenParam::PlayStatus::New || param.playStatus == OpenParam::PlayStatus::Played;
    const Wave_DataTableAccessor groups(area.wave, false);
    bossList = (param.isOnMap ? bossesOnMap : bossesOf)(groups, param.bossEAId, isUnknown, ofBosses);
}

// --- a picture

void OneIcon::fields(engine::Fields& f) {
    f("icon_", icon_);
    f("weakAttrIcon_", weakAttrIcon_, 12);
    f("selFrame_", selFrame_);
    f("pushScaleRoot_", pushScaleRoot_);
    f("pushedScale_", pushedScale_);
    f("pushScaleHL_", pushScaleHL_);
    f("selectSeName_", selectSeName_);
    f("deselectSeName_", deselectSeName_);
}

void OneIcon::setup(TexClusterForImage::ManagerRoot* texMngr) { icon_->setup(texMngr); }

// Prepares the view for another picture and drops the old one first, so that it doesn't show
// during the delay. With a delay of 0 or less the new picture loads at once; otherwise update()
// loads it when the time has run out.
void OneIcon::reset(const std::string& iconName, float delay, WeakAttr weakAttr, OnSelected onSelected) {
    iconName_ = iconName;
    weakAttr_ = weakAttr;
    onSelected_ = std::move(onSelected);
    icon_->forceRelease();
    // The raw attribute value is the index of the one mark to show. A value without a slot shows
    // none, and empty slots are skipped.
    for (size_t i = 0; i < weakAttrIcon_.size(); i++)
        if (weakAttrIcon_[i]) weakAttrIcon_[i]->setActive(i == weakAttr.rawData);
    delayTCnt_ = delay;
    if (delay <= 0) icon_->load(iconName_, iconName_);
    fInput_.reset();
    setSelected(false);
    curPushScale_ = 1;
}

void OneIcon::setSelected(bool isSelected) {
    isSelected_ = isSelected;
    selFrame_->setActive(isSelected);
}

// Has to run every frame, as it reads the taps, moves the scale and counts down the delayed load.
void OneIcon::update(float dt, bool isPointerInside) {
    fInput_.update(isPointerInside);
    if (fInput_.IsLastTapped && fInput_.LastTappedParam.isShortTap) {
        curPushScale_ = 1;
        ::Sound::Player::playSE(isSelected_ ? deselectSeName_ : selectSeName_);
        Fx::ButtonParticleManager::tryPlay(Fx::ButtonParticleManager::Type::Default, fInput_.LastTappedParam.beginPos);
        setSelected(!isSelected_);
        // Told after the flip, so the listener gets the new state. The call goes through a copy,
        // which stays valid even if the listener resets this icon and replaces onSelected_.
        if (auto told = onSelected_) told(isSelected_, weakAttr_);
    } else if (fInput_.IsLastDragged && isPointerInside) {
        curPushScale_ = pushedScale_;
    } else {
        // Shrinks the distance to 1 by a rate that depends on dt, so the speed doesn't hang on the
        // frame rate. At a rate of 0.5, a scale of 0.9 becomes 0.95.
        curPushScale_ = 1 + (curPushScale_ - 1) * PMath::Statics::calcRateByHalfLife(pushScaleHL_, dt);
    }
    pushScaleRoot_->setLocalScale({curPushScale_, curPushScale_, curPushScale_});
    // Ends here once the delay is over, so the picture is loaded a single time per reset.
    if (delayTCnt_ <= 0) return;
    delayTCnt_ -= dt;
    if (delayTCnt_ <= 0) icon_->load(iconName_, iconName_);
}

// --- the view of an area

void Elem::fields(engine::Fields& f) {
    ElementBase::fields(f);
    f("title_", title_);
    f("oneIconPrefab_", oneIconPrefab_);
    f("mapIconRoot_", mapIconRoot_);
    f("bossIconRoot_", bossIconRoot_);
}

// The map icon is made once and kept for every area this view shows later. It has to exist before
// reset(), which takes the width of all icons from it.
void Elem::firstInitialize(TexClusterForImage::ManagerRoot* texMngr) {
    texMngr_ = texMngr;
    mapIcon_ = engine::instantiate(oneIconPrefab_.get(), mapIconRoot_);
    mapIcon_->setup(texMngr);
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Entry& entry) {
    const auto info = std::static_pointer_cast<ElemInfo>(entry);
    auto& holder = static_cast<ScrollHolder&>(parent);
    // Makes the callback for one icon. Picking reports the icon's index and weakness; tapping the
    // picked icon again reports DIS_SEL and an empty weakness, which clears the choice.
    const auto tell = [this, &holder](int index) -> OneIcon::OnSelected {
        return [this, &holder, index](bool isPicked, WeakAttr weakAttr) {
            holder.onSelected(*this, isPicked ? index : ElemInfo::DIS_SEL,
                              isPicked ? weakAttr : WeakAttr::createAsEmpty());
        };
    };
    const float iconWidth = mapIcon_->rectTransform()->size().x;
    // The map takes one icon width and each boss adds another: with icons 100 wide and two bosses
    // the view becomes 300 wide.
    width_ = iconWidth;
    mapIcon_->reset(info->mapSpName, info->imgDelayTime, info->mapWeakAttr, tell(ElemInfo::SEL_MAP));
    title_->setText(base::format(Configs::getMessageStr("P_QUESTTOP_MSG_BRIEF_AH_AT"), info->areaNo + 1));
    // Runs over the longer of the two lists, since the view is used again for other areas. With
    // three icons made earlier and one boss now, the last two are switched off but kept.
    for (size_t i = 0; i < std::max(info->bossList.size(), bossIcons_.size()); i++) {
        const bool isThere = i < info->bossList.size();
        if (i >= bossIcons_.size()) {
            OneIcon* made = engine::instantiate(oneIconPrefab_.get(), bossIconRoot_);
            made->rectTransform()->setAnchoredPosition({float(i) * iconWidth, 0});
            made->setup(texMngr_);
            bossIcons_.push_back(made);
        }
        bossIcons_[i]->object()->setActive(isThere);
        if (!isThere) continue;
        const ElemInfo::BossInfo& boss = info->bossList[i];
        bossIcons_[i]->reset(boss.spName, info->imgDelayTime, boss.weakAttr, tell(int(i)));
        width_ += iconWidth;
    }
    ElementBase::reset(parent, entry);
    rtt_.reset(rectTransform());
    // Brings back the choice stored in the entry, so a picked icon is still marked after its area
    // was scrolled away. It follows the base reset because select() works on Info().
    select(info->SelectIdx);
}

// Writes the choice to the entry as well as to the icons, so that it isn't lost with the view.
// DIS_SEL matches no icon and so clears all the frames.
void Elem::select(int index) {
    if (!Info()) return;
    Info()->SelectIdx = index;
    mapIcon_->setSelected(index == ElemInfo::SEL_MAP);
    for (size_t i = 0; i < bossIcons_.size(); i++) bossIcons_[i]->setSelected(int(i) == index);
}

// Its right edge is its pivot.
int Elem::touchedIcon() const {
    const auto pointer = InputSystem::FingerInput::getPointerPosGlobal();
    if (!pointer || !Parent() || !Parent()->IsPointerInside()) return ElemInfo::DIS_SEL;
    const engine::Vector2 local = rtt_.screenToLocal(*pointer), size = rectTransform()->size();
    if (std::abs(local.y) > size.y / 2) return ElemInfo::DIS_SEL;
    const int icons = int(Info()->bossList.size()) + 1;
    // Turns the position into a slot counted from the left, the map's being the first. local.x
    // runs from -size.x to 0. With two bosses and a width of 300, x = -150 gives 1.5, rounded up
    // to 2, less 2 is boss 0; x = -250 gives 0.5 and ends as -1, the map's slot. This needs all
    // icons to be equally wide.
    const float place = (local.x / size.x + 1) * float(icons);
    return place > 0 && place <= float(icons) ? int(std::ceil(place)) - 2 : ElemInfo::DIS_SEL;
}

void Elem::update(float dt) {
    ElementBase::update(dt);
    if (!Info()) return;
    const int touched = touchedIcon();
    mapIcon_->update(dt, touched == ElemInfo::SEL_MAP);
    // Goes by the entry's bosses and not by the icons made, so spare icons that are switched off
    // get no input.
    for (size_t i = 0; i < Info()->bossList.size(); i++) bossIcons_[i]->update(dt, touched == int(i));
}

// --- the list

void ScrollHolder::fields(engine::Fields& f) {
    HolderBaseT::fields(f);
    f("elementPrefab_", elementPrefab_);
    f("scrollbar_", scrollbar_);
    f("isToggleVisScrollbarHandleOnly_", isToggleVisScrollbarHandleOnly_);
}

void ScrollHolder::setup(TexClusterForImage::ManagerRoot* texMngr, std::function<void(WeakAttr)> onSelected) {
    texMngr_ = texMngr;
    onSelected_ = std::move(onSelected);
}

void ScrollHolder::elementFirstInitializerBody(Sub::UI::FastScrollHolder::ElemBaseInnerTrick& elem) {
    HolderBaseT::elementFirstInitializerBody(elem);
    static_cast<Elem&>(elem).firstInitialize(texMngr_);
}

// Areas that have no view at the moment are cleared through their entries; otherwise an old choice
// would come back when they scroll in. The views then need their frames cleared too.
void ScrollHolder::deselectAll() {
    for (const Info& each : Elements()) each->SelectIdx = ElemInfo::DIS_SEL;
    for (auto* elem : AllActiveElemObj()) static_cast<Elem*>(elem)->select(ElemInfo::DIS_SEL);
}

// Clearing has to come first, as it would wipe the new choice as well. When a tap takes the choice
// back, index is DIS_SEL and nothing stays marked.
void ScrollHolder::onSelected(Elem& source, int index, WeakAttr weakAttr) {
    deselectAll();
    source.select(index);
    if (onSelected_) onSelected_(weakAttr);
}

// Picks the map of area 0 and reports its weakness as a tap would, but without sound or effect. If
// that area isn't in the list or has no view yet, nothing is marked and an empty weakness is
// reported.
void ScrollHolder::firstSelect() {
    deselectAll();
    for (const Info& each : Elements()) {
        auto* elem = static_cast<Elem*>(getElemObj(each));
        if (!elem || each->areaNo != 0) continue;
        elem->select(ElemInfo::SEL_MAP);
        return onSelected_(each->mapWeakAttr);
    }
    onSelected_(WeakAttr::createAsEmpty());
}

}
