#pragma once
#include "core/ComponentEx.h"
#include "net/webapi/records/CommonEvent.h"
#include "net/webapi/records/Frontier.h"
#include "ui/input/FingerInput.h"

namespace Common::CatalogIcon {
class AutoHandler;
}
namespace TexClusterForImage {
class ManagerRoot;
}
namespace UI {
class UIButtonEx;
class UIGraphicPointerInsideChecker;
class UITextEx;
}
namespace engine {
class Animator;
}

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

// One of the things that a full gauge brings. A tap chooses it, and holding it tells more of it.
class AccumChoice : public ComponentEx {
public:
    struct Told {
        base::Hash id, reward; // what is seen, and what she gets, where that is something else. id 0: nobody is there
        std::string name;
        bool isRandom = false, isOpen = true; // one that isn't open is grey
    };
    void setup(TexClusterForImage::ManagerRoot* texManager, const Told& told, std::function<void()> onTap);
    void close(); // for good
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void showDetail();

    engine::Ref<::UI::UITextEx> name_;
    engine::Ref<::UI::UIGraphicPointerInsideChecker> insideChecker_;
    engine::Ref<::UI::UIButtonEx> btn_;
    engine::Ref<Common::CatalogIcon::AutoHandler> image_, reward_;
    engine::Ref<engine::Object> question_, noImage_;
    InputSystem::FingerInput fingerInput_{false};
    TexClusterForImage::ManagerRoot* texManager_ = nullptr;
    Told told_;
    std::function<void()> onTap_;
};

// The gauge is full. A tap opens what it has collected, and the player has to take something of it.
class AccumReachedWin : public ComponentEx {
public:
    using Bonus = WebApi::Decoder::CommonFrontierAccumBonusType;
    // Gives what the gauge collects from then on, when the window has gone; `bonus` itself where the server refuses.
    // It goes with the page, too.
    static engine::Stream<Bonus> show(const engine::Ref<ComponentEx>& page, const engine::Ref<AccumReachedWin>& prefab,
                                      TexClusterForImage::ManagerRoot* texManager, const Bonus& bonus);
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    using Offer = WebApi::Decoder::Api::Frontier::GetAccumBonus::ResultType::DetailType;
    static engine::Routine open(engine::Ref<ComponentEx> page, engine::Ref<AccumReachedWin> prefab,
                                TexClusterForImage::ManagerRoot* texManager, Bonus bonus,
                                engine::Observer<Bonus> observer);
    void offerCubes(const Offer& offer); // of those in the party, and of somebody
    void offerItems(const Offer& offer);
    void ask(const char* question, const std::string& name, int index); // before it is hers
    void resolve(int index);
    void _AnimEv_WinClosed();

    engine::Ref<engine::Animator> mainAnim_;                       // flags "WindowOpen" and "Visible"
    engine::Ref<::UI::UIGraphicPointerInsideChecker> fxPIC_;       // over all of the screen, until it was tapped
    engine::Ref<engine::Object> charaRoot_, otherRoot_;            // one of them is there
    std::vector<engine::Ref<AccumChoice>> charaIcon_, icon_;       // the last character is anybody
    engine::Ref<Common::CatalogIcon::AutoHandler> charaBackShell_; // what characters give
    InputSystem::FingerInput fingerInput_{false};
    TexClusterForImage::ManagerRoot* texManager_ = nullptr;
    int party_ = 0;
    Bonus bonus_;
    std::function<void(Bonus)> onComplete_;
};

}
