#pragma once
#include "screens/catalog/ScrollHolder_Old.h"
#include "ui/windows/SimpleWindow.h"

// What a level of a quest can bring: beside its end, and from the enemies.
namespace Pages::Frame::QuestTop::StageRewardWin {

namespace Holder {

// Icons in the order of the catalog. A tap tells more of one.
class ScrollHolder : public Common::CatalogHolder::ScrollHolder_Old {
public:
    bool IsEnableToPush() const override { return false; }

protected:
    void onTapped(const InputSystem::FingerInput::TappedParam& param,
                  Common::PageLayout::BaseHolders::InnerElemData* elem) override;
};

}

class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    static void create(TexClusterForImage::ManagerRoot* texMngr, base::Hash level, bool isStory);
    void fields(engine::Fields& f) override;

private:
    struct List {
        engine::Ref<engine::Object> emptyObj_;
        engine::Ref<Holder::ScrollHolder> holder_;
        void fields(engine::Fields& f);
        void setup(TexClusterForImage::ManagerRoot* texMngr, const std::vector<base::Hash>& items) const;
    };
    using BodyBase::setup;
    void setup(TexClusterForImage::ManagerRoot* texMngr, base::Hash level, bool isStory);

    engine::Ref<::UI::UIButtonEx> closeButton_;
    List stageReward_, dropReward_;
};

// Each item once. `group` counts from 1 to 10.
std::vector<base::Hash> stageRewards(base::Hash reward);
std::vector<int> getDropRewardIndex(base::Hash reward, int group);
std::vector<base::Hash> dropRewards(base::Hash reward);

}
