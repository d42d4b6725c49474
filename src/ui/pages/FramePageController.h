#pragma once
#include "app/Suppression.h"
#include "ui/covers/TransitionFade.h"
#include "ui/pages/OpenParams.h"

namespace Pages {

class FramePage;

// Leads from one page to another: covers the screen, changes the page, and leaves it to the new one to uncover the
// screen when it is ready. A feature that the server has taken out of service tells so in a toast, and the page stays.
//
//     Pages::FramePageController::transLabPage();
//
// Those that answer a bool tell whether it began. Without a controller (in battles, and while the pages are being made)
// nothing happens. A new way takes the place of one that still fades out.
class FramePageController : public ComponentEx {
public:
    using Mode = Common::Suppression::Mode;
    using Trans = Common::UniversalFader::TransitionFade::Trans;

    static void transHomePage(bool isDressView);
    static void transTutorialPage();
    static bool transQuestPage(bool isUpdateQuest, bool recycleHistory);
    static bool transFestaPage(base::Hash id);
    static bool transPartyTopPage();
    static bool transHangerPage(base::Hash charaId, Frame::Hanger::PageBackType backType);
    static bool transCharaListPage(bool isBack, Frame::ArmamentTop::BackPage backType);
    static bool transScenaListPage(base::Hash charaId, Frame::ArmamentTop::BackPage backType);
    static bool transGachaPage(base::Hash gachaId, bool viaMenu,
                               Frame::GachaTop::FirstPageBackType backType = Frame::GachaTop::FirstPageBackType::Home);
    static void transConfigPage();
    static bool transLabPage();

    // Any page, for whatever else asks for more than one service. The first that is out of service refuses, with what
    // the server says of it, or else the text of its own key; without keys in silence.
    static bool manualTrans(PageType target, const std::vector<Mode>& modes, Trans trans,
                            const PageBase::OpenParamPtr& openParam, const std::vector<std::string>& messageKeys);

    static bool IsActive() { return self_g; }
    static bool IsTrans() { return self_g && self_g->isTrans_; } // the screen is being covered
    // Where windows are made. Outside of the pages that is in front of everything else.
    static engine::RectTransform* WindowRoot();
    static void visibleAll(); // after a scene that was played without the pages
    static void invisibleAll();

    static void create(FramePage& framePage, engine::Object* pageRoot);
    static void destory();

    void fields(engine::Fields& f) override;

private:
    void manualTransCore(PageType target, Trans trans, const PageBase::OpenParamPtr& openParam);
    void change(PageType target, const PageBase::OpenParamPtr& openParam);

    engine::Ref<engine::RectTransform> windowRoot_;
    engine::Ref<FramePage> frameRoot_;
    bool isTrans_ = false;
    static inline engine::Ref<FramePageController> self_g;
};

}
