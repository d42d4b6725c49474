/*
 * Makes a template for a component from a fixed list of pieces, which gives each base component a
 * kind and, for all but the layers, a ready template under pieces/. stubOf hands this list and the
 * theme to a TemplateMaker. printedStub writes what stubOf made as text, with a comment line on
 * top.
 */
#include "packer/Stubs.h"
#include "engine/ClassInfo.h"
#include "engine/World.h"
#include "engine/files/TemplateMaker.h"
#include "packer/Assets.h"

namespace packer {

using Piece = engine::TemplateMaker::Piece;

// Built at the first call and kept until the program ends, so the reference stays good. A new base
// component needs a row here to get a piece of its own.
static const std::vector<Piece>& pieces() {
    static const std::vector<Piece> all{
        {"UI.UIButtonEx", Piece::Widget, "pieces/Button", 84, 0, "UI.UITextEx"},
        {"UI.UIFlipButton", Piece::Widget, "pieces/FlipButton", 84, 0, "UI.UITextEx"},
        {"UI.UITextEx", Piece::Widget, "pieces/Text", 40},
        {"UI.NumericText.Root", Piece::Widget, "pieces/Number", 40},
        {"UI.SliderEx", Piece::Widget, "pieces/Slider", 56},
        {"UI.GaugeBar", Piece::Widget, "pieces/Gauge", 18},
        {"Common.UI.InputBox", Piece::Widget, "pieces/Input", 72},
        {"Common.UI.TwoStateBtn", Piece::Widget, "pieces/Switch", 56, 112},
        {"Common.UI.CountUpButton", Piece::Widget, "pieces/CountButton", 84, 84},
        {"Common.UI.ItemNumSlider", Piece::Widget, "pieces/NumSlider", 92},
        {"Common.UI.TabButton.Root", Piece::Widget, "pieces/Tabs", 72},
        {"Common.AttrIcon.Handler", Piece::Widget, "pieces/AttrIcon", 48, 48},
        {"Common.StrongWeapon.Handler", Piece::Widget, "pieces/GoodWeapon", 64, 64},
        {"TexClusterForImage.ImageWithTexCluster", Piece::Widget, "pieces/Picture", 96, 96},
        {"Sub.UI.PlaceableScrollHolder.ElementCore", Piece::List, "pieces/Panel"},
        {"Sub.UI.FastScrollHolder.HolderBase",
         Piece::List,
         "pieces/List",
         480,
         0,
         "",
         {{"scrollbar_", "Bar"}, {"emptyMark_", "Empty"}}},
        {"Common.PageLayout.SubPageBase", Piece::Screen, "pieces/SubPage"},
        {"Common.FullscreenWindow.BodyBase", Piece::Screen, "pieces/WindowBody"},
        {"Sub.UI.SimpleWindow.BodyBase", Piece::Screen, "pieces/WindowBody"},
        {"Pages.PageBase", Piece::Layer},
        {"Common.PageLayout.SubPageRootBase", Piece::Layer},
    };
    return all;
}

base::Value stubOf(const std::string& name, const std::string& className) {
    // A World is made only if none is there, and then it ends with this call. It stands outside
    // the condition so that it lasts until the maker is done.
    std::optional<engine::World> world;
    if (!engine::World::InstanceOrNull()) world.emplace();
    return engine::TemplateMaker(theme, pieces()).make(name, className);
}

std::string printedStub(const std::string& className) {
    // An unknown class isn't refused here. Its full name takes the place of the short one, and
    // stubOf throws for it before any text is given back.
    const engine::ClassInfo* info = engine::ClassInfo::find(className);
    const std::string name = info ? info->simpleName : className;
    return "# " + name + " as the packer makes it.\n" + engine::TextForm::write(stubOf(name, className), theme);
}

}
