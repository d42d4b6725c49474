#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include "engine/drawing/Texture.h"

namespace Common::AttrIcon {
class Handler;
}
namespace Common::CatalogName {
class Handler;
}
namespace Common::Helper {
class CalcCharacterParameter;
}
namespace TexClusterForImage {
class ManagerRoot;
}
namespace UI {
class UITextEx;
namespace NumericText {
class Root;
}
}
namespace engine {
class Image;
}

// The panels of a list that shows details: an icon's place with figures beside it, one class for each kind of thing.
namespace Common::CatalogHolder {

struct ElemInfo;

class EDtlRootBase : public ComponentEx {
public:
    engine::RectTransform* IconRoot() const { return iconRoot_; }
    void setupPrvLbl(base::Hash actId); // whose alone it is; 0: everybody's
    static engine::Colour getAttrCol(int index);
    void fields(engine::Fields& f) override;

protected:
    void showName(base::Hash catId);

    engine::Ref<::UI::UITextEx> nameLbl_;
    engine::Ref<engine::RectTransform> iconRoot_;
    engine::Ref<engine::Object> prvLblRoot_;
    engine::Ref<::UI::UITextEx> prvLbl_;
};

class EDtlRootChara : public EDtlRootBase {
public:
    void reset(TexClusterForImage::ManagerRoot* texMngr, base::Hash charId, Helper::CalcCharacterParameter& prm);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<CatalogName::Handler> nameLbl2_;
    engine::Ref<::UI::NumericText::Root> costCur_, costMax_, hp_, lAtk_, sAtk_, def_, spd_;
    engine::Ref<engine::Image> lAtkIcon_, sAtkIcon_;
    engine::Ref<engine::Sprite> lAtkSpNml_, lAtkSpAttr_, sAtkSpNml_, sAtkSpAttr_; // without and with an attribute
};

class EDtlRootWep : public EDtlRootBase {
public:
    void reset(base::Hash wepId, Helper::CalcCharacterParameter& prm);
    void setAttrParameter(int index, int value); // below 1: none
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::NumericText::Root> cost_;
    engine::Ref<engine::Image> lAtkIcon_, sAtkIcon_;
    engine::Ref<::UI::NumericText::Root> atkBase_;
    engine::Ref<AttrIcon::Handler> attrIcon_;
    engine::Ref<::UI::NumericText::Root> atkAttr_;
};

class EDtlRootEquip : public EDtlRootBase {
public:
    void reset(base::Hash id, Helper::CalcCharacterParameter& prm);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::NumericText::Root> hp_, cost_, def_, spd_;
    engine::Ref<::UI::UITextEx> skillLbl_;
};

class EDtlRootSimple : public EDtlRootBase {
public:
    void reset(base::Hash id);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> descLbl_;
};

// The panel that fits an entry, made from the template of its kind. What is shown again as the same kind keeps it.
class EDRInst {
public:
    struct Templates {
        engine::Ref<EDtlRootChara> chara;
        engine::Ref<EDtlRootWep> wep;
        engine::Ref<EDtlRootEquip> equip;
        engine::Ref<EDtlRootSimple> simple;
        void fields(engine::Fields& f);
    };

    EDtlRootBase* Root() const { return data; }
    // Whether there is a new one.
    bool fit(const ElemInfo& info, const Templates& templates, engine::RectTransform* parent);
    void fill(ElemInfo& info, TexClusterForImage::ManagerRoot* texMngr);
    void clear();

private:
    engine::Ref<EDtlRootBase> data;
};

// What the entry's thing is worth, worked out once.
Helper::CalcCharacterParameter& paramOf(ElemInfo& info);

}
