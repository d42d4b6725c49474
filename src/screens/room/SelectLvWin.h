#pragma once
#include "screens/quest/lists/ChapterList.h"
#include "screens/quest/lists/SectionList.h"
#include "ui/pages/InPageBlockBase.h"
#include "ui/windows/FullscreenWindow.h"

// Which quest a room will play: a chapter first, then one of its sections.
namespace Pages::Frame::BattleRoom::SelectLvWin {

using QuestTop::QuestType;

class Block : public Common::PageLayout::InPageBlockBase {
public:
    void show(bool fadeDirSign) { showCore(false, fadeDirSign, 0); }
};

class Body : public Common::FullscreenWindow::BodyBaseT<Body, engine::Unit> {
public:
    using Submit = std::function<void(const QuestType* questType, base::Hash sectionId)>;
    static Common::FullscreenWindow::RootFrame* show(TexClusterForImage::ManagerRoot* texMngr, Submit onSubmit,
                                                     std::function<void()> onClose);
    void onCloseBtn() override; // from the sections it goes back to the chapters
    void fields(engine::Fields& f) override;

private:
    using Chapters = QuestTop::SubPages::EventChapList::Holder::ScrollHolder;
    using Sections = QuestTop::SubPages::SectionList::ScrollHolder;

    void setup(TexClusterForImage::ManagerRoot* texMngr, Submit onSubmit);
    void loadChapters();
    void showSections(const Chapters::Info& chapter);
    void choose(const Sections::Info& section);

    engine::Ref<Block> chapBlock_, secBlock_;
    engine::Ref<Chapters> chapters_;
    engine::Ref<Sections> sections_;
    engine::Serial apiDisp_;
    const QuestType* questType_ = nullptr; // of the chosen chapter; null: none is
    Submit onSubmit_;
};

}
