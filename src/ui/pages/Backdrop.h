#pragma once
#include "ui/pages/PlaceImage.h"

namespace Common::PageLayout::BaseHolders {
class ScrollHolderCore;
}

namespace Pages {

// On the root of a page's, a part's of it or a full-screen window's template: the place that lies behind it, in place
// of the town.
class Backdrop : public ComponentEx {
public:
    PlaceImage::Views Views() const; // with whoever leads the party

    void enabled() override { parentChanged(); } // what is made below its page has no other parent before
    void parentChanged() override; // a page finds the picture of all pages; a window's frame asks by itself
    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    // The same place with her in it, while she leads the party.
    struct Leader {
        std::string actress, picture, wide; // below content/pictures/
        void fields(engine::Fields& f);
    };
    const Leader* leader() const; // null: the picture has whoever leads
    bool isFaceCovered();         // by the rows of a long list
    void keepFace(bool isWide);

    engine::Ref<engine::Sprite> picture_;
    std::string wide_; // the picture of wide windows, below content/pictures/
    std::vector<Leader> leaders_;
    engine::Colour light_ = engine::Colour::clear(); // in a window, of an upright picture with somebody in it
    const Leader* led_ = nullptr;                    // who is shown
    engine::Ref<engine::Object> shown_;
    engine::Ref<PlaceImage> place_; // in it
    engine::Ref<Common::PageLayout::BaseHolders::ScrollHolderCore> list_;
    float seen_ = 1, sinceLook_ = 0;
};

}
