/*
 * Builds a page, 720 units wide, that shows each kind of widget at work, and reports what they
 * hear. All widgets are made once, in created; their callbacks go through tell, which keeps the
 * latest lines in the report panel. Three cameras draw two models into textures that lie on the
 * page like pictures. After that each update only turns one model and measures the distance of two
 * fingers, while the immediate GUI draws its own area below the cameras.
 */
#include "debug/Gallery.h"
#include "engine/Time.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/ImageFilter.h"
#include "engine/drawing/Renderer.h"
#include "engine/machine/Screen.h"
#include "engine/widgets/EventSystem.h"
#include "engine/widgets/Gui.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/InputField.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/ScrollRect.h"
#include "engine/widgets/Text.h"
#include <cmath>

namespace Debug {

COMPONENT(Gallery)

using namespace engine;

namespace {

constexpr Colour INK{0.93f, 0.96f, 1, 1}, PANEL{0.1f, 0.16f, 0.27f, 1}, BUTTON{0.14f, 0.32f, 0.56f, 1},
    ACCENT{1, 0.54f, 0.24f, 1};

// Tells the gallery about what no widget tells by itself.
class Pad : public Component,
            public PointerEnterHandler,
            public PointerExitHandler,
            public BeginDragHandler,
            public DragHandler,
            public EndDragHandler,
            public ScrollHandler {
public:
    // Has to be set before the first event, since calling an empty std::function throws. created
    // does so right after adding the pad.
    std::function<void(std::string)> tell;

    void pointerEnter(PointerEvent& e) override {
        // The unscaled time goes on even when the game's time is slowed or stopped.
        tell("entered by " + std::to_string(e.id)), since_ = Time::unscaledTime();
    }
    void pointerExit(PointerEvent& e) override {
        tell("left by " + std::to_string(e.id));
        // Told on leaving, not while the pointer rests: it must have stayed for more than half a
        // second without a drag. A further pointer that enters starts the time again, as there is
        // one since_ for all.
        if (!moved_ && Time::unscaledTime() - since_ > 0.5) tell("held");
        moved_ = false;
    }
    void beginDrag(PointerEvent&) override { moved_ = true; }
    void drag(PointerEvent&) override {}
    void endDrag(PointerEvent& e) override {
        // The whole way since the press, not the last step: from 100, 200 to 130, 180 it tells
        // "30, -20".
        Vector2 way = e.position - e.pressPosition;
        tell("dragged " + std::to_string(int(std::lround(way.x))) + ", " + std::to_string(int(std::lround(way.y))));
    }
    void scroll(PointerEvent& e) override { tell("wheel " + std::to_string(int(std::lround(e.scroll.y)))); }

private:
    double since_ = 0;
    bool moved_ = false;
};
COMPONENT(Pad)

// A child with its upper left corner at (x, y), counted from the upper left of its parent.
template <class T>
T* make(const char* name, Transform* parent, Rect place) {
    Object* object = Object::createRect(name, parent);
    RectTransform* rect = object->rect();
    // Both anchors and the pivot are the upper left corner, so the size delta is the size itself
    // and the position is that of the corner.
    rect->setAnchors({0, 1}, {0, 1});
    rect->setPivot({0, 1});
    rect->setSizeDelta(place.size());
    // Places count downwards, while the anchored position counts upwards: a y of 80 becomes -80.
    rect->setAnchoredPosition({place.x, -place.y});
    return object->add<T>();
}

Text* label(const char* name, Transform* parent, Rect place, const std::string& text, int size = 24,
            TextAlignment alignment = TextAlignment::MiddleCentre) {
    Text* made = make<Text>(name, parent, place);
    made->setText(text);
    made->setFontSize(size);
    made->setAlignment(alignment);
    made->setColour(INK);
    // Labels lie on top of buttons and other widgets and would otherwise catch the presses meant
    // for them.
    made->setTakesHits(false);
    return made;
}

Image* box(const char* name, Transform* parent, Rect place, Colour colour) {
    Image* made = make<Image>(name, parent, place);
    made->setColour(colour);
    return made;
}

template <class T>
T* pressed(const char* name, Transform* parent, Rect place, const std::string& text) {
    // The widget is added to the same object as its box, which gives it a picture to be hit.
    // Slider and field pass an empty text, as they bring their own contents.
    T* made = box(name, parent, place, BUTTON)->object()->template add<T>();
    if (!text.empty()) label("Label", made->transform(), {0, 0, place.width, place.height}, text);
    return made;
}

// A soft ring, so that slicing, tiling and filling can be seen.
Sprite* ring() {
    Picture picture(64, 64);
    for (int y = 0; y < 64; ++y)
        for (int x = 0; x < 64; ++x) {
            // The distance to a square that reaches 12 pixels from the centre, which gives a
            // square with round corners. In the middle of the left edge it is 31.5 - 12 = 19.5, in
            // the corner of the picture about 27.6.
            float far = std::hypot(std::max(0.f, std::abs(float(x) - 31.5f) - 12),
                                   std::max(0.f, std::abs(float(y) - 31.5f) - 12));
            uint8_t* t = picture.at(x, y);
            // White from 15 to 20, grey within, which makes the rim five pixels wide.
            bool edge = far > 15;
            t[0] = t[1] = t[2] = edge ? 255 : 110;
            // Fades out over the last pixel: 19.5 gives an alpha of 0.5, stored as 127, and from
            // 20 on nothing is seen.
            t[3] = uint8_t(std::clamp(20 - far, 0.f, 1.f) * 255);
        }
    // The borders of 22 cover the round corners, which take up 19.5 pixels, and leave a plain
    // middle of 20 that can be stretched or repeated.
    return new Sprite(new Texture2D(picture, "ring"), {0, 0, 64, 64}, {0.5f, 0.5f}, 100, {22, 22, 22, 22});
}

}

void Gallery::tell(const std::string& what) {
    // The newest line comes first and the sixth drops off the end.
    lines_.insert(lines_.begin(), what);
    if (lines_.size() > 5) lines_.pop_back();
    std::string all;
    for (const std::string& line : lines_) all += line + "\n";
    // Lines told before the panel exists are kept and appear with the next one.
    if (report_) report_->setText(all);
}

void Gallery::created() {
    // Widgets get no input without an event system. One that is already there is used as it is.
    if (!EventSystem::current()) {
        Object* events = Object::create("EventSystem");
        events->add<EventSystem>();
        events->add<MouseInputModule>();
        events->add<TouchInputModule>();
    }
    Object* page = Object::createRect("Page");
    page->add<Canvas>();
    Transform* top = page->transform();
    box("Back", top, {0, 0, 720, 1280}, {0.05f, 0.08f, 0.14f, 1});
    // The widgets keep copies of this callback, and whileAlive ties it to the life of this
    // component.
    auto say = whileAlive(*this, [this](const std::string& what) { tell(what); });

    // Texts.
    label("Title", top, {20, 12, 680, 60}, "Gallery <color=#ff8a3d>of</color> <b>all</b> <i>widgets</i>", 40);
    Text* long_ = label("Long", top, {20, 80, 330, 130},
                        "A text that wraps at blanks, <size=32>grows</size> and has <color=yellow>colours</color>.", 22,
                        TextAlignment::UpperLeft);
    long_->setLineSpacing(0.95f);
    label("Japanese", top, {370, 80, 330, 130}, "日本語の文はどこでも改行できます。【攻撃力】★★★ 漢字とカナ、ｱｲｳ。", 22,
          TextAlignment::UpperLeft);
    box("ReportPanel", top, {20, 215, 330, 165}, PANEL);
    report_ = label("Report", top, {30, 220, 310, 155}, "", 20, TextAlignment::UpperLeft);
    fingers_ = label("Fingers", top, {370, 1235, 330, 30}, "", 20, TextAlignment::MiddleLeft);

    // What is pressed.
    pressed<Button>("Press", top, {370, 215, 160, 60}, "Press me")->onClick.add([this, say] {
        say("pressed " + std::to_string(++pressed_));
    });
    Button* off = pressed<Button>("Disabled", top, {540, 215, 160, 60}, "Disabled");
    off->setInteractable(false);
    // Should stay silent. The handler is there so that a press that gets through shows in the
    // report.
    off->onClick.add([say] { say("the disabled one was pressed"); });
    Toggle* toggle = pressed<Toggle>("Toggle", top, {370, 285, 160, 60}, "Toggle");
    toggle->onChanged.add([say](bool on) { say(on ? "on" : "off"); });
    Image* group = box("Group", top, {540, 285, 160, 60}, PANEL);
    // The alpha is set on the group alone, and the button inside fades with it.
    group->object()->add<CanvasGroup>()->setAlpha(0.45f);
    pressed<Button>("InGroup", group->transform(), {5, 5, 150, 50}, "In a group")->onClick.add([say] {
        say("pressed in the group");
    });

    Slider* slider = pressed<Slider>("Slider", top, {370, 358, 330, 24}, "");
    Image* fill = box("Fill", slider->transform(), {0, 0, 330, 24}, ACCENT);
    // The fill covers the whole slider and would keep presses from reaching it.
    fill->setTakesHits(false);
    fill->setType(ImageType::Filled);
    // Matches a slider that begins at the lower end of its range.
    fill->setFillAmount(0);
    slider->setParts(fill->rectTransform(), nullptr);
    slider->setRange(0, 10);
    // Only the eleven values from 0 to 10 occur, so the cast to int below cuts nothing off.
    slider->setWholeNumbers(true);
    slider->onChanged.add([say](float value) { say("slider " + std::to_string(int(value))); });

    InputField* field = pressed<InputField>("Field", top, {20, 395, 330, 50}, "");
    // A light field in place of the blue of buttons; the typed text is therefore darkened from the
    // pale colour that label gives.
    field->targetGraphic()->setColour({0.9f, 0.93f, 1, 1});
    Text* typed = label("Typed", field->transform(), {10, 5, 310, 40}, "", 24, TextAlignment::MiddleLeft);
    typed->setColour({0.05f, 0.08f, 0.15f, 1});
    field->setTextComponent(typed);
    field->setCharacterLimit(12);
    field->onChanged.add([say](const std::string& text) { say("typed " + text); });

    // A list that scrolls, clipped by its view.
    Image* view = box("List", top, {370, 395, 330, 200}, PANEL);
    view->object()->add<Mask>();
    RectTransform* content = Object::createRect("Content", view->transform())->rect();
    // The anchors span the width of the view, so a size delta of 0 in x means just as wide as the
    // view. The height of 12 * 60 = 720 against 200 leaves 520 to scroll.
    content->setAnchors({0, 1}, {1, 1});
    content->setPivot({0, 1});
    content->setSizeDelta({0, 60 * 12});
    content->setAnchoredPosition({0, 0});
    for (int i = 0; i < 12; ++i) {
        std::string text = "Row " + std::to_string(i + 1);
        // Rows are 60 apart and 52 high, so the third runs from 124 to 176 with 4 free above and
        // below. They take no hits, which leaves drags to the list behind them.
        box("Row", content, {5, float(i) * 60 + 4, 320, 52}, i % 2 ? BUTTON : BUTTON * 0.8f)->setTakesHits(false);
        label("RowText", content, {5, float(i) * 60 + 4, 320, 52}, text);
    }
    auto* scroll = view->object()->add<ScrollRect>();
    scroll->setContent(content);
    scroll->setHorizontal(false);

    // Pictures.
    Sprite* sprite = ring();
    Image* simple = box("Simple", top, {20, 460, 64, 64}, INK);
    simple->setSprite(sprite);
    // The same picture at four times the width: the corners keep their shape and only the middle
    // is stretched.
    Image* sliced = box("Sliced", top, {94, 460, 256, 64}, INK);
    sliced->setSprite(sprite);
    sliced->setType(ImageType::Sliced);
    Image* tiled = box("Tiled", top, {20, 532, 160, 64}, INK);
    tiled->setSprite(sprite);
    tiled->setType(ImageType::Tiled);
    Image* radial = box("Radial", top, {190, 532, 64, 64}, ACCENT);
    radial->setSprite(sprite);
    radial->setType(ImageType::Filled);
    radial->setFillMethod(FillMethod::Radial);
    // Seven tenths of the circle, which is 252 degrees.
    radial->setFillAmount(0.7f);
    Image* mask = box("RoundMask", top, {264, 532, 86, 64}, INK);
    mask->setSprite(sprite);
    mask->object()->add<Mask>();
    // Covers the upper half of the mask only, so both the cut by the ring's shape and the mask's
    // own picture can be seen.
    box("Masked", mask->transform(), {0, 0, 86, 32}, {0.2f, 0.8f, 0.5f, 1});

    Object* grid = Object::createRect("Grid", top);
    grid->rect()->setAnchors({0, 1}, {0, 1});
    grid->rect()->setPivot({0, 1});
    grid->rect()->setSizeDelta({680, 40});
    grid->rect()->setAnchoredPosition({20, -606});
    // The cells get no place or size here; the layout below gives them both.
    for (int i = 0; i < 8; ++i)
        Object::createRect("Cell", grid->transform())->add<Image>()->setColour({0.2f + 0.1f * float(i), 0.3f, 0.6f, 1});
    auto* layout = grid->add<GridLayout>();
    layout->setSpacing({8, 0});
    // Eight cells of 77 and seven gaps of 8 make 672, which fits the 680 of the grid in a single
    // row.
    layout->setCellSize({77, 32});

    // A pad that hears of everything.
    Image* padBox = box("Pad", top, {20, 660, 680, 110}, PANEL);
    Pad* pad = padBox->object()->add<Pad>();
    pad->tell = say;
    label("PadText", padBox->transform(), {0, 0, 680, 110}, "Hold, drag and scroll here");

    // Meshes with a character's shader, seen by cameras whose pictures lie in panels: plain, with bloom, blurred.
    int layer = 8;
    // Makes a model on the layer that the three cameras look at. A model left on another layer
    // wouldn't appear in their pictures.
    auto thing = [&](Mesh* mesh, Vector3 place, Colour colour, const char* shader) {
        Object* object = Object::create("Model");
        object->setLayer(layer);
        object->transform()->setPosition(place);
        object->add<MeshFilter>()->setSharedMesh(mesh);
        Ref<Material> material = Material::named(shader);
        material->setColour("_Color", colour);
        object->add<MeshRenderer>()->setSharedMaterial(material);
        return object->transform();
    };
    thing(Mesh::sphere(), {-0.75f, 0, 0}, {1, 0.75f, 0.6f, 1}, "Mirel/Mirel_Toon_Line_01_Home");
    model_ = thing(Mesh::cube(), {0.75f, 0, 0}, {0.4f, 0.7f, 1, 1}, "Mirel/Mirel_Toon_Line_01_Battle");
    for (int i = 0; i < 3; ++i) {
        Object* eye = Object::create("Eye");
        // All three cameras stand at the same spot, so their pictures differ by the filter and not
        // by the view.
        eye->transform()->setPosition({0, 0.8f, -4.2f});
        eye->transform()->lookAt({0, 0, 0});
        auto* camera = eye->add<Camera>();
        // The mask has one bit for each layer: 1 << 8 lets the camera see layer 8 and nothing
        // else.
        camera->setMask({1 << layer});
        camera->setClearMode(ClearMode::Colour);
        camera->setBackgroundColour({0.12f, 0.2f, 0.3f, 1});
        camera->setFieldOfView(40);
        Ref<RenderTexture> target = new RenderTexture(220, 220, 24, RenderTextureFormat::Colour32, i == 0 ? 4 : 1);
        camera->setTarget(target);
        if (i == 1) eye->add<Bloom>()->threshold = 0.5f;
        if (i == 2) eye->add<Blur>();
        // The texture joins the two: the camera draws into it and the page shows it. The panels
        // start at 20, 250 and 480.
        make<RawImage>("Camera", top, {20 + float(i) * 230, 785, 220, 220})->setTexture(target);
        const char* names[] = {"Camera", "Bloom", "Blur"};
        label("CameraText", top, {20 + float(i) * 230, 1005, 220, 30}, names[i], 20);
    }
    tell("ready");
}

void Gallery::eachUpdate() {
    // Thirty degrees a second from a start of 30, so a full turn takes 12 seconds.
    if (model_) model_->setAngles({20, float(Time::time()) * 30 + 30, 0});
    const auto& touches = Input::touches();
    // With any other number of fingers the last distance stays on the page.
    if (touches.size() == 2)
        fingers_->setText("two fingers, " + std::to_string(int(distance(touches[0].position, touches[1].position))) +
                          " apart");
}

void Gallery::immediateGui() {
    Vector2 screen = Screen::size();
    // Brings the area to the measure of the page by the width alone: on a screen 1080 wide the
    // scale is 1.5, and the area is 510 pixels wide.
    float scale = screen.x / 720;
    Gui::scaleAbout({scale, scale}, {0, 0});
    Gui::beginArea({20, 1045, 340, 220}, {}, &Gui::skin().box);
    Gui::label("Immediate GUI");
    // Each begin needs its end in the same pass, the row within the area.
    Gui::beginRow();
    if (Gui::button("Tool")) tell("tool pressed");
    Gui::button("Other");
    Gui::endRow();
    // An immediate GUI is handed its values anew in each pass, so they have to live outside the
    // call. Being static, they are shared by all galleries and outlast each of them.
    static bool on = true;
    on = Gui::toggle(on, "Option");
    static float value = 3;
    value = Gui::horizontalSlider(value, 0, 10);
    static std::string text = "edit";
    text = Gui::textField(text);
    Gui::endArea();
}

}
