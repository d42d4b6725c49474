/*
 * Runs text templates, data assets and scenes through the whole path: text is parsed, packed into
 * bundle bytes, loaded as live objects, then copied, unloaded or closed. The components declared
 * here describe their fields in fields() and count the calls they get, which lets the tests check
 * when references are filled and when a component starts. Templates made directly by a
 * TemplateReader collect their faults as text, and need a World and a MakingTemplates scope around
 * them. The last test builds a tree from a component's fields alone and reads that back.
 */
#include "engine/files/Bundle.h"
#include "base/MsgPack.h"
#include "engine/RectTransform.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "engine/files/BundleFile.h"
#include "engine/files/Files.h"
#include "engine/files/Template.h"
#include "engine/files/TemplateMaker.h"
#include "engine/files/TextForm.h"
#include <filesystem>
#include <gtest/gtest.h>
#include <unistd.h>

using namespace engine;
using base::Value;

namespace Sample {

enum class Mood { Calm, Angry };
ENUM_NAMES(Mood, {"Calm", 0}, {"Angry", 1})

struct Page {
    std::string text;
    Ref<Transform> picture;
    void fields(Fields& f) {
        f("text", text);
        f("picture", picture);
    }
};

// It has a field of each kind the templates below set: number, enum, colour, references to an
// object, a component and an asset, and a list of structs. The counters are left out of fields(),
// so no template can set them.
class Window : public Component {
public:
    float speed_ = 1;
    Mood mood_ = Mood::Calm;
    Colour colour_;
    Ref<Object> panel_;
    Ref<Window> next_;
    Ref<TextAsset> note_;
    std::vector<Page> pages_;
    int loads = 0, creations = 0;

    void fields(Fields& f) override {
        f("speed_", speed_);
        f("mood_", mood_);
        f("colour_", colour_);
        f("panel_", panel_);
        f("next_", next_);
        f("note_", note_);
        f("pages_", pages_);
    }
    // A call counts only if panel_ is already there, so loads == 1 also proves that references are
    // filled in before loaded() runs.
    void loaded() override { loads += panel_ != nullptr; }
    void created() override { creations++; }
};
COMPONENT(Window)

}

namespace {}

namespace Sample {

// Its count is worked out in loaded() from points_, so a right count shows that the fields were
// read first.
class Route : public DataAsset {
public:
    std::vector<Vector3> points_;
    Ref<Route> next_;
    size_t count = 0;
    void fields(Fields& f) override {
        f("points_", points_);
        f("next_", next_);
    }
    void loaded() override { count = points_.size(); }
};
DATA_ASSET(Route)

}

namespace {

// Goes the same way as a shipped template: text to tree, tree to MsgPack bytes, which the bundle
// stores as the entry's content.
base::Bytes packed(std::string_view text) { return MsgPack::JsonTablePacker::Pack(TextForm::read(text).toValue()); }

// References are paths from the root object, such as Panel/Inner, but a bare name like Inner also
// finds an object further down. notes/one names an entry of the bundle without its ending.
constexpr const char* WindowText = R"(
Window  size=(640, 860)  anchor=(0.5, 1)  position=(0, -10)
    @Sample.Window
        speed_ = 2
        mood_ = Angry
        colour_ = #ff0000
        panel_ = Panel
        next_ = Panel/Inner
        note_ = notes/one
        pages_ = [{text = "First", picture = Inner}, {text = "Second"}]
    Panel  margin=(10, 20, 30, 40)
        Inner  size=(10, 10)  active=false
            @Sample.Window
                enabled = false
)";

}

