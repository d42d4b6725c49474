/*
 * Declares a paged strip of banners together with the label that tells how long the focused one
 * lasts. ElemInfo carries what the table says of a banner, Elem is the page made from it, and
 * Holder scrolls the pages and owns the date labels. An owner calls setup first, then push for
 * each banner, then resetViewPos.
 */
#pragma once
#include "net/webapi/records/Home.h"
#include "ui/lists/PagingScrollHolder.h"

namespace engine {
class CanvasGroup;
class Image;
}
namespace UI {
class UIButtonEx;
class UITextEx;
}

// What is going on in the game, picture by picture. A tap leads there.
namespace Pages::Frame::HomeTop::Menu::BannerList {

using Records = WebApi::Records<WebApi::Decoder::CommonHomeBannerType>;

struct ElemInfo : Sub::UI::PagingScrollHolder::ElementInfoBase {
    // The numbers are those of the banner table, which ElemInfo casts straight to this type, so
    // they can't be renumbered here alone.
    enum Mode : uint32_t {
        OpenURL = 1,
        GotoStory = 2,
        GotoSingle = 3,
        GotoMulti = 4,
        GotoFrontier = 5,
        GotoGacha = 6,
        OLD_GotoAcsGacha = 7,
        OLD_GotoCosGacha = 8,
        OLD_GotoSsnGacha = 20,
        GotoEvSglChapList = 900,
        GotoEvSglSecList = 1000
    };
    explicit ElemInfo(base::Hash id); // a row of "banner"
    std::string SpriteName() const override { return spriteName_; }
    std::string SpriteABName() const override { return spriteName_; }

    Mode type;
    // webviewId serves OpenURL, and also the two event types as long as their lesson isn't
    // learned.
    base::Hash id, webviewId;
    // value is read according to type, and may be empty.
    std::string value, spriteName_;
};

class Elem : public Sub::UI::PagingScrollHolder::ElementBase<ElemInfo> {
public:
    void setPotisionVisRate(float rate) override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::CanvasGroup> rootCG_;
};

class Holder : public Sub::UI::PagingScrollHolder::HolderBase<ElemInfo> {
public:
    // Until when the present one goes on. Of two labels one fades in while the other goes.
    struct ExpireAt {
        // The same index in dateCG_, date_ and none_ belongs to the same label. Switching needs
        // two entries in date_, fading two in dateCG_.
        std::vector<engine::Ref<engine::CanvasGroup>> dateCG_;
        std::vector<engine::Ref<::UI::UITextEx>> date_;
        std::vector<engine::Ref<engine::Image>> none_; // in its place, where there is no end
        // True while index 0 is the label in front, false while it is index 1.
        bool isFront_ = true;
        // End times by hashed banner id, as setup found them.
        std::unordered_map<base::Hash, int64_t> map_;

        void setup(const Records& bannerList);
        void setLabel(int idx, base::Hash id);
        void setAlpha(float front) const;
        void fields(engine::Fields& f);
    };

    void setup(TexClusterForImage::ManagerRoot* texMngr, const Records& bannerList,
               std::function<void(base::Hash)> onBannerChange);
    void push(Info info);
    // These hide the base's functions of the same name, so that pages are added through push.
    void pushFront(const Info&) { throw std::logic_error("banners come through push"); }
    void pushBack(const Info&) { throw std::logic_error("banners come through push"); }
    ScrollDirectionType ScrollDirection() const override { return scrollDirection_; }
    void resetViewPos(float posRate) override;
    // It needs no Holder, only the info of the banner.
    static void transPage(const ElemInfo& info);

    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

protected:
    void onFocusChanged(Sub::UI::PagingScrollHolder::InnerElemData& src,
                        Sub::UI::PagingScrollHolder::InnerElemData& dst) override;

private:
    // reverse brings the other label to the front, and immediate shows it without a fade.
    void switchDate(base::Hash id, bool reverse, bool immediate);

    engine::Ref<Elem> elementPrefab_;
    ScrollDirectionType scrollDirection_ = ScrollDirectionType::Horizontal;
    engine::Ref<::UI::UIButtonEx> toNextButton_, toPrevButton_;
    bool useSnapBtn_ = false;
    ExpireAt expireAt_;
    // Holds the one fade that may run; a new switch replaces it.
    engine::Serial dateFade_;
    std::function<void(base::Hash)> onBannerChange_;
};

}
