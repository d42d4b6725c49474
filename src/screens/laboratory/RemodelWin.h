#pragma once
#include "screens/catalog/detail/EvoParts.h"
#include "screens/catalog/detail/Recipes.h"
#include "ui/input/FingerInput.h"
#include "ui/windows/SimpleWindow.h"

namespace Common::LvUpUpgWindow::Effect {
class Remodel;
}
namespace UI {
class UIButtonEx;
class UIGraphicPointerInsideChecker;
}
namespace UserData {
class Arma;
class Chara;
}

namespace Pages::Frame::Laboratory::SubPages::StrengthenRemodel::RemodelWin {

using TexManager = TexClusterForImage::ManagerRoot;
using ArmaPtr = std::shared_ptr<UserData::Arma>;
using Common::DetailWin::Recipe;

// Where a finger taps or holds.
struct Area {
    engine::Ref<::UI::UIGraphicPointerInsideChecker> checker_;
    InputSystem::FingerInput finger{false};
    void update();
    bool isTapped() const;
    bool isHeld() const; // once, when it has been held long enough
};

// Something that is used up. Tapped or held it tells about itself.
class Material : public ComponentEx {
public:
    static constexpr int64_t MAX = 999; // the largest number that is shown
    void setup(TexManager* texMngr);
    void show(base::Hash id, int needed, int64_t owned);
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void showDetail() const;

    engine::Ref<Common::CatalogIcon::AutoHandler> icon_;
    engine::Ref<::UI::UITextEx> needNum_, value_;
    engine::Ref<::UI::UIFlipButton> btn_;
    Area area_;
    TexManager* texMngr_ = nullptr;
    base::Hash uid_;
};

// The piece as it is, and what each recipe would make of it. Held, they show their details.
class RemodelInfo : public ComponentEx {
public:
    using OnSelected = std::function<void(int recipe)>; // below 0: none
    void setup(TexManager* texMngr, const ArmaPtr& arma, const std::vector<Recipe>& recipes, OnSelected onSelected);
    int SelectRecipe() const { return selectRecipe_; }
    int diffPhase(int recipe) const;        // above 0: the piece comes down
    std::string changeOf(int recipe) const; // its strength now, at once after it, and at its highest level then
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

    // As the server would make it.
    static ArmaPtr previewOf(const UserData::Arma& arma, base::Hash target);

private:
    struct Level {
        engine::Ref<::UI::UITextEx> name_, lv_, cost_;
        void show(const UserData::Arma& arma) const;
        void clear() const;
        void fields(engine::Fields& f);
    };
    void tap(int recipe);
    void select(int recipe);
    static void showDetail(const ArmaPtr& arma);

    engine::Ref<Common::CatalogIcon::AutoHandler> baseIcon_;
    Level base_, target_;
    engine::Ref<::UI::UITextEx> baseType_, desc_;
    engine::Ref<::UI::NumericText::Root> basePhase_;
    Area baseArea_;
    std::vector<Common::DetailWin::EvoNode> nodes_;
    std::vector<Area> areas_;
    std::vector<Common::DetailWin::EvoArrows> arrows_; // by number of nodes
    Common::DetailWin::EvoValues values_;

    ArmaPtr arma_;
    std::vector<Recipe> recipes_;
    std::vector<ArmaPtr> previews_;
    OnSelected onSelected_;
    int selectRecipe_ = -1;
};

// Makes an armament into another one.
class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    using OnSubmit = std::function<void(const ArmaPtr& made)>;
    static void create(TexManager* texMngr, engine::RectTransform* parent, ArmaPtr arma, OnSubmit onSubmit);
    using BodyBase::setup;
    void setup(TexManager* texMngr, engine::RectTransform* parent, const ArmaPtr& arma, const OnSubmit& onSubmit);
    void fields(engine::Fields& f) override;

private:
    void showMaterial(int recipe);
    void submit();
    void made(const ArmaPtr& piece, const std::shared_ptr<UserData::Chara>& wearer);
    void finish(const ArmaPtr& piece, const std::shared_ptr<UserData::Chara>& wearer);

    engine::Ref<RemodelInfo> remodelInfo_;
    std::vector<engine::Ref<Material>> materials_;
    engine::Ref<::UI::UIButtonEx> submitButton_, closeButton_;
    engine::Ref<::UI::UITextEx> disableReason_;
    engine::Ref<Common::LvUpUpgWindow::Effect::Remodel> effectRemodelTemplate_, effect_;

    TexManager* texMngr_ = nullptr;
    engine::Ref<engine::RectTransform> place_; // of the effect and the result
    ArmaPtr arma_;
    std::vector<Recipe> recipes_;
    OnSubmit onSubmit_;
    bool isSubmitted_ = false; // from then on nothing closes the window but its end
    engine::Serial running_;
};

}
