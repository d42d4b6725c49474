/*
 * Declares the window for owned keys, its scrolling list, and the data and widget of one line.
 */
#pragma once
#include "ui/lists/ScrollHolder.h"
#include "ui/windows/SimpleWindow.h"

namespace UI {
class UIButtonEx;
class UITextEx;
}

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

// Name and picture are looked up once, when the line is made, so a row needs no access to the
// tables.
struct KeyLine : Common::PageLayout::BaseHolders::ElemInfo {
    KeyLine(base::Hash map, int key, int64_t amount);
    // The picture's name serves both as the sprite and as the bundle it comes from.
    std::string SpriteName() const override { return picture; }
    std::string SpriteABName() const override { return picture; }
    std::string name, picture;
    int64_t amount;
};

class KeyRow : public Common::PageLayout::BaseHolders::Elem<KeyLine> {
public:
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent,
               const Common::PageLayout::BaseHolders::Entry& entry) override;

private:
    engine::Ref<::UI::UITextEx> text_, amount_;
};

class KeyList : public Common::PageLayout::BaseHolders::RowList<KeyLine, KeyRow> {
public:
    void show(base::Hash map, const std::vector<int64_t>& keys);
};

// The keys that the player has on a map.
class KeyWin : public Sub::UI::SimpleWindow::BodyBase {
public:
    // The position in keys is the number of the colour; amounts of 0 or less get no line.
    static void create(base::Hash map, std::vector<int64_t> keys); // how many of each colour
    void fields(engine::Fields& f) override;

private:
    engine::Ref<KeyList> holder_;
    engine::Ref<::UI::UIButtonEx> closeBtn_;
};

}
