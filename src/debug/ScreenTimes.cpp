#include "debug/ScreenTimes.h"
#include "assets/SceneResources.h"
#include "base/Log.h"
#include "engine/Routine.h"
#include "engine/widgets/Text.h"
#include "ui/pages/FramePageController.h"
#include "ui/pages/PageRoot.h"
#include "ui/pages/PageTypes.h"
#include "ui/pages/SubPage.h"
#include "ui/windows/FullscreenWindow.h"
#include "ui/windows/SimpleWindow.h"
#include <chrono>

namespace Debug {

using engine::Object;
using engine::Ref;

COMPONENT(ScreenTimes)

void ScreenTimes::fields(engine::Fields& f) { f("report_", report_); }
void ScreenTimes::started() { start(openAll()); }

static double now() {
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

static void tell(const std::string& name, double begin) {
    base::log("screen " + name + " " + std::to_string(now() - begin));
}

static bool isScreen(const Object& prefab) {
    return prefab.get<Common::PageLayout::SubPageBase>() || prefab.get<Common::FullscreenWindow::BodyBase>() ||
           prefab.get<Sub::UI::SimpleWindow::BodyBase>();
}

engine::Routine ScreenTimes::openAll() {
    while (!Pages::FramePageController::IsActive()) co_await engine::nextFrame();
    co_await engine::seconds(3); // the first page is there

    Ref<Pages::PageBase> frame = Pages::PageRoot::AllPageRoots().front()->ChildPages().front();
    for (int type = int(Pages::PageType::HomeTop_MainPage); type < Pages::pageCount(); type++) {
        if (type == int(Pages::PageType::Recycle_MainPage)) continue; // nothing leads there, and nobody has drawn it
        const double begin = now();
        frame->trans(Pages::PageType(type), false);
        co_await engine::endOfFrame();
        tell(Pages::prefabNameOf(Pages::PageType(type)), begin);
        co_await engine::seconds(0.5);
    }
    const auto all = SceneResources::loadAll("pageAssets");
    for (const auto& asset : all.value_or(IO::AssetList())) {
        auto* prefab = dynamic_cast<Object*>(asset.get());
        if (!prefab || !isScreen(*prefab)) continue;
        co_await engine::nextFrame();
        const double begin = now();
        Ref<Object> screen = engine::instantiate(prefab, Pages::FramePageController::WindowRoot());
        co_await engine::endOfFrame();
        tell(prefab->name(), begin);
        if (screen) engine::destroyNow(screen);
    }
    report_->setText("All screens were open");
}

}
