#pragma once
#include "base/Hash.h"
#include "ui/covers/LoadingMark.h"
#include "ui/lists/PagingScrollHolder.h"
#include "ui/windows/FullscreenWindow.h"

// Windows with pictures that explain something. They can be closed once the last picture was seen.
namespace Common {

namespace TipsWin {

struct ElemInfo : Sub::UI::PagingScrollHolder::ElementInfoBase {
    explicit ElemInfo(std::string texName) : texName(std::move(texName)) {}
    std::string texName;
    std::string SpriteName() const override { return texName; }
    std::string SpriteABName() const override { return texName; }
};

class Elem : public Sub::UI::PagingScrollHolder::ElementBase<ElemInfo> {};

// Of a picture: shows that it loads, until it is there.
class Loading : public ComponentEx {
public:
    void started() override;
    void disabled() override { effect_.reset(); }

private:
    LoadingMarkPtr effect_;
};

class ScrollHolder : public Sub::UI::PagingScrollHolder::HolderBase<ElemInfo> {
public:
    void setup(TexClusterForImage::ManagerRoot* texManager, Told onTapped);
    ScrollDirectionType ScrollDirection() const override {
        return isVertical_ ? ScrollDirectionType::Vertical : ScrollDirectionType::Horizontal;
    }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Elem> elemPrefab_;
    bool isVertical_ = false;
};

class Body : public FullscreenWindow::BodyBaseT<Body, engine::Unit> {
public:
    using TexMngr = TexClusterForImage::ManagerRoot;
    using OnClose = std::function<void(Body*)>;
    using Names = std::vector<std::string>;

    static FullscreenWindow::RootFrame* open(const std::string& prefabName, const std::string& titleId,
                                             TexMngr* texMngr, const Names& texNames, OnClose onClose);
    void setup(TexMngr* texMngr, const Names& texNames);
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> title_;
    engine::Ref<::UI::UIButtonEx> toNextButton_, toPrevButton_;
    engine::Ref<ScrollHolder> holder_;
    engine::Ref<::UI::UIButtonEx> closeBtn_;
    engine::Ref<InputSystem::SystemButtonListener> buttonListener_; // keeps the back key until it may close
    bool closeEnable_ = false;
};

Body::Names picturesOf(base::Hash tutoTipsId); // none for an id that the table doesn't have

// Of a screen that explains itself when it opens, once.
class HandlerBase : public ComponentEx {
public:
    void started() override;
    void fields(engine::Fields& f) override;

protected:
    using Show = FullscreenWindow::RootFrame* (*)(Body::TexMngr* texMngr, base::Hash tId, Body::OnClose onClose);
    static engine::Subscription tryOpen(base::Hash tutoTipsId, std::function<void()> onComplete, Show show);
    virtual engine::Subscription open(base::Hash tutoTipsId) = 0;

private:
    std::string tutorialTipsId_;
    engine::Serial opening_;
};

}

// The pictures of a row of "tutorial_tips".
namespace TutorialTipsWin {

struct Body {
    // At once, whatever the player has seen.
    static FullscreenWindow::RootFrame* show(TipsWin::Body::TexMngr* texMngr, base::Hash tId,
                                             TipsWin::Body::OnClose onClose);
};

class Handler : public TipsWin::HandlerBase {
public:
    // After the main tutorial, and only until the player has closed them once; otherwise it calls back at once. The
    // window opens after a second, unless the subscription ends before.
    static engine::Subscription tryOpen(base::Hash tutoTipsId, std::function<void()> onComplete);
    static engine::Subscription tryOpen(const std::string& tutoTipsId, std::function<void()> onComplete) {
        return tryOpen(base::hashName(tutoTipsId), std::move(onComplete));
    }

protected:
    engine::Subscription open(base::Hash tutoTipsId) override { return tryOpen(tutoTipsId, nullptr); }
};

}

// The same in a square window.
namespace SquareTipsWin {

struct Body {
    static FullscreenWindow::RootFrame* show(TipsWin::Body::TexMngr* texMngr, base::Hash tId,
                                             TipsWin::Body::OnClose onClose);
};

class Handler : public TipsWin::HandlerBase {
public:
    static engine::Subscription tryOpen(base::Hash tutoTipsId, std::function<void()> onComplete);
    static engine::Subscription tryOpen(const std::string& tutoTipsId, std::function<void()> onComplete) {
        return tryOpen(base::hashName(tutoTipsId), std::move(onComplete));
    }

protected:
    engine::Subscription open(base::Hash tutoTipsId) override { return tryOpen(tutoTipsId, nullptr); }
};

}

// The pictures of all rows of "date_tips" whose days these are.
namespace DateTipsWin {

struct Body {
    // Null where there are none: then it calls back at once, without a body.
    static FullscreenWindow::RootFrame* tryOpen(TipsWin::Body::TexMngr* texMngr, TipsWin::Body::OnClose onClose);
};

}

}
