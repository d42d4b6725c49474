#pragma once
#include "core/ComponentEx.h"
#include <memory>
#include <string_view>

namespace engine {
class AddressReader;
class RectTransform;
class Text;
}

namespace WebView {

// What a page of our own server says, as a text for the game's letters: headings are larger, lists have points, and a
// table has its rows. Of sections with an id only the one is left that the address asks for, if there is such a one:
// "?festa_id=festa_002&facility_number=1" means "festa_002-1".
std::string textOfPage(std::string_view html, std::string_view address = "");

// Shows it where the machine has no web pages in the game.
class PageText : public ComponentEx {
public:
    PageText();
    ~PageText() override;
    void load(const std::string& address, std::string above); // the browser gets what can't be read here
    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    void show(const engine::RectTransform* what); // alone; null: nothing yet

    engine::Ref<engine::Text> text_;
    engine::Ref<engine::RectTransform> content_;                 // moves below the window's edge
    engine::Ref<engine::RectTransform> page_, inBrowser_, lost_; // one of them is there in the end
    std::unique_ptr<engine::AddressReader> reader_;
    std::string above_; // what the device adds
    float width_ = 0;   // for which the text was measured
};

}
