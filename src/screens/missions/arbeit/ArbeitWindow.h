#pragma once
#include "base/Hash.h"
#include "ui/pages/SubPageRoot.h"
#include "ui/windows/SimpleWindow.h"

// Side jobs, which the player's characters do while she is away: a project with its tasks, and who does them.
namespace Common::Arbeit::Window {

class SubPageRoot;

class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    using TexManager = TexClusterForImage::ManagerRoot;
    // Without a parent over the present page. `onClose` runs when the back key has closed it.
    static void create(TexManager* texManager, std::function<void()> onClose = nullptr,
                       engine::RectTransform* parent = nullptr);
    using BodyBase::setup;
    void setup(TexManager* texManager);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<SubPageRoot> subPageRoot_;
};

// The way through the window: projects, the tasks of the one that runs, and what they have brought.
class SubPageRoot : public PageLayout::SubPageRootBase {
public:
    enum class FirstPageType { PrjList, TaskList, ResultTask };

    void setup(FirstPageType firstPageType, TexManager* texManager, std::function<void()> onFirstPageBack);
    void showPrjList(bool isFirstPage);
    void showTaskList(bool isFirstPage);
    void showPrjCnf(base::Hash prjId);
    void showPrjChange(base::Hash prjId);
    void showResultTask();
    void showResultMid();
    void showResultComp();

    std::function<void()> BackFirstPageProcess() override { return onBackFirstPage_; }
    BackProcesses BackSubPageProcesses() override;
    void update() override;

private:
    void onPrjSelect(base::Hash prjId);
    void startProject(base::Hash prjId, bool isChange);

    std::function<void()> onBackFirstPage_;
};

}
