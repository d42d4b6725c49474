#pragma once
#include "ui/input/FingerInput.h"
#include "ui/lists/ScrollHolder.h"

namespace UserData {
class BaseWithLvData;
class Chara;
}

// What windows tell of a thing: a column of blocks, each as high as what it has to say.
namespace Common::DetailWin {

class DetailCompenent;
using DataPtr = std::shared_ptr<UserData::BaseWithLvData>;

namespace ScrollHolder {

using PageLayout::BaseHolders::Entry;
using PageLayout::BaseHolders::SlidableDirectionType;
using PageLayout::BaseHolders::TexManager;

enum class Type {
    SkillBody,
    SPLabel,
    LongWeaponMiniSkillHeader,
    ShortWeaponMiniSkillHeader,
    ArmEquipMiniSkillHeader,
    LegEquipMiniSkillHeader,
    PassiveLabel,
    PassiveSkill,
    LockPassiveSkill,
    CustomLabel,
    CustomInfo,
    CustomInfoMini,
    WeaponSpec,
    EquipSpec,
    ActiveLabel,
    ActiveSkill,
    Flavour,
    CharaSpec,
    SkillTopFrame,
    Blank,
    EvoTree,
    EvoTreeLabel
};

// One block. Each kind reads what it needs.
struct Block {
    DetailWin::ScrollHolder::Type type;
    bool isLast = false;                                // of a framed group: it draws the lower edge
    DataPtr data = nullptr;                             // what it is about
    base::Hash uid = {};                                // a skill, a memory card or an armament
    int skillOpenLv = 0;                                // when a locked skill opens
    std::shared_ptr<UserData::Chara> subData = nullptr; // who wears it
    std::vector<base::Hash> ids = {};                   // what it can become
    std::function<void()> OnChangeBtn = nullptr;        // of a label; none: it has no button
};

struct ElemInfo : PageLayout::BaseHolders::ElemInfo, Block {
    ElemInfo(int priority, Block block) : Block(std::move(block)), sortPriority(priority) {}
    int sortPriority;
};
using Info = std::shared_ptr<ElemInfo>;

class Elem : public PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    void firstInitialize(SlidableDirectionType, TexManager* texMngr) override { texClusterManager_ = texMngr; }
    void fields(engine::Fields& f) override;

protected:
    void onFreed() override;
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Entry& info) override;
    void onHoldingBegin() override;
    void onHolding(const InputSystem::FingerInput::DraggedParam& param) override;
    void onHoldingEnd() override;
    float calcWidth() override;

private:
    void clear();

    std::array<engine::Ref<DetailCompenent>, 22> templates_; // by type
    TexManager* texClusterManager_ = nullptr;
    engine::Ref<DetailCompenent> component_;
};

class ScrollHolder : public PageLayout::BaseHolders::RowList<ElemInfo, Elem, PageLayout::BaseHolders::ElementTmpl> {
public:
    enum class Mode { Skill, Armament };
    void setup(TexManager* texMngr, Mode mode);
    Mode DetailMode() const { return detailMode_; }
    void add(Block block) { push(std::make_shared<ElemInfo>(next_++, std::move(block))); } // below all that was added
    void removeAll() override;
    void pushFront(const Info&) = delete;
    void pushBack(const Info&) = delete;

private:
    Mode detailMode_ = Mode::Skill;
    int next_ = 0;
};

}

class DetailCompenent : public ComponentEx {
public:
    virtual void reset(const ScrollHolder::Info& info) { elemInfo_ = info; }
    virtual void setup(ScrollHolder::TexManager* /*texMngr*/, ScrollHolder::Elem* parent) { parent_ = parent; }
    virtual engine::Vector2 elemSize() const;
    virtual void onHoldingBegin() {}
    virtual void onHolding(const InputSystem::FingerInput::DraggedParam&) {}
    virtual void onHoldingEnd() {}

protected:
    void grow(float height); // beyond what the template gives it
    engine::Ref<ScrollHolder::Elem> parent_;
    ScrollHolder::Info elemInfo_;
};

// The two edges of a block in a frame: one for all but the last.
struct FramePieces {
    engine::Ref<engine::Object> centerBG_, bottomBG_;
    void show(bool isLast);
    void fields(engine::Fields& f);
};

}
