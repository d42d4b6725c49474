#pragma once
#include "base/Hash.h"
#include "engine/Math.h"
#include "screens/catalog/levelup/Effect.h"
#include "ui/windows/SimpleWindow.h"

namespace Common::ResourceIcon {
class Handler;
}
namespace Common::UI {
class CountUpButton;
}
namespace UserData {
class Arma;
class Chara;
class Equip;
class LvData;
class Wep;
}

namespace Common::LvUpUpgWindow {

class LevelLabel;
class ParamView;

// Raises the level of a character for energy, or that of a piece for gold. The server says what has become of it.
class LvUpWin : public Sub::UI::SimpleWindow::BodyBase {
public:
    using TexManager = TexClusterForImage::ManagerRoot;
    using Action = std::function<void()>;

    // The thing, and what holds for its kind.
    class TgtData : public std::enable_shared_from_this<TgtData> {
    public:
        using Answer = engine::Stream<std::shared_ptr<UserData::BaseWithLvData>>;
        explicit TgtData(std::shared_ptr<UserData::BaseWithLvData> data) : data(std::move(data)) {}
        virtual ~TgtData() = default;

        const std::shared_ptr<UserData::BaseWithLvData> data; // the player's own record, which changes
        base::Hash Id() const;
        const UserData::LvData& Level() const;
        int Lv() const;
        int MaxLv() const;
        int64_t getTotalReqRes(int dstLv) const; // from here to that level

        virtual int64_t ResAmount() const = 0;
        virtual int64_t ResLimit() const = 0;
        virtual int64_t getLvUpCost(int lv) const = 0; // from that level to the next
        virtual int SubmitIconIdx() const = 0;
        // Sent at once. It gives the thing when the server has raised it; what the answer tells is in place by then,
        // also where nobody waits any more.
        virtual Answer callWebAPI(int lv, int64_t exp) = 0;
        void forceSetData(int lv, int64_t exp);

    protected:
        std::optional<std::vector<base::Hash>> resultPsvSkills_; // as the server told them
    };
    static std::shared_ptr<TgtData> tgtOf(std::shared_ptr<UserData::BaseWithLvData> data);

    struct Options {
        Action onSubmit = nullptr;               // after it was raised, before the result shows
        engine::RectTransform* parent = nullptr; // null: over the page
        bool isToRemodel = false;                // the result leads on to that
        Action toRemodel = nullptr;
    };
    static void create(TexManager* texMngr, std::shared_ptr<UserData::BaseWithLvData> data, Options options);
    static void create(TexManager* texMngr, std::shared_ptr<TgtData> tgtData, Options options);

    using BodyBase::setup;
    void setup(TexManager* texMngr, std::shared_ptr<TgtData> tgtData, const Options& options);
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void submit();
    void raised(int srcLv, int64_t srcRes, const std::vector<base::Hash>& srcPsvSkills);
    void finish(int srcLv, int64_t srcRes, const std::vector<base::Hash>& srcPsvSkills);
    engine::RectTransform* place() const;

    engine::Ref<ParamView> prmViewTmpl_;
    engine::Ref<engine::RectTransform> prmViewRoot_;
    engine::Ref<UI::CountUpButton> nextLvUBtn_, nextLvDBtn_;
    engine::Ref<LevelLabel> nextLvLbl_;
    engine::Ref<::UI::NumericText::Root> reqResLbl_, haveResLbl_;
    engine::Colour resColNormal_ = engine::Colour::white(), resColInvalid_{1, 0, 0, 1};
    engine::Ref<ResourceIcon::Handler> resIcon_;
    engine::Ref<::UI::UIButtonEx> closeBtn_, submitBtn_;
    std::vector<engine::Ref<engine::Object>> submitIcon_; // of characters, of armaments
    engine::Ref<engine::Object> maxLvRoot_, nonMaxLvRoot_;
    engine::Ref<Effect::Strengthen> lvUpTmpl_; // may be missing

    engine::Ref<ParamView> prmView_;
    int nextLv_ = 0;
    std::shared_ptr<TgtData> tgt_;
    TexManager* texMngr_ = nullptr;
    Options options_;
    engine::Ref<engine::RectTransform> parent_;
    bool isSubmitted_ = false;
    engine::Ref<Effect::Strengthen> effect_;
    engine::Serial running_;
};

}
