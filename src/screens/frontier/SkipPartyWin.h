/*
 * Declares the window for skipping a hex with tickets and the paged list of parties inside it.
 * SkipPartyInfo carries a party's index to a SkipParty, the page that draws its faces; SkipParties
 * holds the pages and reports the focused party through a callback; SkipPartyWin supplies that
 * callback. It is opened through the static create(), as setup() is private.
 */
#pragma once
#include "screens/frontier/HexParts.h"
#include "ui/lists/PagingScrollHolder.h"
#include "ui/windows/SimpleWindow.h"

namespace engine {
class CanvasGroup;
}

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

struct SkipPartyInfo : Sub::UI::PagingScrollHolder::ElementInfoBase {
    explicit SkipPartyInfo(int index) : index(index) {}
    std::string SpriteName() const override { return ""; }
    // Counts from 0 as in PartyEditManager; not the page's position, which runs the other way.
    int index;
};

class SkipParty : public Sub::UI::PagingScrollHolder::ElementBase<SkipPartyInfo> {
public:
    void firstInitialize(TexClusterForImage::ManagerRoot* texManager) override;
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Sub::UI::FastScrollHolder::Entry& info) override;
    void setPotisionVisRate(float rate) override;

private:
    engine::Ref<engine::CanvasGroup> group_;
    // The place in this list is the slot in the party, so its length sets how many slots are
    // shown.
    std::vector<engine::Ref<Common::CatalogIcon::AutoHandler>> faces_;
};

// The player's parties, a page each, from the last to the first.
class SkipParties : public Sub::UI::PagingScrollHolder::HolderBase<SkipPartyInfo> {
public:
    void setup(TexClusterForImage::ManagerRoot* texManager, std::function<void(int party)> onChosen);
    // Needs setup() first, and calls onChosen before it returns.
    void show(int party);
    ScrollDirectionType ScrollDirection() const override { return ScrollDirectionType::Horizontal; }
    void fields(engine::Fields& f) override;

protected:
    void onFocusChanged(Sub::UI::FastScrollHolder::InnerElemData& from,
                        Sub::UI::FastScrollHolder::InnerElemData& to) override;

private:
    // The template handed to setupCore() for the pages.
    engine::Ref<SkipParty> party_;
    // Called by show() and at each change of focus.
    std::function<void(int)> onChosen_;
};

// A hex that is skipped for tickets: one of the player's parties goes there for her.
class SkipPartyWin : public Sub::UI::SimpleWindow::BodyBase {
public:
    static void create(TexClusterForImage::ManagerRoot* texManager, int64_t tickets, std::function<void()> onSubmit);
    void fields(engine::Fields& f) override;

private:
    void setup(TexClusterForImage::ManagerRoot* texManager, int64_t tickets, const std::function<void()>& onSubmit);
    void choose(int party);

    engine::Ref<::UI::UITextEx> desc_, name_;
    engine::Ref<ResourceLine> resource_;
    engine::Ref<SkipParties> parties_;
    engine::Ref<::UI::UIButtonEx> previousButton_, nextButton_, editButton_, goButton_, closeButton_;
};

}
