/*
 * Declares a panel that shows one thing at a time, with a separate group of parts for each kind of
 * content. The owner calls setup and then the reset overload that fits, and calls reset again
 * whenever the content changes. The parts are engine references registered through the fields
 * methods, and those that a panel may leave out are tested before use.
 */
#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include "ui/input/FingerInput.h"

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
namespace CatalogName {
class Handler;
}
namespace FestaAdvChara {
class IconHandle;
}
namespace Helper {
class CalcCharacterParameter;
}
}
namespace TexClusterForImage {
class ImageWithTexCluster;
class ManagerRoot;
}
namespace UI {
class UIButtonEx;
class UIGraphicPointerInsideChecker;
class UIImageEx;
class UITextEx;
namespace NumericText {
class Root;
}
}
namespace UserData {
class Arma;
class Chara;
class LvData;
}

namespace Common::SelectCatWin {

namespace Holder {
class FestaAdvLine;
}

// What is worn now, or what was chosen, with arrows where the two differ. Held, it shows all about the thing.
class InfoView : public ComponentEx {
public:
    using CharaPtr = std::shared_ptr<UserData::Chara>;
    using ArmaPtr = std::shared_ptr<UserData::Arma>;

    // Either callback may be empty, and a click on its button then does nothing. A later call
    // replaces both.
    void setup(TexClusterForImage::ManagerRoot* texMngr, std::function<void()> onLvup, std::function<void()> onRemodel);
    void reset(); // nothing
    // A null data empties the panel; a null compData shows data without arrows.
    void reset(const CharaPtr& data, const CharaPtr& compData);
    // data2 is the piece to compare with and may be null. chara is the wearer, whose preferred
    // weapon type and attribute decide the marks on a weapon.
    void reset(const ArmaPtr& data, const ArmaPtr& data2, const CharaPtr& chara);
    // For things known by id alone, without a comparison.
    void reset(base::Hash catId);

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    using Number = engine::Ref<::UI::NumericText::Root>;
    using Text = engine::Ref<::UI::UITextEx>;
    using Arrow = engine::Ref<::UI::UIImageEx>;
    using Parameter = Helper::CalcCharacterParameter;

    // capCurrent_ is the cost in use and capLimit_ the capacity; only the first has an arrow. The
    // arrows and the two fesAdv members may be missing, but the other parts must be there once a
    // character is shown.
    struct CharaStatus {
        engine::Ref<engine::Object> status;
        Number hp, lAtk, sAtk, def, spd, lAtr, sAtr, capCurrent_, capLimit_;
        Arrow hpArrow_, lAtkArrow_, sAtkArrow_, defArrow_, spdArrow_, lAtrArrow_, sAtrArrow_, capArrow_;
        engine::Ref<AttrIcon::Handler> lAttrIcon_, sAttrIcon_;
        engine::Ref<FestaAdvChara::IconHandle> fesAdvCharaIcon_;
        engine::Ref<Holder::FestaAdvLine> fesAdvLine_;
        Text skillName;
        engine::Ref<TexClusterForImage::ImageWithTexCluster> skillIcon;
        void fields(engine::Fields& f);
    };
    // Serves long and short weapons alike: one of lAtkBase and sAtkBase is on, and atk and atr
    // hold the figures of that kind.
    struct ArmStatus {
        engine::Ref<engine::Object> status, armBase;
        Number cost;
        engine::Ref<engine::Object> lAtkBase, sAtkBase;
        Number atk;
        Arrow atkArrow_;
        Number atr;
        Arrow atrArrow_;
        engine::Ref<AttrIcon::Handler> attrIcon_;
        engine::Ref<engine::Object> strongWeapon_, strongAnd_, strongAttr_;
        Text type_;
        void fields(engine::Fields& f);
    };
    // typeObj_ is on only for EquipL pieces with a type from 1 to 3; otherwise type keeps its old
    // text, unseen.
    struct EquStatus {
        engine::Ref<engine::Object> status, equBase;
        Number cost;
        engine::Ref<engine::Object> typeObj_;
        Text type;
        Number hp, def, spd;
        Arrow hpArrow_, defArrow_, spdArrow_;
        Text skillName;
        engine::Ref<TexClusterForImage::ImageWithTexCluster> skillIcon;
        void fields(engine::Fields& f);
    };
    struct CatalogStatus {
        engine::Ref<engine::Object> status;
        Text desc;
        void fields(engine::Fields& f);
    };

    void showIcon(base::Hash id);
    void showLvupIcon(int index);
    void showArrow(const Arrow& arrow, int now, int before);
    // nullopt means that there is no attribute, which is not the same as a value of 0.
    void showAttribute(AttrIcon::Handler& icon, ::UI::NumericText::Root& number, int index, std::optional<int> value);
    void showSkill(base::Hash skill, ::UI::UITextEx& name, TexClusterForImage::ImageWithTexCluster& icon);
    void fitName();
    void showWeapon(base::Hash id, const Parameter& prm, base::Hash compId, const Parameter& comp);
    // comp is only read during the call and may be null.
    void showEquip(base::Hash id, const UserData::LvData& data, const UserData::LvData* comp);

    engine::Ref<CatalogName::Handler> name_;
    engine::Ref<engine::Object> iconBase_;
    engine::Ref<CatalogIcon::AutoHandler> icon_;
    engine::Ref<::UI::UIGraphicPointerInsideChecker> insideChecker_; // may be missing
    engine::Ref<::UI::UIButtonEx> lvupBtn_;
    std::vector<engine::Ref<engine::Object>> lvupBtnIcon_; // of characters, of armaments
    engine::Ref<::UI::UIButtonEx> remodelBtn_;             // may be missing
    CharaStatus charaStatus_;
    ArmStatus armStatus_;
    EquStatus equStatus_;
    CatalogStatus catStatus_;
    engine::Ref<engine::Object> strongPoint_;
    engine::Ref<engine::Object> nothing_; // shown while there is nothing to show; may be missing
    engine::Ref<AttrTextColor::Handler> attrTextColor_;
    // Red for a fall and blue for a rise, unless fields brings other colours.
    engine::Colour downColor_{1, 0, 0, 1}, upColor_{0, 0, 1, 1};

    bool isCompared_ = false; // arrows need something to differ from
    InputSystem::FingerInput fingerInput_{false};
    // onHolding_ is set by the reset overloads, the other two by setup.
    std::function<void()> onHolding_, onLvup_, onRemodel_;
};

}
