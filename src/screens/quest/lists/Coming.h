#pragma once
#include "screens/quest/SubPageBase.h"

// Sub pages that nobody has built yet: each says so, and leads back.
namespace Pages::Frame::QuestTop::SubPages {

template <class Impl>
class Coming : public SubPageBaseT<Impl> {
public:
    class StaticParameters : public SubPageBaseT<Impl>::StaticParametersBase {
    public:
        std::string PrefabName() const override { return Impl::Template; }
        std::string BgmName() const override { return "bgm_quest_page"; }
        std::string Title() const override { return ""; }
    };
};

namespace FestaTop {
class Main : public Coming<Main> {
public:
    static constexpr const char* Template = "QuestSubPageFestaTop";
};
}
namespace FestaChapList {
class Main : public Coming<Main> {
public:
    static constexpr const char* Template = "QuestSubPageFestaChapList";
};
}

}
