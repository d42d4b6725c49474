/*
 * Declares the page that trades spare pieces for gold and medals, and the window that picks a rule
 * for filling its list. The window hands the chosen AutoType back through a callback, and the page
 * adds pieces by it to those already chosen. What may be given up and how many fit is decided by
 * GivingPage.
 */
#pragma once
#include "screens/laboratory/WorkPage.h"
#include "ui/windows/SimpleWindow.h"

namespace UI::NumericText {
class Root;
}

namespace Pages::Frame::Laboratory::SubPages {
class FinalWin;
}

namespace Pages::Frame::Laboratory::SubPages::Sale {

// The order counts: values index the window's choices, and from Long on the distance to Long
// indexes Gear::Slots.
enum class AutoType { Rarity, Quality, Long, Short, Arm, Leg };

// By what the page chooses pieces itself.
class AutoSelectConfig : public Sub::UI::SimpleWindow::BodyBase {
public:
    static void create(AutoType first, std::function<void(AutoType)> onSubmit);
    void fields(engine::Fields& f) override;

private:
    struct Choice {
        engine::Ref<::UI::UIButtonEx> btn_;
        engine::Ref<engine::Object> onFrame_;
        void fields(engine::Fields& f);
    };
    void select(AutoType type);
    std::vector<Choice> choices_; // in the order of AutoType
    engine::Ref<::UI::UIButtonEx> submitBtn_, closeBtn_;
    AutoType selected_ = AutoType::Rarity;
};

// Sells spare pieces for gold and medals.
class Main : public Common::PageLayout::SubPageBaseT<Main, engine::Unit, engine::Unit, GivingPage> {
public:
    struct StaticParameters : StaticParametersBase {
        std::string PrefabName() const override { return "LaboratorySubPageSale"; }
        std::string Title() const override { return nmlTitle("LAB_SALE"); }
    };
    void setup(TexManager* texManager, engine::Graphic* blur);

    std::string saveName() const override { return "LabSale"; }
    std::string sortId() const override { return "SORT_LAB_SALE_"; }
    void onTapped(const ElemPtr& elem) override;
    void fields(engine::Fields& f) override;

    // Lowest first. Of equals, those whose priorities lie less than 1 apart keep their order.
    static void sortBy(std::vector<ElemPtr>& pieces, AutoType type);

protected:
    // Called by selectItem through the base class, so the totals are recounted there too.
    void refreshItems() override;

private:
    using Number = engine::Ref<::UI::NumericText::Root>;
    void doAutoSelect(AutoType type);
    // Stops at the first piece that selectItem does not add.
    void take(const std::vector<ElemPtr>& candidates);
    std::vector<ElemPtr> candidatesIn(Category place) const;
    void sell();
    void finalWin();
    void request(FinalWin* window);
    void showOwned();

    Number nowGoldValue_, nowMedalValue_, saleGoldValue_, saleMedalValue_;
    Button submitBtn_, autoBtn_;
    // The rule used last, with which the window opens again.
    AutoType autoConfig_ = AutoType::Rarity;
    int64_t gold_ = 0, medals_ = 0; // what the chosen ones bring
    // Holds the subscription that refreshes the page once a sale is answered.
    engine::Serial running_;
};

}
