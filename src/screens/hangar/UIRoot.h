/*
 * Declares the layer of controls over the stage. The owner supplies its reactions as callbacks in
 * setup() and then calls update() steadily. Before setup() there is no footer, so the selection
 * and the menu's visibility must not be touched.
 */
#pragma once
#include "screens/hangar/Footer.h"

namespace Pages::Frame::Hanger {

class PlaneVisBtn;
namespace ParamView {
class Body;
}
namespace SkillView {
class Root;
}

// All that lies over the stage and can be used.
class UIRoot : public ComponentEx {
public:
    using CharaPtr = Footer::CharaPtr;
    using Action = std::function<void()>;
    struct Callbacks {
        Action onTappedBack, onChangeData;
        // The receiver has to call onLoaded when the character is ready, or the menu stays hidden.
        std::function<void(base::Hash id, Action onLoaded)> onChangeChara;
        Action onSubmit, onTappedSklEA, onTappedSklEL, onTappedPlnVis;
    };

    void setup(Footer::Root::TexManager* texMngr, const CharaPtr& charaData, const Callbacks& callbacks);
    void update(float dt);
    std::optional<Footer::Root::Category> SelCategory() const { return footer_->SelCategory(); }
    bool PlateVis() const;
    void setPlateVis(bool visible);
    void showMenu(bool isShown) { footer_->visible = isShown; }
    void fields(engine::Fields& f) override;

private:
    void changeChara(base::Hash id, const Callbacks& callbacks);

    // The templates are only copied from; the shown copies are made in setup().
    engine::Ref<Footer::Root> footerTemplate_, footer_;
    engine::Ref<ParamView::Body> paramViewTemplate_, paramView_;
    engine::Ref<SkillView::Root> skillViewRoot_;
    engine::Ref<PlaneVisBtn> plnVisBtn_;
    CharaPtr chara_;
};

}
