#pragma once
#include "debug/PiecesPage.h"
#include "ui/pages/SubPage.h"

namespace Debug {

class StubList : public Common::PageLayout::BaseHolders::ScrollHolderSingle<PiecesInfo> {
public:
    engine::Ref<PiecesRow> rowPrefab_;
    void fields(engine::Fields& f) override;
};

// A screen that nobody has drawn: its template is the packer's. All of it can be reached and pressed, and it says what
// was.
class StubPage : public Common::PageLayout::SubPageBaseT<StubPage> {
public:
    struct StaticParameters : StaticParametersBase {
        std::string PrefabName() const override { return "scenes/Stub"; }
    };
    void started() override;
    void fields(engine::Fields& f) override;

private:
    void fill(StubList& list, const std::string& name);
    void say(const std::string& what);

    engine::Ref<UI::UITextEx> report_;
    engine::Ref<UI::NumericText::Root> amount_;
    engine::Ref<StubList> weapons_, items_;
    std::vector<engine::Ref<UI::UIButtonEx>> ways_;
    engine::Ref<UI::UIButtonEx> buttonPrefab_;
};

}
