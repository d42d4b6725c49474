// Three buttons feed three streams in every frame; the line above shows what throttling leaves of them.
#include "base/Format.h"
#include "core/ComponentEx.h"
#include "core/DefaultGUI.h"
#include "engine/Random.h"
#include "engine/widgets/Gui.h"
#include <array>

namespace Sandbox {

class RxStreamTest : public ComponentEx {
public:
    static constexpr int BUTTON_MAX = 3;

    void created() override {
        std::vector<engine::Stream<int>> calmed;
        for (const auto& subject : indexSubject_) calmed.push_back(subject.stream().throttleFirstFrames(60).distinct());
        engine::combineLatest(calmed).debounce(0.1).bindTo(*this).subscribe(
            [this, count = 0](const std::vector<int>& latest) mutable {
                status_ = base::format("{0}:{1}-{2}-{3}", ++count, latest[0], latest[1], latest[2]);
            });
        for (const auto& subject : indexSubject_) subject.next(drawName());
    }

    void eachUpdate() override {
        for (int i = 0; i < BUTTON_MAX; ++i) indexSubject_[i].next(msgIndexes_[i]);
    }

    void immediateGui() override {
        using engine::Gui;
        Diagnostics::DefaultGUI::noticeUpdateVariableScreenByOnGUI();
        Gui::beginArea({4, 0, 256, 512});
        Gui::label("msg:" + status_);
        for (int& index : msgIndexes_)
            if (Gui::button(buttonNames_g[index], {Gui::minHeight(48)})) index = drawName();
        Gui::endArea();
    }

private:
    static constexpr const char* buttonNames_g[] = {"りんご",       "みかん",     "バナナ", "メロン",
                                                    "すいか",       "さくらんぼ", "キゥイ", "パパイヤ",
                                                    "パイナップル", "びわ",       "ざくろ"};
    static int drawName() { return engine::Random::range(0, int(std::size(buttonNames_g)) - 1); } // never the last

    std::string status_;
    std::array<int, BUTTON_MAX> msgIndexes_{};
    std::array<engine::Subject<int>, BUTTON_MAX> indexSubject_;
};

}

COMPONENT(Sandbox::RxStreamTest)
