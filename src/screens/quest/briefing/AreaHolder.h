#pragma once
#include "screens/quest/QuestType.h"
#include "screens/quest/briefing/OpenParam.h"
#include "tables/battle/EnemyparameterTableAccessor.h"
#include "ui/lists/FastScrollHolder.h"

namespace TexClusterForImage {
class ImageWithTexCluster;
class ManagerRoot;
}
namespace UI {
class UITextEx;
}

// The areas of a stage: for each its map and its bosses, with what they are weak against. The player picks one as her
// target; a second tap lets go of it.
namespace Pages::Frame::QuestTop::SubPages::StoryBriefing::AreaHolder {

using WeakAttr = EnemyparameterTableAccessor::WeakAttr;

// An area.
struct ElemInfo {
    static constexpr int SEL_MAP = -1, DIS_SEL = -2; // else the place of a boss
    struct BossInfo {
        std::string spName;
        WeakAttr weakAttr;
    };
    struct Param {
        const QuestType* questType;
        OpenParam::PlayStatus playStatus; // who hasn't won yet doesn't know every boss
        int areaNo;                       // from 0
        base::Hash stageId;
        float imgDelayTime = 0;          // seconds until its pictures load
        base::Hash areaEAId, bossEAId{}; // attribute sets of a frontier's hex
        bool isOnMap = false;            // is told beside that hex
    };
    explicit ElemInfo(const Param& param);

    int areaNo;
    std::string mapSpName;
    WeakAttr mapWeakAttr{WeakAttr::createAsEmpty()};
    std::vector<BossInfo> bossList;
    float imgDelayTime;
    int SelectIdx = DIS_SEL;
};

// The picture of a map or a boss.
class OneIcon : public ComponentEx {
public:
    using OnSelected = std::function<void(bool isPicked, WeakAttr weakAttr)>;
    void setup(TexClusterForImage::ManagerRoot* texMngr);
    void reset(const std::string& iconName, float delay, WeakAttr weakAttr, OnSelected onSelected);
    void update(float dt, bool isPointerInside);
    void setSelected(bool isSelected);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<TexClusterForImage::ImageWithTexCluster> icon_;
    std::vector<engine::Ref<engine::Object>> weakAttrIcon_; // by attribute
    engine::Ref<engine::Object> selFrame_;
    engine::Ref<engine::RectTransform> pushScaleRoot_;
    float pushedScale_ = 0.9f, pushScaleHL_ = 0.1f;
    std::string selectSeName_ = "button_positive", deselectSeName_ = "button_negative";

    InputSystem::FingerInput fInput_{false};
    WeakAttr weakAttr_{WeakAttr::createAsEmpty()};
    OnSelected onSelected_;
    bool isSelected_ = false;
    float curPushScale_ = 1, delayTCnt_ = 0;
    std::string iconName_;
};

class Elem : public Sub::UI::FastScrollHolder::ElementBase<ElemInfo> {
public:
    void firstInitialize(TexClusterForImage::ManagerRoot* texMngr);
    void select(int index);
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Sub::UI::FastScrollHolder::Entry& info) override;
    void update(float dt) override;
    float calcWidth() override { return width_; }

private:
    int touchedIcon() const; // DIS_SEL: none

    engine::Ref<::UI::UITextEx> title_;
    engine::Ref<OneIcon> oneIconPrefab_;
    engine::Ref<engine::RectTransform> mapIconRoot_, bossIconRoot_;

    TexClusterForImage::ManagerRoot* texMngr_ = nullptr;
    ::UI::RectTransTransformer rtt_{nullptr};
    float width_ = 0;
    engine::Ref<OneIcon> mapIcon_;
    std::vector<engine::Ref<OneIcon>> bossIcons_;
};

class ScrollHolder : public Sub::UI::FastScrollHolder::HolderBaseT<ElemInfo> {
public:
    void setup(TexClusterForImage::ManagerRoot* texMngr, std::function<void(WeakAttr)> onSelected);
    void firstSelect(); // the map of the first area
    void onSelected(Elem& source, int index, WeakAttr weakAttr);

    ScrollDirectionType ScrollDirection() const override { return ScrollDirectionType::Horizontal; }
    PivotType Pivot() const override { return PivotType::Bottom; }
    BlanckElementAlignType BlankElementAlign() const override { return BlanckElementAlignType::TopXTopY; }
    Sub::UI::FastScrollHolder::ScrollbarBase* Scrollbar() const override { return scrollbar_; }
    bool IsToggleVisScrollbarHandleOnly() const override { return isToggleVisScrollbarHandleOnly_; }
    Sub::UI::FastScrollHolder::ElemBaseInnerTrick* ElemObjTemplate() const override { return elementPrefab_; }
    void fields(engine::Fields& f) override;

protected:
    void elementFirstInitializerBody(Sub::UI::FastScrollHolder::ElemBaseInnerTrick& elem) override;

private:
    void deselectAll();

    engine::Ref<Elem> elementPrefab_;
    engine::Ref<Sub::UI::FastScrollHolder::ScrollbarBase> scrollbar_;
    bool isToggleVisScrollbarHandleOnly_ = true;
    TexClusterForImage::ManagerRoot* texMngr_ = nullptr;
    std::function<void(WeakAttr)> onSelected_;
};

}
