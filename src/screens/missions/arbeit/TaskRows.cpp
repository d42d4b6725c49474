#include "screens/missions/arbeit/TaskRows.h"
#include "app/Configs.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "screens/missions/arbeit/CharaIcon.h"
#include "screens/missions/arbeit/ComboView.h"
#include "screens/missions/arbeit/ProjectPages.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/missions/Arbeit_AptitudeTableAccessor.h"
#include "tables/missions/Arbeit_Chara_AptitudeTableAccessor.h"
#include "tables/missions/Arbeit_ComboTableAccessor.h"
#include "tables/missions/Arbeit_TaskTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"
#include <algorithm>

namespace Common::Arbeit::Window::SubPages::TaskList::TaskHolder {

COMPONENT(Elem)
COMPONENT(ScrollHolder)

using base::Hash;
using PageLayout::BaseHolders::HoldingModeType;
using Status = Task::StatusType;

// --- a task

ElemInfo::ElemInfo(const Task& task) : infoId(task.infoId), data(task) {
    const auto& tasks = *Singleton<Arbeit_TaskTableAccessor>::Instance();
    const size_t places = size_t(std::max<int>(0, tasks.getAssignCount(infoId)));
    assignedChara.resize(places);
    goodCharaApt.resize(places);
    name = Configs::getMessageStr(tasks.getName(infoId));
    if (const auto wanted = tasks.getAptitudes(infoId)) aptitudes = wanted.toArray();
    goodScoreBorder = tasks.getRequiredScoreForSuccess(infoId);
    vGoodScoreBorder = tasks.getRequiredScoreForGreatSuccess(infoId);
    spriteName_ = tasks.getIcon(infoId);
    reset();
}

void ElemInfo::reset() {
    AptScore = 0;
    std::ranges::fill(assignedChara, Hash());
    goodCharaApt.assign(goodCharaApt.size(), false);
    countPairs();
    for (Hash id : data.AssignedUnitIds()) assign(id);
}

// As the server does when they come home.
void ElemInfo::countPairs() {
    constexpr int Points = 10;
    std::vector<Hash> actresses;
    for (Hash id : assigned())
        actresses.push_back(Hash(Singleton<Chara_BaseTableAccessor>::Instance()->getActressId(id)));
    pairScore_ = Points * int(Singleton<Arbeit_ComboTableAccessor>::Instance()->solveMatchComboList(actresses).size());
}

int ElemInfo::checkCharaApt(Hash charaId) const {
    const auto own = Singleton<Arbeit_Chara_AptitudeTableAccessor>::Instance()->getAptitudes(charaId);
    int value = 0;
    for (int i = 0; own && i < own.Count(); i++)
        if (const auto wanted = std::ranges::count(aptitudes, Hash(own[i])))
            value += int(wanted) * Singleton<Arbeit_AptitudeTableAccessor>::Instance()->getTaskPoint(own[i]);
    return value;
}

bool ElemInfo::assign(Hash charaId) {
    const auto place = std::ranges::find(assignedChara, Hash());
    if (place == assignedChara.end()) return false;
    const int value = checkCharaApt(charaId);
    *place = charaId;
    goodCharaApt[size_t(place - assignedChara.begin())] = value != 0;
    AptScore += value;
    countPairs();
    return true;
}

void ElemInfo::unassign(Hash charaId) {
    const auto place = std::ranges::find(assignedChara, charaId);
    if (place != assignedChara.end()) unassignByIdx(int(place - assignedChara.begin()));
}

Hash ElemInfo::unassignByIdx(int index) {
    const Hash charaId = assignedChara.at(size_t(index));
    if (charaId == Hash()) return {};
    AptScore -= checkCharaApt(charaId);
    assignedChara.erase(assignedChara.begin() + index);
    assignedChara.emplace_back();
    goodCharaApt.erase(goodCharaApt.begin() + index);
    goodCharaApt.push_back(false);
    countPairs();
    return charaId;
}

std::vector<Hash> ElemInfo::assigned() const {
    std::vector<Hash> ids;
    std::ranges::copy_if(assignedChara, std::back_inserter(ids), [](Hash id) { return id != Hash(); });
    return ids;
}

std::optional<Task::ResultType> ElemInfo::result() const {
    switch (data.Status()) {
    case Status::Finished: return data.Result();
    case Status::Ready:
    case Status::Ongoing:
        if (assignedChara.empty() || assignedChara.front() == Hash()) return {};
        if (score() < goodScoreBorder) return Task::ResultType::Failer;
        return score() < vGoodScoreBorder ? Task::ResultType::Good : Task::ResultType::VeryGood;
    }
    return {};
}

// --- a place for a character

void IconPack::fields(engine::Fields& f) {
    f("root_", root_);
    f("emptyRoot_", emptyRoot_);
    f("iconHdl_", iconHdl_);
    f("hukidashi_", hukidashi_);
}

void IconPack::setup(TexManager* texManager, std::function<void()> onTapped) {
    constexpr int SettledAfter = 2;
    enabledFrames_ = std::make_shared<int>(0);
    iconHdl_->setup(texManager);
    root_->onClick.add([frames = enabledFrames_, onTapped] {
        if (*frames > SettledAfter) onTapped();
    });
}

void IconPack::reset(bool isValid, Hash charaId) {
    isValid_ = isValid;
    root_->object()->setActive(isValid);
    if (!isValid) return;
    hukidashi_->reset(charaId);
    refreshIcon(charaId);
    root_->setInteractable(false);
    *enabledFrames_ = 0;
}

void IconPack::refreshIcon(Hash charaId) {
    const bool isEmpty = charaId == Hash();
    emptyRoot_->setActive(isEmpty);
    iconHdl_->object()->setActive(!isEmpty);
    if (!isEmpty) iconHdl_->load(charaId);
}

void IconPack::update(float dt, Hash charaId, bool isGood, bool isRowSelected, bool isEnabled) {
    if (!isValid_) return;
    refreshIcon(charaId);
    root_->setInteractable(isEnabled && charaId != Hash());
    hukidashi_->update(dt, charaId, isGood, isRowSelected);
    *enabledFrames_ = isEnabled ? *enabledFrames_ + 1 : 0;
}

bool IconPack::IsHolded() const { return isValid_ && root_->isInteractable() && root_->IsHolded(); }

// --- a row

void Elem::fields(engine::Fields& f) {
    PageLayout::BaseHolders::Elem<ElemInfo>::fields(f);
    f("nameLbl_", nameLbl_);
    f("iconPacks_", iconPacks_, 4);
    f("stateRoot_", stateRoot_, 3);
    f("comboView_", comboView_);
    f("remainLbl_", remainLbl_);
    f("result0Roots_", result0Roots_, 1);
    f("result1Roots_", result1Roots_, 1);
    f("result2Roots_", result2Roots_, 1);
}

void Elem::firstInitialize(PageLayout::BaseHolders::SlidableDirectionType slidableDirection, TexManager* texManager) {
    PageLayout::BaseHolders::Elem<ElemInfo>::firstInitialize(slidableDirection, texManager);
    for (size_t i = 0; i < iconPacks_.size(); i++) iconPacks_[i].setup(texManager, [this, i] { takeOut(int(i)); });
}

void Elem::takeOut(int index) {
    const Hash charaId = Info()->unassignByIdx(index);
    auto* list = dynamic_cast<ScrollHolder*>(Parent());
    if (charaId != Hash() && list) list->onCharaUnassigned(charaId);
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const PageLayout::BaseHolders::Entry& info) {
    PageLayout::BaseHolders::Elem<ElemInfo>::reset(parent, info);
    const ElemInfo& task = *Info();
    nameLbl_->setText(task.name);
    const size_t places = task.data.Status() == Status::Finished ? 0 : task.assignedChara.size(); // they are home
    if (places > iconPacks_.size()) Diagnostics::Error::warn("a task has too many places: " + task.name);
    for (size_t i = 0; i < iconPacks_.size(); i++)
        iconPacks_[i].reset(i < places, i < places ? task.assignedChara[i] : Hash());
    for (size_t i = 0; i < stateRoot_.size(); i++) stateRoot_[i]->setActive(i == size_t(task.data.Status()));
    comboView_->reset({});
    setDontFree(true);
}

void Elem::update(float dt) {
    PageLayout::BaseHolders::Elem<ElemInfo>::update(dt);
    const auto task = Info();
    if (!task) return;
    const bool isEnabled = task->isSelected && task->data.Status() == Status::Ready;
    for (size_t i = 0; i < std::min(iconPacks_.size(), task->assignedChara.size()); i++)
        iconPacks_[i].update(dt, task->assignedChara[i], task->goodCharaApt[i], task->isSelected, isEnabled);
    if (task->data.Status() == Status::Ongoing) remainLbl_->setText(remainsUntil(task->data.EndAt()));
    showResult();
    comboView_->update(dt, task->isSelected ? task->assignedChara : std::vector<Hash>());
    if (std::exchange(lastSelected_, task->isSelected) != task->isSelected && task->isSelected)
        transform()->setLast(); // what its characters say lies over its neighbours
}

void Elem::showResult() {
    const std::optional<Task::ResultType> result = Info()->result();
    auto show = [&](const auto& roots, Task::ResultType own) {
        for (const auto& root : roots) root->setActive(result == own);
    };
    show(result0Roots_, Task::ResultType::Failer);
    show(result1Roots_, Task::ResultType::Good);
    show(result2Roots_, Task::ResultType::VeryGood);
}

HoldingModeType Elem::HoldingMode() const {
    const auto task = Info();
    return task && task->isEditable && !task->isSelected ? HoldingModeType::Select : HoldingModeType::NoChange;
}

void Elem::onHoldingBegin() {
    const bool isIconHeld = Info() && Info()->isSelected &&
                            std::ranges::any_of(iconPacks_, [](const IconPack& icon) { return icon.IsHolded(); });
    if (isIconHeld) return Parent()->haltControl();
    PageLayout::BaseHolders::Elem<ElemInfo>::onHoldingBegin();
}

// --- the list

void ScrollHolder::setup(TexManager* texManager, Acts acts) {
    acts_ = std::move(acts);
    setupCore({.texMngr = texManager,
               .elementPrefab = row_,
               .blankElementAlign = BlanckElementAlignType::BottomXBottomY,
               .slidableDirection = PageLayout::BaseHolders::SlidableDirectionType::BothUpDown,
               .onShortTapped = [this](const Info& info) { onTappedRow(info); }});
}

void ScrollHolder::reset(const UserData::ArbeitData::ProgressData& progress) {
    deselect();
    removeAll();
    for (const auto& [id, task] : progress.Tasks()) {
        auto info = std::make_shared<ElemInfo>(task);
        if (!Selected && task.Status() == Status::Ready) {
            Selected = info;
            info->isEditable = true;
        }
        pushBack(info);
    }
    for (auto* each = lastElemData(); each; each = each->PrevElem()) {
        const Info info = infoOf(each);
        if (info->data.Status() != Status::Ongoing) continue;
        info->isEditable = true;
        if (!Selected) Selected = info;
        break;
    }
    if (Selected) Selected->isSelected = true;
}

void ScrollHolder::deselect() {
    if (const Info before = std::exchange(Selected, nullptr)) before->isSelected = false;
}

void ScrollHolder::onTappedRow(const Info& info) {
    if (info->data.Status() == Status::Finished || !info->isEditable) return;
    deselect();
    Selected = info;
    info->isSelected = true;
    acts_.onTapped(info);
}

void ScrollHolder::onHolding(const InputSystem::FingerInput::DraggedParam& param,
                             PageLayout::BaseHolders::InnerElemData* elem) {
    if (!elem || !param.isCompHoldFirst) return ScrollHolderSingle::onHolding(param, elem);
    const Info info = infoOf(elem);
    haltControl();
    acts_.onHolded(info);
}

}
