/*
 * Shows who fights as pages that scroll sideways. Main pushes an ElemInfo for each party into
 * ScrollHolder; an Elem draws such a page and keeps its OneChara objects by slot, the helper's
 * included. What the pages share, such as the helper, the target's weakness and whether the player
 * is editing, is kept once in ScrollHolder, which OneChara is handed in reset. Taps and page
 * changes go back to Main through the Actions given to setup, so setup has to come before the
 * player can touch a page.
 */
#pragma once
#include "screens/quest/briefing/PresetData.h"
#include "tables/battle/EnemyparameterTableAccessor.h"
#include "ui/input/FingerInput.h"
#include "ui/lists/PagingScrollHolder.h"
#include "user/CalcCharacterParameter.h"

namespace Common {
namespace AttrIcon {
class Handler;
}
namespace AttrTextColor {
class Handler;
}
namespace CatalogIcon {
class AutoHandler;
}
namespace FestaAdvChara {
class IconHandle;
}
}
namespace UI {
class UIGraphicPointerInsideChecker;
class UITextEx;
namespace NumericText {
class Root;
}
}
namespace UserData {
class Unit;
}
namespace engine {
class CanvasGroup;
}

// Who fights: a page for each party of the player, or the one that the stage prescribes, and on each the supporter.
namespace Pages::Frame::QuestTop::SubPages::StoryBriefing::PartyHolder {

using WeakAttr = EnemyparameterTableAccessor::WeakAttr;
using UnitPtr = std::shared_ptr<UserData::Unit>;

struct ElemInfo : Sub::UI::PagingScrollHolder::ElementInfoBase {
    explicit ElemInfo(int index, const PresetData* preset = nullptr) : index(index), preset(preset) {}
    std::string SpriteName() const override { return ""; }
    int index;
    // Not owned. Main passes the address of the preset in its static record, which lasts longer
    // than the pages do.
    const PresetData* preset; // null: the player's own
};

class ScrollHolder;

// A character and what she brings.
class OneChara : public ComponentEx {
public:
    enum class CharaType { Normal, Leader, Supporter, StoryNPC, PresetNormal, PresetLeader };

    void setup(TexClusterForImage::ManagerRoot* texMngr);
    void reset(ScrollHolder& list, const UnitPtr& unit, CharaType type); // null: nobody
    void update();
    void fields(engine::Fields& f) override;

private:
    using AttrInfo = Common::Helper::CalcCharacterParameter::AttrParam::Info;
    struct AttriParam {
        engine::Ref<::UI::NumericText::Root> baseParam, attrParam;
        engine::Ref<Common::AttrIcon::Handler> attrIcon;
        void fields(engine::Fields& f);
        void setup(const Common::AttrTextColor::Handler& colours, base::Hash weapon, int baseValue,
                   const AttrInfo& attribute) const;
    };
    // The six types fall into three groups: helpers here, lent characters in isPreset, and Normal
    // and Leader, which answer false to both.
    bool isSupporter() const { return charaType_ == CharaType::Supporter || charaType_ == CharaType::StoryNPC; }
    bool isPreset() const { return charaType_ == CharaType::PresetNormal || charaType_ == CharaType::PresetLeader; }
    void tapped();
    void held(engine::Vector2 position);

    engine::Ref<engine::Object> visRoot_, hideRoot_;
    engine::Ref<::UI::UITextEx> nobody_; // why nobody is there
    engine::Ref<engine::Object> ttlLeader_, ttlNormal_, ttlSupporter_, ttlPresetLeader_, ttlPresetNormal_;
    engine::Ref<Common::CatalogIcon::AutoHandler> face_, wepS_, wepL_;
    engine::Ref<::UI::NumericText::Root> hp_;
    AttriParam atkS_, atkL_;
    engine::Ref<engine::Object> advnRoot_, advnWepS_, advnWepL_; // what the target is weak against
    engine::Ref<Common::AttrTextColor::Handler> attrTextColor_;
    engine::Ref<Common::FestaAdvChara::IconHandle> advIcon_; // she earns more in the present festa
    engine::Ref<::UI::UIGraphicPointerInsideChecker> gpic_;

    engine::Ref<ScrollHolder> list_;
    TexClusterForImage::ManagerRoot* texMngr_ = nullptr;
    UnitPtr player_;
    CharaType charaType_ = CharaType::Normal;
    InputSystem::FingerInput fInput_{false};
};

class Elem : public Sub::UI::PagingScrollHolder::ElementBase<ElemInfo> {
public:
    void firstInitialize(TexClusterForImage::ManagerRoot* manager) override;
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Sub::UI::FastScrollHolder::Entry& info) override;
    void update(float dt) override;
    void setPotisionVisRate(float rate) override;

private:
    // Slots count from 0, so hers is the fourth entry of charaObj_.
    static constexpr int Supporter = 3; // her slot

    engine::Ref<engine::CanvasGroup> tanspRoot_;
    engine::Ref<OneChara> charaPrefab_;
    engine::Ref<engine::RectTransform> charaRoot_;
    engine::Ref<engine::Object> presetFrame_;
    std::vector<engine::Ref<OneChara>> charaObj_; // by slot
};

class ScrollHolder : public Sub::UI::PagingScrollHolder::HolderBase<ElemInfo> {
public:
    struct Actions {
        std::function<void()> onFocusChange, onSupporterSelect, onTapPreset;
    };
    // Main raises it before the edit window opens and lowers it only after the pages have been
    // rebuilt.
    bool NowEditting = false; // pages rest while the player changes her parties
    // Empty until an area is selected; the callback of the area list then writes it here and into
    // the list of helpers.
    WeakAttr tgtWeakAttr{WeakAttr::createAsEmpty()};
    UnitPtr SupporterSetting; // null: nobody
    // Main sets TakesSupporter before it pushes the first page; it is false where nobody is the
    // only choice. IsNpcSupporter belongs to the unit and comes with it through setSupporter.
    bool IsNpcSupporter = false, TakesSupporter = true;

    void setup(TexClusterForImage::ManagerRoot* texMngr, Actions actions);
    void push(const Info& info); // the highest index first
    // Deleted so that push is the way in through this class: the scroll position that Main
    // computes and its swapped arrows both rely on party 0 lying at position 1.
    void pushFront(const Info&) = delete;
    void pushBack(const Info&) = delete;
    void setSupporter(UnitPtr unit, bool isNpcSupporter);
    // Calls without a check, and an empty std::function throws, so setup has to have been given
    // this action; the same goes for onTapPreset.
    void openSupporterSelect() const { actions_.onSupporterSelect(); }
    void onTapPreset() const { actions_.onTapPreset(); }

    ScrollDirectionType ScrollDirection() const override { return ScrollDirectionType::Horizontal; }
    void fields(engine::Fields& f) override;

protected:
    void onFocusChanged(Sub::UI::FastScrollHolder::InnerElemData& from,
                        Sub::UI::FastScrollHolder::InnerElemData& to) override;

private:
    engine::Ref<Elem> elementPrefab_;
    Actions actions_;
};

}
