/*
 * Declares the page on which a piece is picked for a memory card. The list of pieces comes from
 * WorkPage, and the overrides here tell it how to mark a piece and what a tap does.
 */
#pragma once
#include "screens/laboratory/WorkPage.h"

namespace Pages::Frame::Laboratory::SubPages::Memoca {

// Chooses a piece into which a memory card is put.
class Main : public Common::PageLayout::SubPageBaseT<Main, engine::Unit, engine::Unit, WorkPage> {
public:
    struct StaticParameters : StaticParametersBase {
        std::string PrefabName() const override { return "LaboratorySubPageMemoca"; }
        std::string Title() const override { return nmlTitle("LAB_MEMOCA"); }
    };
    void setup(TexManager* texManager, engine::Graphic* blur);

    std::string saveName() const override { return "LabMemoca"; }
    std::string sortId() const override { return "SORT_LAB_MEMOCA_"; }
    void prepare(ElemInfo& elem) override;
    void onTapped(const ElemPtr& elem) override;
    void fields(engine::Fields& f) override;

private:
    void choose(const ElemPtr& elem);
    void fit();
    void chooseCard(int slot, std::function<void()> onDone);

    Button submitBtn_;
    engine::Ref<ChosenPiece> chosen_;
    std::vector<engine::Ref<Common::CatalogIcon::AutoHandler>> memocaIcon_; // one for each place
    // Runs parallel to memocaIcon_: the same index means the same slot of the piece, so both need
    // the same length.
    std::vector<Text> memocaName_;
    // The piece tapped last, null before the first tap. It may be one without slots, so being set
    // does not mean that a card fits.
    ElemPtr last_;
};

}
