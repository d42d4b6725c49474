#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include "screens/gacha/GachaManager.h"

namespace Common {
namespace AttrIcon {
class Handler;
}
namespace CatalogName {
class Handler;
}
namespace StrongWeapon {
class Handler;
}
}
namespace TexClusterForImage {
class ImageWithTexCluster;
class ManagerRoot;
}
namespace UI {
class UITextEx;
}
namespace engine {
class Animator;
}

// What the monitor tells of the character on its stage.
namespace Pages::Frame::GachaTop::SubPages::GachaView::MonitorUI::Normal {

// Lines that come one after another in the place of one.
class TxtLineBase {
public:
    explicit TxtLineBase(::UI::UITextEx* label);
    virtual ~TxtLineBase() = default;
    virtual void reset(std::vector<std::string> texts); // none: the label is empty
    virtual void restart();
    virtual void update(float dt) { t_ += texts_.empty() ? 0 : dt; }

protected:
    void next();
    void place(float x);
    std::vector<std::string> texts_;
    int index_ = 0;
    float t_ = 0, sizeX_ = 0;
    engine::Vector2 pos0_;
    engine::Ref<::UI::UITextEx> label_;
};

// Runs through from the right, as news do.
class NewsTxtLine : public TxtLineBase {
public:
    using TxtLineBase::TxtLineBase;
    void reset(std::vector<std::string> texts) override;
    void update(float dt) override;

private:
    float posX_ = 0, restT_ = 0; // only the first line rests
};

// Slides in, rests and slides out.
class FlavorTxtLine : public TxtLineBase {
public:
    using TxtLineBase::TxtLineBase;
    void update(float dt) override;
};

class OnePrmBlock;

class ParamPanel : public ComponentEx {
public:
    bool visible = false;
    void setup(TexClusterForImage::ManagerRoot* texMngr);
    void show(const std::shared_ptr<GachaManager::GachaInfo>& gacha, const GachaManager::Pickup& pickup);
    void update(float dt);
    void openShot();
    void fields(engine::Fields& f) override;

private:
    void readFlavours(const GachaManager::GachaInfo& gacha);
    void updateBlocks(float dt);

    engine::Ref<engine::Animator> anim_;
    std::vector<engine::Ref<engine::Object>> rarityStars_;
    engine::Ref<Common::CatalogName::Handler> nameLbl_;
    engine::Ref<::UI::UITextEx> cvLbl_, flavorLbl_;
    engine::Ref<Common::AttrIcon::Handler> goodAttrIcon_; // these three may be missing
    engine::Ref<Common::StrongWeapon::Handler> goodWepIcon_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> sklIcon_;
    engine::Ref<::UI::UITextEx> sklLbl_;
    std::vector<engine::Ref<OnePrmBlock>> prmBlocks_; // her values, as many at a time as there are blocks
    float prmBlkSftT_ = 2, prmBlkSftSepT_ = 0.1f;     // how long each is seen, and how much later the next one turns
    std::string cvMessageTableName_ = "GACHA_MSG_CV_NAME";
    bool lastVis_ = false;
    float blockT_ = 0;
    std::shared_ptr<GachaManager::GachaInfo> lastGacha_;
    base::Hash lastCatId_;
    std::unique_ptr<FlavorTxtLine> flavorTxtLine_;
    std::unordered_map<base::Hash, std::vector<std::string>> flavorTxtCache_;
};

class SkillPanel : public ComponentEx {
public:
    bool visible = false;
    void show(const UserData::Chara& chara);
    void update();
    void closeImmediate();
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> anim_;
    engine::Ref<::UI::UITextEx> nameLbl_, descLbl_;
    const UserData::Chara* lastChara_ = nullptr; // only compared
};

}
