/*
 * Declares plates that each load and present one title, and a Root that makes them, picks one for
 * a prize and keeps two sets of data, so that the next title can load while the present one stays
 * up.
 */
#pragma once
#include "screens/gacha/movie/Movie.h"

namespace UI {
class UIRawImageEx;
class UITextEx;
}
namespace engine {
class Animator;
class Texture2D;
}

// The title over a prize: the name plate of a character, or an item's picture. The next one loads meanwhile.
namespace Pages::Frame::GachaTop::SubPages::Movie::TitleFxPlane {

class BodyBase : public ComponentEx {
public:
    struct LoadingData {
        base::Hash cId;
        // Null when the prize names no picture or the loading failed.
        engine::Ref<engine::Texture2D> texture;
        engine::Ref<BodyBase> parent;
    };
    using Data = std::shared_ptr<const LoadingData>;

    engine::Stream<Data> preload(const ResultInfo& result);
    void show(const Data& data); // again and again: its animation begins once
    void hide();

protected:
    // The id and the asset's name; with an empty name nothing is loaded.
    virtual std::pair<base::Hash, std::string> assetOf(const ResultInfo& result) const = 0;
    virtual void present(const LoadingData& data) = 0;
    engine::Ref<engine::Animator> mainAnim_;

private:
    // What is on show now; null while hidden.
    Data ld_;
};

class BodyName : public BodyBase {
public:
    void fields(engine::Fields& f) override;

protected:
    std::pair<base::Hash, std::string> assetOf(const ResultInfo& result) const override;
    void present(const LoadingData& data) override;

private:
    engine::Ref<::UI::UIRawImageEx> nameImg_;
};

class BodyItem : public BodyBase {
public:
    void fields(engine::Fields& f) override;

protected:
    std::pair<base::Hash, std::string> assetOf(const ResultInfo& result) const override;
    void present(const LoadingData& data) override;

private:
    engine::Ref<::UI::UIRawImageEx> iconImg_;
    engine::Ref<::UI::UITextEx> nameLbl_;
};

class Root : public ComponentEx {
public:
    bool IsLoaded = false; // the one that was asked for last
    void setup();
    engine::Stream<engine::Unit> preload(const ResultInfo& result);
    // Call it once IsLoaded is true and before the next preload, which drops unclaimed data.
    void prepareShow();
    void show();
    void hide();
    void fields(engine::Fields& f) override;

private:
    BodyBase* bodyFor(const ResultInfo& result) const;

    engine::Ref<BodyName> bodyNameTemplate_, bodyGupTemplate_, bodyGupMaxTemplate_; // new, better, best already
    engine::Ref<BodyItem> bodyItemTemplate_;
    // Null where the template isn't set.
    engine::Ref<BodyBase> bodyName_, bodyGup_, bodyGupMax_, bodyItem_;
    // The first waits for prepareShow, the second is what show presents.
    BodyBase::Data loadingData_, forUseData_;
};

}
