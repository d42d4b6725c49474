/*
 * Declares one page that serves two modes, raising a level or remodelling. The mode is stored
 * before the page is set up and steers its title, its saved settings, the list and the window that
 * submit opens.
 */
#pragma once
#include "screens/laboratory/WorkPage.h"
#include <set>

namespace Pages::Frame::Laboratory::SubPages::StrengthenRemodel {

enum class Mode { Strengthen, Remodel };

// Chooses a piece whose level is raised, or that becomes another one.
class Main : public Common::PageLayout::SubPageBaseT<Main, Mode, engine::Unit, WorkPage> {
public:
    struct StaticParameters : StaticParametersBase {
        std::string PrefabName() const override { return "LaboratorySubPageStrengthenRemodel"; }
        std::string Title() const override {
            return nmlTitle(mode_g == Mode::Strengthen ? "LAB_STRENGTHEN" : "LAB_REMODEL");
        }
        engine::Stream<engine::Unit> preLoadingProcess(const Mode& mode) override {
            // Stored ahead of loading, since the title and the page's setup depend on it.
            mode_g = mode;
            return engine::Stream<engine::Unit>::value({});
        }
    };
    void setup(TexManager* texManager, engine::Graphic* blur, std::function<void()> showAnotherPage);

    std::string saveName() const override;
    std::string sortId() const override;
    void prepare(ElemInfo& elem) override;
    bool isListed(const ElemInfo& elem) const override;
    void onTapped(const ElemPtr& elem) override;
    void fields(engine::Fields& f) override;

private:
    void choose(const ElemPtr& elem);
    void submit();
    void onChanged();

    Button toStrengthenBtn_, toRemodelBtn_, submitBtn_;
    engine::Ref<ChosenPiece> chosen_;

    // Static, because StaticParameters needs it without having a page at hand.
    static inline Mode mode_g = Mode::Strengthen;
    std::function<void()> showAnotherPage_;
    // The chosen piece, or null; prepare compares against it to mark the list.
    ElemPtr last_;
    std::set<uint32_t> sources_, results_; // of all recipes that have begun
};

}
