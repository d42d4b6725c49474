/*
 * Ties a sub-page of the gacha screen to its list: a LoadParam brings the GachaManager in, and
 * setup takes the callback for a selected entry.
 */
#pragma once
#include "screens/gacha/SubPageBase.h"

namespace Pages::Frame::GachaTop::SubPages::Menu {

namespace Holder {
class ScrollHolder;
}

struct LoadParam {
    std::shared_ptr<GachaManager> gachaMngr;
};

// All gachas and exchanges that there are.
class Main : public SubPageBaseT<Main, LoadParam, LoadParam> {
public:
    class StaticParameters : public StaticParametersBase {
    public:
        std::string PrefabName() const override { return "GachaSubPageMenu"; }
        std::string BgmName() const override { return "bgm_gacha_page"; }
        std::string Title() const override { return ""; }
        engine::Stream<LoadParam> preLoadingProcess(const LoadParam& prm) override;
    };

    void setup(std::function<void(const GachaManager::EntryInfo& entry)> onSelected);
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    using OnSelected = std::function<void(const GachaManager::EntryInfo& entry)>;
    void guide(const OnSelected& onSelected);
    void showSeason();
    void pointAtFirstGacha(const OnSelected& onSelected);

    engine::Ref<Holder::ScrollHolder> holder_;
    // Static, so one value serves all instances of Main and outlives each page; as a shared_ptr it
    // keeps that manager alive until it is replaced or reset.
    static inline std::shared_ptr<GachaManager> gachaMngr_g; // of the last opening
    static inline float viewPosCache_g = 0;                  // where she left the list
};

}