TEST(Bundle, MakesTemplatesThatCopiesComeFrom) {
    World world;
    base::Bytes window = packed(WindowText);
    auto bundle = Bundle::open(BundleFile::write(
        "pages", {{"Pages/Window.template", "template", window}, {"notes/one.txt", "text", base::bytesOf("hello")}}));
    ASSERT_TRUE(bundle);
    // Asking for a component type gives the component on the template's root; case and the ending
    // .template don't matter in the name.
    Ref<Sample::Window> original = bundle->load<Sample::Window>("pages/window");
    ASSERT_TRUE(original);
    EXPECT_EQ(bundle->load<Object>("Pages/Window.template"), original->object()) << "made once";
    EXPECT_TRUE(original->object()->isTemplate());
    // A template gets loaded() but not created(); that call comes for the copy made by
    // instantiate().
    EXPECT_EQ(original->loads, 1);
    EXPECT_EQ(original->creations, 0);

    Object* parent = Object::createRect("Parent");
    parent->rect()->setSize({720, 1280});
    Ref<Sample::Window> copy = instantiate(original, parent->transform());
    EXPECT_EQ(copy->creations, 1);
    EXPECT_EQ(copy->speed_, 2);
    EXPECT_EQ(copy->mood_, Sample::Mood::Angry);
    EXPECT_EQ(copy->colour_, Colour(1, 0, 0, 1));
    // The margins come off the parent's 640 by 860: 640 - 10 - 30 = 600 and 860 - 20 - 40 = 800.
    // The size of the new parent, 720 by 1280, plays no part, as the window's anchor is a point.
    EXPECT_EQ(copy->panel_->rect()->size(), Vector2(600, 800));
    // References inside the template must lead to the copy's own parts afterwards, not back into
    // the original.
    EXPECT_EQ(copy->panel_->parent(), copy->object());
    EXPECT_FALSE(copy->next_->isEnabled());
    // Inner is inactive and its component disabled, so created() has to wait.
    EXPECT_EQ(copy->next_->creations, 0);
    EXPECT_EQ(copy->note_->text(), "hello");
    ASSERT_EQ(copy->pages_.size(), 2u);
    EXPECT_EQ(copy->pages_[0].picture->name(), "Inner");

    size_t objects = world.counts().objects;
    Bundle::unloadUnused();
    EXPECT_EQ(world.counts().objects, objects) << "we refer to the template";
    // This was the last reference held here to the template. With it gone, unloading takes three
    // objects: Window, Panel and Inner.
    original = nullptr;
    Bundle::unloadUnused();
    EXPECT_EQ(world.counts().objects, objects - 3);
    EXPECT_TRUE(copy->note_) << "the copy refers to it";
    // Closing with false ends the bundle but leaves what was loaded from it, so the note outlives
    // it; the background test below closes with true.
    bundle->close(false);
    EXPECT_FALSE(bundle);
    EXPECT_TRUE(copy->note_);
    destroyNow(copy->object());
}

TEST(Bundle, SharesDataAssets) {
    World world;
    auto bundle = Bundle::open(BundleFile::write(
        "routes", {{"a.asset", "data", packed("@Sample.Route\n    points_ = [(1, 2, 3), (4, 5, 6)]\n    next_ = b\n")},
                   {"b.asset", "data", packed("@Sample.Route")}}));
    Ref<Sample::Route> route = bundle->load<Sample::Route>("a");
    ASSERT_TRUE(route);
    EXPECT_EQ(route->name(), "a");
    EXPECT_EQ(route->count, 2u);
    // The reference b inside a and a separate load of b must give the same asset, not two equal
    // ones.
    EXPECT_EQ(route->next_, bundle->load<Sample::Route>("b"));
}

TEST(Bundle, TellsWhatTemplatesGetWrong) {
    World world;
    // Makes an object from text and returns the faults joined into one string. The lookup answers
    // nullptr to everything, so each asset or template that a text names is missing. The object is
    // destroyed before the scope of MakingTemplates ends.
    auto read = [](const char* text) {
        std::string faults;
        World::MakingTemplates making;
        Object* made = TemplateReader([](auto&, auto&) { return nullptr; },
                                      [&](const std::string& place, const std::string& what) {
                                          faults += place + ": " + what + "\n";
                                      })
                           .read(TextForm::read(text).toValue());
        destroyNow(made);
        return faults;
    };
    // Even a good text has this one fault here, because no bundle stands behind the lookup. Its
    // exact match shows that nothing else in the text is complained about.
    EXPECT_EQ(read(WindowText), "Window Sample.Window note_: \"notes/one\" names no TextAsset\n");
    // Each fault is only a part of the message to look for, either the place, the reason or both.
    for (auto [text, fault] : {
             std::pair{"A\n    @Nobody", "A Nobody: there is no such component"},
             {"A\n    B\n        @Sample.Window  sped_=1", "A/B Sample.Window: has no field \"sped_\""},
             {"A\n    @Sample.Window  speed_=fast", "speed_: wants a number, not \"fast\""},
             {"A\n    @Sample.Window  mood_=Happy", "one of its names"},
             {"A\n    @Sample.Window  pages_=[{txt = 1}]", "pages_.0: has no field \"txt\""},
             {"A\n    colour = 1", "A colour: an object has no such field"},
             {"A  size=big", "A size"},
             {"A  layer=Nowhere", "A layer"},
             {"A  template=none", "no template \"none\""},
         })
        EXPECT_NE(read(text).find(fault), std::string::npos) << text << ": " << read(text);
}

