/*
 * Times one frame of a scrolling list of 100,000 rows, in the engine and in Dear ImGui, and then
 * the engine's list alone with 100 rows. Ours builds the canvas, the list and the row template
 * once, and its step moves the list and runs a world frame. Immediate describes its window anew in
 * each step and lets the clipper pick the rows in view.
 */
#include "benches/Bench.h"
#include "benches/ImmediateGui.h"
#include "engine/World.h"
#include "engine/files/Bundle.h"
#include "engine/machine/Screen.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Text.h"
#include "launcher/LocalServer.h"
#include "tests/tools/TestParameters.h"
#include "ui/lists/ScrollHolder.h"

// A frame in which a list of rows scrolls: a plate, a picture and two texts in each.
static constexpr int many = 100'000, few = 100;
// At 17 a frame a row of 120 passes in about seven frames. The height counts for ImGui only; the
// engine's rows are made from the prefab.
static constexpr float rowHeight = 120, speed = 17;

namespace {

namespace Lists = Common::PageLayout::BaseHolders;

struct Line : Lists::ElemInfo {
    explicit Line(int number) : title("Row " + std::to_string(number)) {}
    std::string title;
};

class Row : public Lists::Elem<Line> {
protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Lists::Entry& info) override {
        Elem::reset(parent, info);
        for (auto* text : object()->getAllInChildren<engine::Text>(true)) text->setText(Info()->title);
    }
};

struct List : Lists::ScrollHolder<Line> {
    std::string SaveName() const override { return ""; }
    Lists::ScrollbarBase* Scrollbar() const override { return nullptr; }
    // Jumps back to the bottom when it passes the top, so it can roll without end. The excess is
    // dropped: with a top of 1000, 995 becomes 1012 and then RangeBottom().
    void roll() {
        const auto& range = rangeMovable_->Range();
        rangeMovable_->pos += speed;
        if (rangeMovable_->pos > range.RangeTop()) rangeMovable_->pos = range.RangeBottom();
        refreshShowElem();
    }
};

struct Ours {
    // The first member, so it outlives the others and still exists when the destructor destroys
    // the template.
    engine::World world;
    engine::Ref<engine::Object> original;
    List* list = nullptr;

    explicit Ours(int rows) {
        useTestParameters();
        engine::Screen::setResolution(720, 1280);
        engine::Resources::open(LocalServer::world() / "packaged.bundle");
        engine::Object* canvas = engine::Object::createRect("Canvas");
        canvas->add<engine::Canvas>();
        engine::Object* object = engine::Object::createRect("List", canvas->transform());
        object->rect()->setSizeDelta({700, 1200});
        list = object->add<List>();
        {
            // The block ends this guard before the rows are pushed, so it covers the template
            // alone.
            engine::World::MakingTemplates making;
            original = engine::instantiate(engine::Resources::load<engine::Object>("pieces/Row"));
            list->setupCore({.elementPrefab = original->add<Row>()});
        }
        for (int i = 0; i < rows; ++i) list->pushBack(std::make_shared<Line>(i));
        // A few steps ahead, so that the costs of the first frames stay out of the measurement.
        for (int i = 0; i < 10; ++i) step();
    }
    ~Ours() { engine::destroyNow(original); }
    void step() {
        list->roll();
        world.frame();
    }
};

// The same with its list clipper.
struct Immediate : ImmediateGui {
    float place = 0;

    void step() {
        ImGui::NewFrame();
        ImGui::SetNextWindowPos({10, 40});
        ImGui::SetNextWindowSize({700, 1200});
        ImGui::Begin("List", nullptr, ImGuiWindowFlags_NoDecoration);
        ImGui::SetScrollY(place += speed);
        ImDrawList& draw = *ImGui::GetWindowDrawList();
        ImGuiListClipper clipper;
        // Given the height, the clipper needn't measure a row first, but each row must then
        // advance by exactly rowHeight.
        clipper.Begin(many, rowHeight);
        while (clipper.Step())
            for (int i = clipper.DisplayStart; i < clipper.DisplayEnd; ++i) {
                const ImVec2 at = ImGui::GetCursorScreenPos();
                const std::string title = "Row " + std::to_string(i);
                draw.AddRectFilled(at, {at.x + 632, at.y + 108}, IM_COL32(30, 42, 71, 255), 8);
                draw.AddImage(ImGui::GetIO().Fonts->TexID, {at.x + 26, at.y + 18}, {at.x + 98, at.y + 90});
                draw.AddText(nullptr, 28, {at.x + 116, at.y + 12}, IM_COL32_WHITE, title.c_str());
                draw.AddText(nullptr, 22, {at.x + 116, at.y + 58}, IM_COL32_WHITE, title.c_str());
                // Drawing into the list doesn't move the cursor; this does. ImGui adds the spacing
                // itself, so with a spacing of 4 the item is 116 high.
                ImGui::Dummy({632, rowHeight - ImGui::GetStyle().ItemSpacing.y});
            }
        ImGui::End();
        ImGui::Render();
        bench::keep(ImGui::GetDrawData()->TotalVtxCount);
    }
};

}

BENCH(lists) {
    Immediate immediate;
    {
        // The block ends this world before the next one is made.
        Ours ours(many);
        bench::compare("lists", [&] { ours.step(); }, {{"imgui", [&] { immediate.step(); }}});
    }
    Ours ours(few);
    bench::measure("lists-100-rows", [&] { ours.step(); });
}
