#pragma once
#include "screens/gacha/GachaManager.h"
#include "ui/motion/FadeIORootBase.h"

namespace Common::ResourceIcon {
class Handler;
}
namespace TexClusterForImage {
class ManagerRoot;
}
namespace UI {
class UIButtonEx;
namespace NumericText {
class CountUpFx;
}
}

// What the player has of that which gachas cost: a row of gems and tickets.
namespace Pages::Frame::GachaTop::ResourceBar {

class Elem : public ComponentEx {
public:
    struct Shown {
        bool isGem;
        base::Hash catId;
        bool isSeason; // the shop opens with its offers of the season
        bool hasOffer; // gems come with something
    };
    void setup(TexClusterForImage::ManagerRoot* texMngr, const Shown& shown);
    void refreshValue(bool isImmediate);
    void update() { refreshValue(false); }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Common::ResourceIcon::Handler> icon_;
    engine::Ref<UI::NumericText::CountUpFx> label_;
    engine::Ref<UI::UIButtonEx> buyBtn_, detailBtn_; // may be missing
    engine::Ref<engine::Object> withOmkPop_;         // may be missing
    float wWithBtn_ = 200, wWithNoBtn_ = 150;
    bool isGem_ = false;
    base::Hash catId_;
};

class Pack : public Common::PageLayout::FadeIORootBase {
public:
    struct ElemInfo {
        explicit ElemInfo(base::Hash catId); // 0: gems
        bool isGem;
        base::Hash catId;
        float sortPrio;
    };
    void rebuild(const std::vector<ElemInfo>& infos, TexClusterForImage::ManagerRoot* texMngr, bool isSeason);
    void show(bool fadeDir, bool isImmediate) { showCore(isImmediate, fadeDir, 0); }
    void hide(bool fadeDir, bool isImmediate) { hideCore(isImmediate, fadeDir, 0); }
    static std::vector<ElemInfo> sort(const std::vector<ElemInfo>& infos);

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

protected:
    float FadeInLength() const override { return fadeInLen_; }
    float FadeOutLength() const override { return fadeOutLen_; }
    float FadeInTimeLength() const override { return fadeInTLen_; }
    float FadeOutTimeLength() const override { return fadeOutTLen_; }
    engine::Vector2 FadeDirection() const override { return {1, 0}; }
    bool UseMask() const override { return false; }
    bool DestroyWhenHidden() const override { return false; }

private:
    engine::Ref<Elem> elemTemplate_;
    float fadeInLen_ = 100, fadeInTLen_ = 0.4f, fadeOutLen_ = 100, fadeOutTLen_ = 0.4f;
    std::vector<engine::Ref<Elem>> elems_; // from left to right
};

class RootBase : public ComponentEx {
public:
    // The catalog ids of all that they cost, in the order in which they come; 0 for gems.
    static std::vector<base::Hash> makeCosts(const std::vector<GachaManager::EntryPtr>& entries);
    static void makeCostsCore(std::vector<base::Hash>& costs, const GachaManager::EntryInfo& entry);

protected:
    static void add(std::vector<base::Hash>& costs, base::Hash id);
};

}
