#pragma once
#include "engine/Math.h"
#include "engine/Ref.h"
#include "engine/machine/Input.h"
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {

class Component;
class Texture;

enum class GuiEventKind { MouseDown, MouseUp, MouseMove, MouseDrag, KeyDown, KeyUp, Wheel, Draw, Layout, Used };

struct GuiEvent {
    GuiEventKind kind = GuiEventKind::Layout;
    Vector2 mouse; // in the units of the present matrix and group
    Vector2 movement;
    int button = 0;
    Key key = Key::None;
    bool shift = false, control = false;
    std::string text;
    void use() { kind = GuiEventKind::Used; }
};

struct GuiStyle {
    int fontSize = 14;
    int alignment = 0; // 0..8, as of texts
    Colour colour{1, 1, 1, 1};
    Colour background{0, 0, 0, 0}, pressed{0, 0, 0, 0}, on{0, 0, 0, 0};
    bool wordWrap = false, markup = false, bold = false;
    float fixedWidth = 0, fixedHeight = 0;
    float padding = 0, margin = 0;
    bool stretchWidth = true, stretchHeight = false;

    Vector2 sizeOf(std::string_view text) const;
    float heightOf(std::string_view text, float width) const;
};

struct GuiSkin {
    GuiStyle box, label, button, toggle, textField, textArea, window, scrollView, horizontalSlider,
        horizontalSliderThumb, verticalScrollbar, verticalScrollbarThumb, horizontalScrollbar;
    GuiSkin();
    // "box", "scrollview", "verticalscrollbarthumb" …, in any letter case; null for an unknown name.
    GuiStyle* style(std::string_view name);
};

// Of two equal options the last one counts.
struct GuiOption {
    enum Kind { Width, Height, MinWidth, MinHeight, MaxWidth, MaxHeight, ExpandWidth, ExpandHeight } kind;
    float value;
};
using GuiOptions = std::vector<GuiOption>;

// A component draws in its `immediateGui` hook, which runs at least once a frame, also at time scale 0: for each event
// once to lay out and once to act, and last to draw. Points and rectangles count from the top left.
//
// Controls come twice: in a given rectangle, or laid out in rows and columns. A null style means the skin's.
class Gui {
public:
    static GuiOption width(float v) { return {GuiOption::Width, v}; }
    static GuiOption height(float v) { return {GuiOption::Height, v}; }
    static GuiOption minWidth(float v) { return {GuiOption::MinWidth, v}; }
    static GuiOption minHeight(float v) { return {GuiOption::MinHeight, v}; }
    static GuiOption maxWidth(float v) { return {GuiOption::MaxWidth, v}; }
    static GuiOption maxHeight(float v) { return {GuiOption::MaxHeight, v}; }
    static GuiOption expandHeight(bool v) { return {GuiOption::ExpandHeight, float(v)}; }

    static GuiEvent& event();
    static bool isTyping(); // a text field has the caret: keys are letters then
    static GuiSkin& skin();
    static void setSkin(std::shared_ptr<GuiSkin> skin); // null: the usual one; until the call ends

    // All four hold until the component's call ends.
    static void setColour(Colour colour);
    static void setBackgroundColour(Colour colour);
    static void setContentColour(Colour colour);
    static Colour colour();
    static Colour backgroundColour();
    static Colour contentColour();
    static const Matrix4& matrix();
    static void setMatrix(const Matrix4& matrix);
    static void scaleAbout(Vector2 scale, Vector2 point); // after the present matrix
    static void setDepth(int depth);                      // the lower lies in front and gets events first

    static void box(Rect rect, std::string_view text = {});
    static void label(Rect rect, std::string_view text, const GuiStyle* style = nullptr);
    static bool button(Rect rect, std::string_view text, const GuiStyle* style = nullptr);
    static bool toggle(Rect rect, bool on, std::string_view text);
    static int selection(Rect rect, int selected, const std::vector<std::string>& texts, int columns,
                         const GuiStyle* style = nullptr);
    // `limit` counts UTF-16 units; 0 = none.
    static std::string textField(Rect rect, const std::string& text, int limit = 0);
    static std::string textArea(Rect rect, const std::string& text, int limit = 0, const GuiStyle* style = nullptr);
    static float horizontalSlider(Rect rect, float value, float left, float right);
    enum class Scale { Stretch, Crop, Fit };
    static void texture(Rect rect, const Texture* texture, Scale scale = Scale::Stretch, bool blend = true);
    static void fill(Rect rect, Colour colour);
    static void beginGroup(Rect rect);
    static void endGroup();
    static Vector2 beginScrollView(Rect rect, Vector2 position, Rect content);
    static void endScrollView();
    // Answers where the window is after dragging. Its content calls `dragWindow` to be movable there.
    static Rect window(int id, Rect rect, const std::function<void(int)>& content, std::string_view title = {});
    static void dragWindow();

    static void box(std::string_view text, const GuiOptions& options = {});
    static void label(std::string_view text, const GuiOptions& options = {}, const GuiStyle* style = nullptr);
    static bool button(std::string_view text, const GuiOptions& options = {}, const GuiStyle* style = nullptr);
    static bool toggle(bool on, std::string_view text, const GuiOptions& options = {});
    static int selection(int selected, const std::vector<std::string>& texts, int columns,
                         const GuiOptions& options = {}, const GuiStyle* style = nullptr);
    static std::string textField(const std::string& text, const GuiOptions& options = {}, int limit = 0);
    static std::string textArea(const std::string& text, const GuiOptions& options = {}, int limit = 0,
                                const GuiStyle* style = nullptr);
    static float horizontalSlider(float value, float left, float right, const GuiOptions& options = {});
    static void space(float pixels);
    static void beginArea(Rect rect, std::string_view text = {}, const GuiStyle* style = nullptr);
    static void endArea();
    static void beginRow();
    static void endRow();
    static Vector2 beginScrollView(Vector2 position, const GuiOptions& options = {});
    static Rect lastRect();

    // For the frame loop and the walks.
    static void runFrame(Vector2 screen); // every event of this frame, then the drawing
    static void draw();                   // what that has drawn, into the bound target
    struct Shown {
        std::string text;
        Rect rect; // on the screen, from the top left
        bool button;
        Ref<Component> by; // may have gone since
    };
    static const std::vector<Shown>& shown(); // what the last drawing pass showed
};

}