TEST(Bundle, SaysOnlyWhatIsDifferentInACopy) {
    World world;
    World::MakingTemplates making;
    std::string faults;
    Object* button = nullptr;
    const auto read = [&](const char* text) {
        // The lambda holds button by reference: it is still null while the button itself is read,
        // and from then on every template name gives the button.
        return TemplateReader([&](auto&, auto&) { return button; },
                              [&](const std::string& place, const std::string& what) { faults += place + what; })
            .read(TextForm::read(text).toValue());
    };
    button = read("Button  size=(300, 80)\n    Label\n        @Sample.Window  speed_=3  mood_=Angry\n    Icon\n");
    Object* menu = read(R"(
Menu  size=(400, 400)
    First  template=pieces/Button  position=(0, 50)
        Label
            @Sample.Window  speed_=5
        New
        New
)");
    EXPECT_EQ(faults, "");
    Object* first = menu->findPath("First");
    // Label and Icon come from the template and the two New are added, which makes four. A child
    // whose name is in the template changes that child; names that are not there add one each,
    // even when they repeat.
    EXPECT_EQ(first->transform()->children().size(), 4u) << "the label is the one that was there";
    EXPECT_EQ(first->findPath("Label")->get<Sample::Window>()->speed_, 5);
    // Only speed_ is given in the menu, so mood_ keeps the template's value, and the component is
    // changed in place instead of added again.
    EXPECT_EQ(first->findPath("Label")->get<Sample::Window>()->mood_, Sample::Mood::Angry);
    EXPECT_EQ(first->findPath("Label")->getAll<Sample::Window>().size(), 1u);
    EXPECT_EQ(first->findPath("New")->layer(), Layers::named("UI")) << "so that a camera of pages draws it";

    // The Menu is a copy of the button and so has a Label already. A template of its own for that
    // Label can't be put in its place, and the reader asks for another name.
    Object* twice = read("Menu  template=x\n    Label  template=y\n");
    EXPECT_NE(faults.find("another name"), std::string::npos);
    for (Object* each : {button, menu, twice}) destroyNow(each);
}

TEST(Bundle, MakesScenesOfSeveralRoots) {
    std::string file = std::filesystem::temp_directory_path() / "corvanthe-packaged-test";
    base::Bytes scene = packed(R"(
Scene
    First
        @Sample.Window
            panel_ = Second
            next_ = Second/Below
    Second  active=false
        Below  position=(1, 2, 3)
            @Sample.Window
)");
    Files::write(file, BundleFile::write("packaged", {{"scenes/town.scene", "scene", scene}}));
    World world;
    Resources::open(file);
    // The entry scenes/town.scene is found by its bare name, in either case.
    EXPECT_TRUE(World::hasScene("Town"));
    // Loading is only noted here; the old scene stays until frame() has run.
    World::loadScene("town");
    EXPECT_EQ(Object::find("First"), nullptr) << "not before the frame ends";
    world.frame();
    ASSERT_TRUE(Object::find("First"));
    auto* window = Object::find("First")->get<Sample::Window>();
    EXPECT_EQ(window->creations, 1);
    // panel_ leads from one root to another, which is inactive and comes later in the text. The
    // count of 1 shows that all roots exist before references are filled and loaded() is called.
    EXPECT_EQ(window->loads, 1);
    ASSERT_TRUE(window->next_);
    EXPECT_EQ(window->next_->creations, 0) << "inactive";
    EXPECT_EQ(window->next_->transform()->localPosition(), Vector3(1, 2, 3));
    Files::remove(file);
}

TEST(Bundle, LoadsInTheBackground) {
    World world;
    auto bundle =
        Bundle::open(BundleFile::write("x", {{"a.txt", "text", base::bytesOf("one")}, {"b.txt", "text", {}}}));
    // The names a and a.txt mean the same entry, so two loads under way at once must share one
    // asset. c doesn't exist: its load still finishes, with an empty result.
    auto first = bundle->loadAsync("a", typeid(TextAsset)), again = bundle->loadAsync("a.txt", typeid(TextAsset)),
         none = bundle->loadAsync("c");
    EXPECT_FALSE(first->isDone());
    // Waits up to 10,000 times a millisecond, about ten seconds, and runs frames in between so
    // that the loads can be completed.
    for (int i = 0; i < 10'000 && !(first->isDone() && again->isDone() && none->isDone()); i++) {
        usleep(1000);
        world.frame();
    }
    ASSERT_TRUE(first->result());
    EXPECT_EQ(first->result(), again->result());
    EXPECT_FALSE(none->result());
    EXPECT_EQ(bundle->loadAll().size(), 2u);
    // Closing with true destroys the loaded assets as well, so the finished load loses its result.
    bundle->close(true);
    EXPECT_FALSE(first->result());
}

