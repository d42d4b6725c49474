/*
 * Declares the character list page and the bound parts it is made of. Main holds the sort list and
 * the selected element, while its nested StatusAccessor holds the widgets for that character's
 * figures and is told what to show. Callers run setup once the fields are bound; from then on
 * taps, windows and the armament panel drive the private methods.
 */
#pragma once
#include "screens/catalog/CatalogSortList.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/pages/SubPageRoot.h"

namespace Common {
class LvView;
namespace AttrIcon {
class Handler;
}
namespace AttrTextColor {
class Handler;
}
namespace CatalogHolder {
class ScrollHoldersRootHandler;
}
namespace CatalogName {
class Handler;
}
namespace FestaAdvChara {
class DetailHandle;
class IconHandle;
}
namespace Helper {
class CalcCharacterParameter;
}
}
namespace TexClusterForImage {
class ImageWithTexCluster;
}
namespace UI {
class UIButtonEx;
class UITextEx;
namespace NumericText {
class Root;
}
}
namespace UserData {
class Chara;
}

namespace Pages::Frame::ArmamentTop::SubPages::CharaList {

class ArmamentPanel;

// All characters of the player, and above them all about the selected one.
class Main : public Common::PageLayout::SubPageBaseT<Main> {
public:
    using CharaPtr = std::shared_ptr<UserData::Chara>;
    struct StaticParameters : StaticParametersBase {
        std::string PrefabName() const override { return "ArmamentSubPageCharaList"; }
        std::string BgmName() const override { return "bgm_armament_page"; }
        std::string Title() const override { return nmlTitle("CHARALST"); }
    };
    // The first names the saved settings, the second picks the set of filters and orders in the
    // sort list. getSortSaveData needs both.
    static constexpr const char *SORT_SAVE_NAME = "CharaList", *SORT_ID = "SORT_CHARALIST";

    // onHangerBtn gets the selected character, or null if there is none. isBack keeps the
    // selection made on an earlier visit.
    void setup(TexManager* texManager, std::function<void(const CharaPtr&)> onHangerBtn, bool isBack);
    void fields(engine::Fields& f) override;

protected:
    bool update(float dt) override;

private:
    using Elem = Common::CatalogHolder::ElemInfo;
    using ElemPtr = std::shared_ptr<Elem>;
    using Parameter = Common::Helper::CalcCharacterParameter;
    using Number = engine::Ref<::UI::NumericText::Root>;
    using Text = engine::Ref<::UI::UITextEx>;
    using Picture = engine::Ref<TexClusterForImage::ImageWithTexCluster>;
    using Marker = engine::Ref<engine::Object>;
    using SaveData = Common::SortFilterWin::SaveData;

    // One skill slot, used for the special skill and for the skills of arm and leg gear.
    struct Skill {
        Text name;
        Picture icon;
        void show(const std::string& skillId) const; // empty or "none": she has none
        void fields(engine::Fields& f);
    };
    // Widgets only: it keeps no character, so viewParam must be given both the character and the
    // parameters computed for her.
    struct StatusAccessor {
        Picture icon;
        engine::Ref<Common::FestaAdvChara::IconHandle> fesAdvCharaIcon;
        engine::Ref<Common::FestaAdvChara::DetailHandle> fesAdvCharaDetail;
        // Four are bound, and the first ones up to the rarity are lit.
        std::vector<Marker> starList;
        engine::Ref<Common::LvView> level;
        // The maximum level, and by how much it differs from the table's.
        Text levelMax_, lvLimit_;
        engine::Ref<Common::CatalogName::Handler> nameLbl_;
        Number hp, lAtk, lAtr;
        // Stands in place of lAtr when the value is 0; sAtrZero does the same for sAtr.
        Marker lAtrZero;
        Number sAtk, sAtr;
        Marker sAtrZero;
        Number def, spd;
        Skill special, ofArm, ofLeg;
        engine::Ref<Common::AttrIcon::Handler> lAttrIcon_, sAttrIcon_;
        engine::Ref<Common::AttrTextColor::Handler> attrTextColor_;

        void setup(TexManager* texManager) const;
        void viewParam(const CharaPtr& chara, const Parameter& param) const;
        // isFar picks the widgets starting with l, else those starting with s.
        void viewAttribute(bool isFar, int index, int value) const;
        void fields(engine::Fields& f);
    };

    CharaPtr selected() const;
    SaveData getSortSaveData() const;
    // Builds all elements anew, so pointers to former ones no longer belong to the list. Without
    // isFiltered the filter in the settings is ignored.
    void fill(const SaveData& settings, bool isFiltered);
    void setupInfo();
    void viewParam();
    void onElemTapped(const ElemPtr& elem);
    void onPrmChanged();
    void replaceSelected(); // to its place among others, with figures that are right
    // Expects chara to be the selected one: the figures are read from the selection, the weapon
    // hint from chara.
    void updateParam(const CharaPtr& chara, CatalogTableAccessor::Category category, bool isLevelUp);
    void openSort();
    void setSortLabel();

    engine::Ref<::UI::UIButtonEx> lvUpBtn_, toHangerBtn_;
    engine::Ref<Common::CatalogHolder::ScrollHoldersRootHandler> catHolder_;
    Text capacity_;
    engine::Ref<::UI::UIButtonEx> sortButton_;
    Text sortType_, sortAscDsc_;
    StatusAccessor statusAccessor_;
    engine::Ref<ArmamentPanel> armamentPanel_;
    engine::Ref<::UI::UIButtonEx> charaDetailBtn_, resumeBtn_, skillBtn_;
    // strongPoint_ is switched on when at least one of the other two applies.
    Marker strongPoint_, strongGear_, strongAttr_;

    Common::SortFilterWin::SortList sortList_;
    // Null if nobody could be selected. It need not be among the elements of catHolder_, because
    // the filter may hide it.
    ElemPtr selElemInfo_;
    // Shared by all instances; an empty Hash means that nobody has been selected yet.
    static inline base::Hash backableData_g; // who was selected, for the way back
};

}
