#pragma once
#include "screens/catalog/CatalogElem.h"
#include "screens/laboratory/WorkPage.h"

namespace Common::LvUpUpgWindow::Effect {
class Inheritance;
}
namespace UI {
class SliderEx;
namespace NumericText {
class Root;
}
}
namespace WebApi::Decoder::Api::Armament {
class Inheritance;
}

namespace Pages::Frame::Laboratory::SubPages {
class FinalWin;
}

namespace Pages::Frame::Laboratory::SubPages::Inheritance {

// Marks the piece that learns, in the list in which the others are ticked.
class ElemAttachment : public Common::CatalogHolder::ElemAttachment {
public:
    void update(float dt, Common::CatalogHolder::ShowMode mode) override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Object> baseSelector_;
};

// Hands on what spare pieces have learned: first the one that learns is chosen, then those that are given up.
class Main : public Common::PageLayout::SubPageBaseT<Main, engine::Unit, engine::Unit, GivingPage> {
public:
    struct StaticParameters : StaticParametersBase {
        std::string PrefabName() const override { return "LaboratorySubPageInheritance"; }
        std::string Title() const override { return nmlTitle("LAB_INHERITANCE"); }
    };
    void setup(TexManager* texManager, engine::Graphic* blur, std::function<void()> showOtherPage);

    std::string saveName() const override { return "LabInheritance"; }
    std::string sortId() const override { return "SORT_LAB_INHERITANCE_"; }
    void prepare(ElemInfo& elem) override;
    void onTapped(const ElemPtr& elem) override;
    void fields(engine::Fields& f) override;

    // Where so much experience leads: the level, what is left of it, and what the next level costs.
    struct Reached {
        int lv = 0;
        float exp = 0, next = 0; // `next` 0: it is the last level, and what is left is lost
    };
    static Reached reach(const ElemInfo& base, float exp);

protected:
    void refreshItems() override;
    bool update(float dt) override;

private:
    using Number = engine::Ref<::UI::NumericText::Root>;
    void chooseBase(const ElemPtr& elem);
    void setMode(bool isBaseFixed);
    int64_t calcTotalExp() const;
    void showLevel(float exp);
    void submit();
    void askLast();
    void request(FinalWin* window);
    void taught(FinalWin* window, const std::shared_ptr<UserData::Arma>& piece, int srcLv, int srcQual);

    engine::Ref<Common::CatalogIcon::AutoHandler> baseIcon_;
    Text baseName_, level_, upLevel_;
    engine::Ref<::UI::SliderEx> nextLv_;
    Number nextLvPts_, totalQualityPts_, materialListNum_;
    Button baseChangeBtn_, submitBaseBtn_, submitBtn_;
    engine::Ref<Common::LvUpUpgWindow::Effect::Inheritance> effectTemplate_, effect_;

    std::function<void()> showOtherPage_;
    ElemPtr base_;
    bool isBaseFixed_ = false;
    float fromExp_ = 0, toExp_ = 0, time_ = 1; // the bar moves for a second
    engine::Serial running_;
};

}