namespace Sample {

class Row : public Component {
public:
    Ref<Object> icon_;
    // Does nothing; what matters is its entry in fields(), which names the clip Spin as its caller
    // and so asks for an Animator beside the Row.
    void spun() {}
    void fields(Fields& f) override {
        f("icon_", icon_);
        f.operation<&Row::spun>("spun", this, "Spin(spun)");
    }
};
COMPONENT(Row)

class Board : public Component {
public:
    Ref<Transform> top_;
    Ref<Row> first_;
    std::vector<Ref<Row>> rows_;
    std::vector<Page> pages_;
    Ref<Board> next_;
    Ref<Row> rowPrefab_, found_;
    Ref<Animator> pulse_, anim_;
    Ref<TextAsset> note_;
    float speed_ = 3;
    void begun() {}
    void fields(Fields& f) override {
        f("top_", top_);
        f("first_", first_);
        // The third argument tells the maker how many elements to make; 0, as for found_ below,
        // tells it to leave the reference empty.
        f("rows_", rows_, 3);
        f("pages_", pages_);
        f("next_", next_);
        f("rowPrefab_", rowPrefab_);
        f("found_", found_, 0);
        f("pulse_", pulse_, "Idle*");
        // The name in brackets is the operation that a clip calls, so this Animator has to sit on
        // the Board's own object, where begun is registered.
        f("anim_", anim_, "Begin?: Main(begun)");
        f.operation<&Board::begun>("begun", this);
        f("note_", note_);
        f("speed_", speed_);
    }
};
COMPONENT(Board)

}

TEST(TemplateMaker, GivesEveryReferenceWhatItWants) {
    World world;
    TextForm::Theme theme;
    // The maker has nothing but the registered fields of Sample.Board to go by, and returns a tree
    // of the same shape as a parsed text, which the reader then turns into objects.
    Value tree = TemplateMaker(theme).make("Board", "Sample.Board");
    std::string faults;
    World::MakingTemplates making;
    Ref<AnimatorController> controller = new AnimatorController();
    // Each asset that the tree names gets this one controller, which is enough for the Animators
    // to have one.
    Object* made = TemplateReader([&](auto&, auto&) { return controller.get(); },
                                  [&](const std::string& place, const std::string& what) {
                                      if (what != "there is no such component") // widgets come with the screen
                                          faults += place + ": " + what + "\n";
                                  })
                       .read(tree);
    EXPECT_EQ(faults, "");
    auto* board = made->get<Sample::Board>();
    ASSERT_TRUE(board);
    EXPECT_EQ(board->top_->name(), "top");
    EXPECT_EQ(board->first_->icon_->parent(), board->first_->object());
    ASSERT_EQ(board->rows_.size(), 3u);
    // Three references to a single Row would also fill the list, so the first and the last are
    // compared.
    EXPECT_NE(board->rows_[0], board->rows_[2]);
    EXPECT_TRUE(board->rows_[2]->icon_);
    EXPECT_TRUE(board->pages_.at(0).picture);
    // A Board that made a Board for next_ would need another one inside that, without end.
    EXPECT_FALSE(board->next_) << "it would go on for ever";
    EXPECT_FALSE(board->found_) << "its code finds it";
    EXPECT_FALSE(board->rowPrefab_->object()->parent()->isActive()) << "nobody sees the original of the copies";
    EXPECT_TRUE(board->anim_->controller());
    EXPECT_EQ(board->anim_->object(), board->object()) << "or nobody would hear its clips";
    EXPECT_EQ(board->pulse_->name(), "pulse");
    EXPECT_TRUE(board->rows_[0]->get<Animator>()) << "its code waits for a call, though it has no field";
    // The default from the class survives, since the maker's tree must not set plain values to
    // zero.
    EXPECT_EQ(board->speed_, 3);
    destroyNow(made);
    destroyNow(controller);
}
