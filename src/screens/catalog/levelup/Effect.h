#pragma once
#include "core/ComponentEx.h"

namespace Common::CatalogIcon {
class AutoHandler;
}
namespace InputSystem {
class SystemButtonListener;
}
namespace TexClusterForImage {
class ManagerRoot;
}
namespace UI {
class UIButtonEx;
class UIFlipButton;
namespace NumericText {
class Root;
}
}
namespace UserData {
class BaseWithLvData;
}
namespace engine {
class Animator;
}

namespace Common::LvUpUpgWindow {

// What plays over the whole screen after a thing was made better. It tells when it has been tapped away and is gone;
// whoever made it then destroys it.
namespace Effect {

using Data = std::shared_ptr<UserData::BaseWithLvData>;
using Ended = engine::Stream<Data>;
using TexManager = TexClusterForImage::ManagerRoot;

class Base : public ComponentEx {
public:
    virtual Ended create(TexManager* texMngr, Data data);
    void finish(); // goes
    void created() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<CatalogIcon::AutoHandler> icon_;
    engine::Ref<::UI::UIFlipButton> btn_;
    engine::Ref<engine::Animator> anim_;
};

class Strengthen : public Base {
public:
    Ended create(TexManager* texMngr, Data data) override;
    void fields(engine::Fields& f) override;

protected:
    engine::Ref<::UI::NumericText::Root> lv_;
};

class Inheritance : public Strengthen {
public:
    using Strengthen::create;
    Ended create(TexManager* texMngr, Data data, bool isLvUp, bool isQualityUp);
    void playJingle(); // by its clip
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::NumericText::Root> quality_;
};

class Remodel : public Base {
public:
    using Base::create;
    Ended create(TexManager* texMngr, Data after, const Data& before);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<CatalogIcon::AutoHandler> before_;
};

}

// The same for grade-ups: it lies beside all pages, plays once and can be skipped. The back key waits for it.
class UpgFxRoot : public ComponentEx {
public:
    void setup();
    void play(std::function<void()> onFinish);
    void finish();
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void setPlayingRootVisCore(bool visible);

    engine::Ref<engine::Animator> animator_;
    engine::Ref<::UI::UIButtonEx> skipBtn_;
    engine::Ref<InputSystem::SystemButtonListener> playingRoot_;
    std::string endSeName_;
    std::function<void()> onFinish_;
    bool isPlaying_ = false;
};

}
