/*
 * Runs an immediate-mode GUI, where components describe their controls anew in each call of
 * immediateGui(). runFrame() turns the frame's input into events, ending with a draw event, and
 * calls each component twice for each: a layout pass that records a tree of cells, then, once that
 * is measured and arranged, the event itself, which takes the rectangles back in the same order.
 * Component code must therefore ask for the same cells in both passes. One static Gui_ holds all
 * state; what the mouse holds and what has the focus outlast the frame there. Drawing only
 * collects vertices, which draw() submits later.
 */
#include "engine/widgets/Gui.h"
#include "base/Log.h"
#include "base/Text.h"
#include "engine/Report.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/drawing/Texture.h"
#include "engine/machine/Screen.h"
#include "engine/widgets/DrawList.h"
#include "engine/widgets/Font.h"
#include "engine/widgets/GlyphAtlas.h"
#include "engine/widgets/TextEdit.h"
#include "engine/widgets/Typeface.h"
#include <cmath>

namespace engine {
namespace {

constexpr float NO_LIMIT = 1e9f;

// One cell of a layout: a control, or a row or column of cells.
struct Cell {
    bool group = false, vertical = true;
    // Index 0 is the width and 1 the height, in all the arrays by axis. A cell may shrink from
    // wanted to least when room is short, and grows up to greatest if it stretches.
    float least[2] = {0, 0}, wanted[2] = {0, 0}, greatest[2] = {NO_LIMIT, NO_LIMIT};
    bool stretch[2] = {false, false};
    float padding = 0, margin = 0;
    std::function<float(float)> heightAt; // for text that wraps
    Rect rect;
    std::vector<std::unique_ptr<Cell>> cells;
    // How many of its cells were handed out again in the pass after the layout.
    size_t next = 0;
    // The content may be larger than the cell, and its cells are placed from 0 rather than from
    // the cell's corner.
    bool scrolls = false;
};

struct Context { // of one component's call
    Colour colour{1, 1, 1, 1}, background{1, 1, 1, 1}, content{1, 1, 1, 1};
    Matrix4 matrix;
    std::shared_ptr<GuiSkin> skin;
};

// Both members are in the coordinates of the outermost group, before the matrix: the origin is
// where the group's own 0, 0 lies, and the clip is already cut by all groups around it.
struct Group {
    Vector2 origin;
    Rect clip;
};

struct Gui_ {
    GuiEvent event;
    Vector2 pointer, screen;
    Context now;
    std::shared_ptr<GuiSkin> usual = std::make_shared<GuiSkin>();
    std::vector<Group> groups;
    // Kept between frames. A component sets its depth during its own call, so it counts from the
    // next sorting on.
    std::unordered_map<int, int> depths; // by the component's id
    Component* caller = nullptr;
    std::vector<std::unique_ptr<Cell>> roots; // of the present call, in order
    size_t nextRoot = 0;
    std::vector<Cell*> open;
    Rect last;
    // Controls are told apart by their caller and their place in its order.
    size_t order = 0;
    size_t hot = 0, focused = 0; // held by the mouse; gets the keys
    int64_t focusSeen = 0;       // the last frame in which that field was there
    int cursor = 0, mark = 0;    // of the focused field, UTF-16 units
    Vector2 grip;                // how far the present window was dragged
    size_t windowGroup = 0;      // which of the groups it is
    DrawList drawing;
    std::vector<Gui::Shown> shown;
};

Gui_& gui() {
    static Gui_ gui;
    return gui;
}

GuiSkin& skinNow() { return gui().now.skin ? *gui().now.skin : *gui().usual; }

// Rectangles that do not meet give a size of zero, never a negative one: 0 to 10 and 20 to 30
// start at 20 with a width of max(0, 10 - 20) = 0.
Rect common(const Rect& a, const Rect& b) {
    float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
    return {x, y, std::max(0.f, std::min(a.x + a.width, b.x + b.width) - x),
            std::max(0.f, std::min(a.y + a.height, b.y + b.height) - y)};
}

TextSettings settingsOf(const GuiStyle& style, float width) {
    TextSettings settings;
    // Without a standard font both faces stay unset, which drawText() takes as a reason to draw
    // nothing.
    if (const Font* font = Font::standard()) settings.regular = font->regular(), settings.bold = font->bold();
    settings.size = float(style.fontSize);
    settings.width = width;
    settings.wrap = style.wordWrap;
    settings.markup = style.markup;
    settings.alwaysBold = style.bold;
    return settings;
}

// The third control of the component with id 7 becomes 7 * 100003 + 3 = 700024, and components
// stay apart for up to 100003 controls each. The id must be the same from event to event for
// holding and focus to work, so a control that comes or goes shifts the ids of those after it.
size_t newControl() { return size_t(gui().caller->instanceId()) * 100003 + ++gui().order; }

bool drawing() { return gui().event.kind == GuiEventKind::Draw; }
bool layingOut() { return gui().event.kind == GuiEventKind::Layout; }

// Brings the pointer into the coordinates of the present group: back through the matrix first,
// then relative to the origin. It has to follow each change of the matrix or the groups, or hit
// tests use the old place.
void updateMouse() {
    Gui_& g = gui();
    Vector3 at = g.now.matrix.inverse().point({g.pointer.x, g.pointer.y, 0});
    g.event.mouse = Vector2(at.x, at.y) - g.groups.back().origin;
}

// A rectangle in the present group, cut to what is seen of it, with its texture cut alike.
void quad(Rect rect, uint32_t colour, gpu::Texture texture, bool blend, float u0, float v0, float u1, float v1) {
    Gui_& g = gui();
    rect.x += g.groups.back().origin.x;
    rect.y += g.groups.back().origin.y;
    Rect seen = common(rect, g.groups.back().clip);
    // A seen width and height above zero also mean that those of the rectangle are, so the
    // divisions below are sound.
    if (seen.width <= 0 || seen.height <= 0 || !(colour >> 24)) return;
    // Cuts the texture in the same proportion as the rectangle: with u from 0 to 1 over a width of
    // 100, a clip that hides the left 25 starts at u = 0.25.
    auto u = [&](float x) { return u0 + (u1 - u0) * (x - rect.x) / rect.width; };
    auto v = [&](float y) { return v0 + (v1 - v0) * (y - rect.y) / rect.height; };
    float x[2] = {seen.x, seen.x + seen.width}, y[2] = {seen.y, seen.y + seen.height};
    static constexpr int CORNERS[6][2] = {{0, 0}, {1, 0}, {1, 1}, {1, 1}, {0, 1}, {0, 0}};
    gpu::Vertex* to = g.drawing.add(texture, blend, 6);
    for (auto& corner : CORNERS) {
        // The matrix comes after the clipping, so under a turned matrix the clip turns along with
        // the content.
        Vector3 at = g.now.matrix.point({x[corner[0]], y[corner[1]], 0});
        *to++ = {at.x, at.y, 0, colour, u(x[corner[0]]), v(y[corner[1]])};
    }
}

void plain(Rect rect, Colour colour) {
    float u, v;
    GlyphAtlas::instance().whiteTexel(u, v);
    // Both texture corners are the same white texel, which leaves the colour as it is. Texture 0
    // is also what drawText() passes for its glyphs.
    quad(rect, Colour32(colour).packed(), 0, true, u, v, u, v);
}

void drawText(Rect rect, std::u16string_view text, const GuiStyle& style, Colour colour) {
    static TextLayout layout;
    float inner = rect.width - 2 * style.padding;
    TextSettings settings = settingsOf(style, inner);
    if (!settings.regular) return;
    layout.set(text, settings);
    const Matrix4& matrix = gui().now.matrix;
    // Measures how long one unit downwards becomes under the matrix, so that glyphs are made at
    // the size in which they appear and not enlarged from a small picture.
    Vector3 unit = matrix.point({0, 1, 0}) - matrix.point({0, 0, 0});
    float scale = std::max(0.1f, std::hypot(unit.x, unit.y));
    // The alignment counts from 0 to 8, row by row: the quotient by 3 picks top, middle or bottom,
    // the remainder left, centre or right. Alignment 4 gives 1 and 1, half of the free room on
    // both axes.
    float y =
        rect.y + style.padding + float(style.alignment / 3) * 0.5f * (rect.height - 2 * style.padding - layout.height);
    for (const TextLine& line : layout.lines) {
        float x = rect.x + style.padding + float(style.alignment % 3) * 0.5f * (inner - line.width);
        float base = y + line.top + settings.regular->ascent() * line.size;
        for (int i = line.start; i < line.end; ++i) {
            const TextUnit& unit = layout.units[size_t(i)];
            if (!unit.character) continue;
            int pixels = std::clamp(int(unit.size * scale + 0.5f), 4, 256);
            Typeface& face = unit.bold && settings.bold ? *settings.bold : *settings.regular;
            const GlyphAtlas::Place* place = GlyphAtlas::instance().find(face, unit.character, pixels, false);
            if (!place) continue;
            // Leads from the glyph's pixels back to units. Size 13 under a scale of 2 asks for 26
            // pixels, and s = 0.5 makes the quad 13 units again before the matrix doubles it.
            // Outside of 4 to 256 pixels the quad stretches the glyph instead.
            float s = unit.size / float(pixels);
            // The upper edge takes v1 and the lower v0, because y grows downwards here.
            quad({x + unit.x + place->left * s, base - place->top * s, (place->right - place->left) * s,
                  (place->top - place->bottom) * s},
                 unit.coloured ? unit.colour : Colour32(colour).packed(), 0, true, place->u0, place->v1, place->u1,
                 place->v0);
        }
    }
}

// Does nothing outside the draw event, so callers need not ask. Being on wins over being pressed,
// and a pressed or on colour with alpha 0 counts as not given. Whatever has a text or is a button
// is also listed in `shown`.
void control(Rect rect, std::string_view text, const GuiStyle& style, bool pressed, bool on, bool isButton) {
    Gui_& g = gui();
    if (!drawing()) return;
    Colour fill = pressed && style.pressed.a > 0 ? style.pressed : style.background;
    if (on && style.on.a > 0) fill = style.on;
    plain(rect, fill * g.now.background * g.now.colour);
    if (!text.empty()) drawText(rect, base::toUtf16(text), style, style.colour * g.now.content * g.now.colour);
    if (text.empty() && !isButton) return;
    // The list gets the part left by the clip, taken through the matrix, not the rectangle the
    // caller gave.
    Rect seen = common({rect.x + g.groups.back().origin.x, rect.y + g.groups.back().origin.y, rect.width, rect.height},
                       g.groups.back().clip);
    Vector3 from = g.now.matrix.point({seen.x, seen.y, 0});
    Vector3 to = g.now.matrix.point({seen.x + seen.width, seen.y + seen.height, 0});
    g.shown.push_back({std::string(text), {from.x, from.y, to.x - from.x, to.y - from.y}, isButton, g.caller});
}

bool mouseInside(const Rect& rect) {
    const Group& group = gui().groups.back();
    // The rectangle is relative to the group but the clip is not, so the origin is added for the
    // second test. Parts that were scrolled out of sight thus take no clicks.
    return rect.contains(gui().event.mouse) && group.clip.contains(gui().event.mouse + group.origin);
}

// Down and up inside of it: answers true at the up. `held` tells whether the mouse holds it now.
bool press(size_t id, const Rect& rect, bool& held) {
    // The press spans several events and usually frames, with g.hot remembering the control in
    // between. Letting go outside frees it but answers false. The event is marked as used, so its
    // kind changes: callers that need the kind must read it before calling this.
    Gui_& g = gui();
    held = g.hot == id;
    if (g.event.kind == GuiEventKind::MouseDown && g.event.button == 0 && mouseInside(rect)) {
        g.hot = id;
        held = true;
        g.event.use();
    } else if (held && g.event.kind == GuiEventKind::MouseUp) {
        g.hot = 0;
        g.event.use();
        return mouseInside(rect);
    } else if (held && g.event.kind == GuiEventKind::MouseDrag) {
        g.event.use();
    }
    return false;
}

// --- layout

void applyOptions(Cell& cell, const GuiOptions& options) {
    // Options act in their order, and a later one wins. MinWidth 200 followed by MaxWidth 100 ends
    // with both limits at 100, since each limit pulls the other along and least never exceeds
    // greatest.
    for (const GuiOption& option : options) {
        int axis = option.kind == GuiOption::Width || option.kind == GuiOption::MinWidth ||
                           option.kind == GuiOption::MaxWidth || option.kind == GuiOption::ExpandWidth
                       ? 0
                       : 1;
        switch (option.kind) {
        case GuiOption::Width:
        case GuiOption::Height:
            cell.least[axis] = cell.wanted[axis] = cell.greatest[axis] = option.value;
            cell.stretch[axis] = false;
            // measure() would otherwise replace the given height with that of the wrapped text.
            if (axis) cell.heightAt = nullptr;
            break;
        case GuiOption::MinWidth:
        case GuiOption::MinHeight:
            cell.least[axis] = option.value;
            cell.greatest[axis] = std::max(cell.greatest[axis], option.value);
            break;
        case GuiOption::MaxWidth:
        case GuiOption::MaxHeight:
            cell.greatest[axis] = option.value;
            cell.least[axis] = std::min(cell.least[axis], option.value);
            break;
        case GuiOption::ExpandWidth:
        case GuiOption::ExpandHeight: cell.stretch[axis] = option.value != 0; break;
        }
    }
}

// Works from the leaves up and sets what each cell wants on one axis. Along its direction a group
// adds up its cells, across it the largest counts: a row of cells wanting 50 and 70 with margins
// of 3 wants 56 + 76 = 132 in width.
void measure(Cell& cell, int axis) {
    if (cell.group) {
        float along = 0, least = 0;
        bool stretches = false;
        for (auto& child : cell.cells) {
            measure(*child, axis);
            float around = 2 * child->margin;
            bool sums = cell.vertical == (axis == 1);
            along = sums ? along + child->wanted[axis] + around : std::max(along, child->wanted[axis] + around);
            least = sums ? least + child->least[axis] + around : std::max(least, child->least[axis] + around);
            stretches |= child->stretch[axis];
        }
        // Equal limits mean that options fixed the size of the group, and then its content has no
        // say in it.
        if (cell.greatest[axis] > cell.least[axis] || cell.greatest[axis] >= NO_LIMIT) {
            cell.wanted[axis] = std::max(cell.wanted[axis], along + 2 * cell.padding);
            // A scrolling group keeps its least size, so it may become smaller than what it holds.
            if (!cell.scrolls) cell.least[axis] = std::max(cell.least[axis], least + 2 * cell.padding);
            cell.stretch[axis] |= stretches || cell.scrolls;
        }
    } else if (axis == 1 && cell.heightAt) {
        // Needs the final width of this cell, so arrange() must be done with axis 0 before axis 1
        // is measured.
        cell.wanted[1] = cell.heightAt(cell.rect.width);
        cell.least[1] = std::max(cell.least[1], cell.wanted[1]);
    }
    // The lower bound is cut to the upper one, because std::clamp is undefined when they are the
    // wrong way round.
    cell.wanted[axis] =
        std::clamp(cell.wanted[axis], std::min(cell.least[axis], cell.greatest[axis]), cell.greatest[axis]);
}

float& size(Rect& rect, int axis) { return axis ? rect.height : rect.width; }
float& place(Rect& rect, int axis) { return axis ? rect.y : rect.x; }

// Works from the root down: the cell's own rectangle is settled on this axis, and its cells are
// given their places within it.
void arrange(Cell& cell, int axis) {
    if (!cell.group) return;
    float room = size(cell.rect, axis) - 2 * cell.padding, start = place(cell.rect, axis) + cell.padding;
    if (cell.scrolls) start = 0, room = std::max(room, cell.wanted[axis]);
    // Across the group's direction each cell has the whole room to itself. One that does not
    // stretch keeps its wanted size, cut to the room but not below its least: wanted 120, least 50
    // and a room of 80 give 80.
    if (cell.vertical != (axis == 1)) {
        for (auto& child : cell.cells) {
            float inner = room - 2 * child->margin;
            place(child->rect, axis) = start + child->margin;
            size(child->rect, axis) = child->stretch[axis]
                                          ? std::clamp(inner, child->least[axis], child->greatest[axis])
                                          : std::min(child->wanted[axis], std::max(inner, child->least[axis]));
            arrange(*child, axis);
        }
        return;
    }
    float wanted = 0, least = 0;
    for (auto& child : cell.cells)
        wanted += child->wanted[axis] + 2 * child->margin, least += child->least[axis] + 2 * child->margin;
    // When room is short, all cells give way by the same share of what lies between least and
    // wanted. With a room of 100, wanted 160 and least 40 in sum, the share is 60 / 120 = 0.5, and
    // a cell of 10 to 50 gets 30. With room to spare the share is 1.
    float share = wanted > room && wanted > least ? std::clamp((room - least) / (wanted - least), 0.f, 1.f) : 1;
    float extra = std::max(0.f, room - wanted);
    int stretching =
        int(std::count_if(cell.cells.begin(), cell.cells.end(), [&](auto& c) { return c->stretch[axis]; }));
    for (auto& child : cell.cells) {
        float length = child->least[axis] + (child->wanted[axis] - child->least[axis]) * share;
        if (child->stretch[axis]) {
            // Splits the rest among the stretching cells still to come, so what one cannot take
            // goes to those after it: of 90 for three cells, a first one that can grow by only 10
            // leaves 40 for each of the others.
            float more = std::min(extra / float(stretching--), child->greatest[axis] - length);
            extra -= more;
            length += more;
        }
        place(child->rect, axis) = start + child->margin;
        size(child->rect, axis) = length;
        start += length + 2 * child->margin;
        arrange(*child, axis);
    }
}

void arrangeRoots() {
    for (auto& root : gui().roots) {
        // The width is finished in the whole tree before any height is measured, since wrapped
        // text needs its width to know its height. A root's rectangle was set when it was made.
        for (int axis = 0; axis < 2; ++axis) {
            measure(*root, axis);
            arrange(*root, axis);
        }
    }
}

// In the layout pass a new cell; in the others the next one made there, or none when the code asks for more.
Cell* next(bool group) {
    Gui_& g = gui();
    Cell* parent = g.open.empty() ? nullptr : g.open.back();
    if (layingOut()) {
        if (!parent) {
            // Cells outside of any area get a root as large as the screen.
            g.roots.push_back(std::make_unique<Cell>());
            g.roots.back()->group = true;
            g.roots.back()->rect = {0, 0, g.screen.x, g.screen.y};
            parent = g.roots.back().get();
            // A single control leaves this root open, so the controls after it line up below it.
            // For a group it stays closed, as beginCells() opens the group itself, and the next
            // outermost cell starts a new root. The other passes below repeat the same rule, or
            // the roots would be taken in another order.
            if (!group) g.open.push_back(parent);
        }
        parent->cells.push_back(std::make_unique<Cell>());
        parent->cells.back()->group = group;
        return parent->cells.back().get();
    }
    if (!parent) {
        if (g.nextRoot >= g.roots.size()) return nullptr;
        parent = g.roots[g.nextRoot++].get();
        if (!group) g.open.push_back(parent);
    }
    return parent->next < parent->cells.size() ? parent->cells[parent->next++].get() : nullptr;
}

Rect reserve(std::string_view text, const GuiStyle& style, const GuiOptions& options) {
    Cell* cell = next(false);
    // More controls than in the layout pass get an empty rectangle: they are not seen and cannot
    // be hit, but nothing breaks.
    if (!cell) return gui().last = {};
    if (!layingOut()) return gui().last = cell->rect;
    Vector2 size = style.sizeOf(text);
    cell->margin = style.margin;
    cell->wanted[0] = size.x;
    cell->wanted[1] = cell->least[1] = size.y;
    // Wrapped text may become as narrow as need be, while other text keeps its full width as the
    // least.
    cell->least[0] = style.wordWrap ? 0 : size.x;
    cell->stretch[0] = style.stretchWidth;
    cell->stretch[1] = style.stretchHeight;
    if (style.fixedWidth > 0)
        cell->least[0] = cell->wanted[0] = cell->greatest[0] = style.fixedWidth, cell->stretch[0] = false;
    if (style.fixedHeight > 0) cell->least[1] = cell->wanted[1] = cell->greatest[1] = style.fixedHeight;
    // Style and text are copied into the function, because it runs in arrangeRoots(), when the
    // caller's text may be gone.
    if (style.wordWrap)
        cell->heightAt = [style, text = std::string(text)](float width) { return style.heightOf(text, width); };
    // Comes after the style's own sizes, so the options of a single call win over them.
    applyOptions(*cell, options);
    return {};
}

void pushGroup(Rect rect, Vector2 scroll) {
    Gui_& g = gui();
    Group group = g.groups.back();
    rect.x += group.origin.x;
    rect.y += group.origin.y;
    // Scrolling moves the origin but not the clip. A rectangle at 10, 20 in a group at 100, 0,
    // scrolled down by 30, gets its origin at 110, -10, while its clip still begins at 110, 20 at
    // the earliest.
    group.origin = {rect.x - scroll.x, rect.y - scroll.y};
    group.clip = common(group.clip, rect);
    g.groups.push_back(group);
    updateMouse();
}

void popGroup() {
    // The outermost group stays even if code ends more groups than it began, since the rest relies
    // on groups.back().
    if (gui().groups.size() > 1) gui().groups.pop_back();
    updateMouse();
}

void beginCells(bool vertical, const GuiOptions& options) {
    Gui_& g = gui();
    Cell* cell = next(true);
    static Cell none;
    if (!cell) {
        none = {};
        none.group = true;
        cell = &none;
    }
    if (layingOut()) {
        cell->vertical = vertical;
        // A row takes the whole width by default, a column only if its options or its content ask
        // for it.
        cell->stretch[0] = vertical ? false : true;
        applyOptions(*cell, options);
    }
    g.last = cell->rect;
    g.open.push_back(cell);
}

void endCells() {
    if (!gui().open.empty()) gui().open.pop_back();
}

// --- fields

std::string editText(Rect rect, const std::string& shown, int limit, const GuiStyle& style, bool severalLines) {
    // Keeps no text itself: the result is the text after this event, and the caller has to pass it
    // in again next time. Focus, cursor and mark lie in Gui_, for the one field that is focused.
    Gui_& g = gui();
    size_t id = newControl();
    // Cursor and mark count UTF-16 units, so editing happens in that form and the result is turned
    // back at the end.
    std::u16string text = base::toUtf16(shown);
    if (g.event.kind == GuiEventKind::MouseDown) {
        if (mouseInside(rect)) {
            g.focused = id;
            g.cursor = g.mark = int(text.size());
            g.event.use();
        } else if (g.focused == id) {
            // A press elsewhere takes the focus away, but the event is not used, so whatever was
            // pressed still gets it.
            g.focused = 0;
        }
    }
    if (g.focused == id) {
        g.focusSeen = Time::frame();
        const Vector2 from = g.now.matrix.point({rect.x, rect.y + rect.height, 0}).xy();
        const Vector2 to = g.now.matrix.point({rect.x + rect.width, rect.y, 0}).xy();
        // The y axis is turned over for this call: a lower edge at 120 on a screen of 600 becomes
        // 480.
        Input::writeAt(
            Rect::between({from.x, float(Screen::height()) - from.y}, {to.x, float(Screen::height()) - to.y}));
    }
    if (g.focused == id && g.event.kind == GuiEventKind::KeyDown) {
        TextEdit edit{std::move(text), g.cursor, g.mark, limit, severalLines};
        edit.press(g.event.key, g.event.shift, g.event.control, g.event.text);
        text = std::move(edit.text);
        g.cursor = edit.cursor;
        g.mark = edit.mark;
        g.event.use();
    }
    if (drawing()) {
        std::string now = base::toUtf8(text);
        control(rect, now, style, false, g.focused == id, false);
        if (g.focused == id) {
            // The caller may have passed a shorter text than last time, leaving the cursor behind
            // its end.
            const size_t before = std::min(text.size(), size_t(g.cursor));
            float x = preferredWidth(std::u16string_view(text).substr(0, before), settingsOf(style, 0));
            plain({rect.x + style.padding + std::min(x, rect.width - 2 * style.padding), rect.y + 2, 1,
                   float(style.fontSize) * 1.4f},
                  style.colour);
        }
    }
    return base::toUtf8(text);
}

float scrollBar(Rect rect, bool vertical, float value, float seen, float whole) {
    Gui_& g = gui();
    size_t id = newControl();
    GuiSkin& skin = skinNow();
    float length = vertical ? rect.height : rect.width;
    // The thumb is to the bar as the seen part is to the whole. A bar of 200 with 100 of 400 seen
    // has a thumb of 50, 150 free to move in and a range of 300. The thumb is never shorter than
    // 16, and `free` is at least 1 because it divides below.
    float thumb = std::max(16.f, length * std::min(1.f, seen / std::max(whole, 1.f)));
    float range = std::max(0.f, whole - seen), free = std::max(1.f, length - thumb);
    bool held;
    float before = vertical ? g.event.mouse.y : g.event.mouse.x;
    // Kind and mouse position are noted first, since press() uses up the event.
    bool drags = g.hot == id && g.event.kind == GuiEventKind::MouseDrag;
    bool down = g.event.kind == GuiEventKind::MouseDown;
    press(id, rect, held);
    // Puts the middle of the thumb under the mouse, already at the press. With the numbers above,
    // a mouse 100 along the bar gives (100 - 25) / 150 * 300 = 150.
    if (held && (drags || down)) value = (before - (vertical ? rect.y : rect.x) - thumb / 2) / free * range;
    // Runs in each pass, so a position past the end also comes back when the content has become
    // shorter or the wheel went too far.
    value = std::clamp(value, 0.f, range);
    control(rect, {}, vertical ? skin.verticalScrollbar : skin.horizontalScrollbar, false, false, false);
    float at = range > 0 ? value / range * free : 0;
    Rect grip = vertical ? Rect{rect.x, rect.y + at, rect.width, thumb} : Rect{rect.x + at, rect.y, thumb, rect.height};
    control(grip, {}, skin.verticalScrollbarThumb, held, false, false);
    return value;
}

// Each call starts afresh: skin, colours and matrix set by one component do not reach the next,
// nor does the layout pass leave them to the real one. Groups and cells that a call left open are
// dropped here too.
void call(Component* caller) {
    Gui_& g = gui();
    g.caller = caller;
    g.now = {};
    // The outermost clip reaches from -2.5e8 to 7.5e8 on both axes, so on a normal screen it hides
    // nothing.
    g.groups.assign(1, {{}, {-NO_LIMIT / 4, -NO_LIMIT / 4, NO_LIMIT, NO_LIMIT}});
    g.open.clear();
    g.nextRoot = 0;
    g.order = 0;
    updateMouse();
    guarded(caller->classInfo().name, [&] { caller->immediateGui(); });
}

}

Vector2 GuiStyle::sizeOf(std::string_view text) const {
    static TextLayout layout;
    TextSettings settings = settingsOf(*this, 0);
    // Measures the text as if it had endless room, which gives the width it would like. Wrapping
    // is answered by heightOf() once the width is known.
    settings.wrap = false;
    layout.set(base::toUtf16(text), settings);
    return {fixedWidth > 0 ? fixedWidth : layout.width + 2 * padding,
            fixedHeight > 0 ? fixedHeight : layout.height + 2 * padding};
}

float GuiStyle::heightOf(std::string_view text, float width) const {
    if (fixedHeight > 0) return fixedHeight;
    // The padding is taken off both sides before wrapping and added back to the height: a width of
    // 100 with a padding of 4 wraps at 92.
    return preferredHeight(base::toUtf16(text), settingsOf(*this, width - 2 * padding)) + 2 * padding;
}

GuiSkin::GuiSkin() {
    auto made = [](Colour background, float padding, float margin, int alignment) {
        GuiStyle style;
        style.background = background;
        style.padding = padding;
        style.margin = margin;
        style.alignment = alignment;
        return style;
    };
    box = made({0.05f, 0.07f, 0.12f, 0.7f}, 4, 3, 1);
    label = made({0, 0, 0, 0}, 2, 3, 0);
    label.wordWrap = true;
    button = made({0.22f, 0.26f, 0.36f, 0.95f}, 4, 3, 4);
    button.pressed = {0.45f, 0.55f, 0.75f, 1};
    button.on = {0.3f, 0.42f, 0.65f, 1};
    toggle = made({0.16f, 0.18f, 0.24f, 0.9f}, 3, 3, 3);
    toggle.on = {0.2f, 0.5f, 0.4f, 1};
    textField = made({0.02f, 0.02f, 0.05f, 0.9f}, 3, 3, 0);
    textArea = textField;
    textArea.wordWrap = true;
    window = made({0.08f, 0.1f, 0.16f, 0.92f}, 4, 0, 1);
    scrollView = made({0, 0, 0, 0}, 0, 3, 0);
    horizontalSlider = made({0.05f, 0.07f, 0.12f, 0.9f}, 0, 3, 0);
    horizontalSlider.fixedHeight = 16;
    horizontalSliderThumb = made({0.6f, 0.66f, 0.8f, 1}, 0, 0, 0);
    horizontalSliderThumb.fixedWidth = 12;
    verticalScrollbar = horizontalScrollbar = made({0.05f, 0.07f, 0.12f, 0.6f}, 0, 0, 0);
    // beginScrollView() takes the thickness of its bars from these two sizes, and
    // horizontalSlider() takes the length of its thumb from the one above.
    verticalScrollbar.fixedWidth = horizontalScrollbar.fixedHeight = 15;
    verticalScrollbarThumb = made({0.5f, 0.55f, 0.7f, 0.9f}, 0, 0, 0);
}

// Case does not matter, and an unknown name gives null. The result points into this skin, so
// changes act on it directly and it must not outlive the skin.
GuiStyle* GuiSkin::style(std::string_view name) {
    const std::string lower = base::toLower(name);
    const std::pair<const char*, GuiStyle*> names[] = {{"box", &box},
                                                       {"label", &label},
                                                       {"button", &button},
                                                       {"toggle", &toggle},
                                                       {"textfield", &textField},
                                                       {"textarea", &textArea},
                                                       {"window", &window},
                                                       {"scrollview", &scrollView},
                                                       {"horizontalslider", &horizontalSlider},
                                                       {"horizontalsliderthumb", &horizontalSliderThumb},
                                                       {"verticalscrollbar", &verticalScrollbar},
                                                       {"verticalscrollbarthumb", &verticalScrollbarThumb},
                                                       {"horizontalscrollbar", &horizontalScrollbar}};
    for (auto& [known, style] : names)
        if (lower == known) return style;
    return nullptr;
}

GuiEvent& Gui::event() { return gui().event; }
// A field counts as there if it was seen in this frame or the last, because the question may come
// before this frame's GUI has run. When the field is no longer shown, typing ends although
// `focused` keeps its id.
bool Gui::isTyping() { return gui().focused && Time::frame() - gui().focusSeen <= 1; }
GuiSkin& Gui::skin() { return skinNow(); }
// Holds until the present call ends. Null leads back to the usual skin.
void Gui::setSkin(std::shared_ptr<GuiSkin> skin) { gui().now.skin = std::move(skin); }
void Gui::setColour(Colour colour) { gui().now.colour = colour; }
void Gui::setBackgroundColour(Colour colour) { gui().now.background = colour; }
void Gui::setContentColour(Colour colour) { gui().now.content = colour; }
Colour Gui::colour() { return gui().now.colour; }
Colour Gui::backgroundColour() { return gui().now.background; }
Colour Gui::contentColour() { return gui().now.content; }
const Matrix4& Gui::matrix() { return gui().now.matrix; }
void Gui::setMatrix(const Matrix4& matrix) { gui().now.matrix = matrix, updateMouse(); }
void Gui::scaleAbout(Vector2 scale, Vector2 point) {
    // The shift keeps the point in its place: a scale of 2 about x = 100 moves by 100 - 200 =
    // -100, so 100 goes to 200 - 100 = 100.
    setMatrix(gui().now.matrix * Matrix4::placed(point - scale * point, {}, {scale.x, scale.y, 1}));
}
void Gui::setDepth(int depth) { gui().depths[gui().caller->instanceId()] = depth; }

void Gui::box(Rect rect, std::string_view text) { control(rect, text, skinNow().box, false, false, false); }
void Gui::label(Rect rect, std::string_view text, const GuiStyle* style) {
    control(rect, text, style ? *style : skinNow().label, false, false, false);
}
bool Gui::button(Rect rect, std::string_view text, const GuiStyle* style) {
    bool held;
    // Must come before control(), which shows whether the button is held.
    bool pressed = press(newControl(), rect, held);
    control(rect, text, style ? *style : skinNow().button, held, false, true);
    return pressed;
}
bool Gui::toggle(Rect rect, bool on, std::string_view text) {
    bool held;
    if (press(newControl(), rect, held)) on = !on;
    control(rect, text, skinNow().toggle, held, on, true);
    return on;
}
int Gui::selection(Rect rect, int selected, const std::vector<std::string>& texts, int columns, const GuiStyle* style) {
    columns = std::max(1, columns);
    // Rounded up, so 5 texts in 2 columns take 3 rows. Without texts there are no rows, but then
    // the loop does not run either.
    int rows = (int(texts.size()) + columns - 1) / columns;
    for (int i = 0; i < int(texts.size()); ++i) {
        Rect cell{rect.x + rect.width / float(columns) * float(i % columns),
                  rect.y + rect.height / float(rows) * float(i / columns), rect.width / float(columns),
                  rect.height / float(rows)};
        bool held;
        // Each text is a control with an id of its own.
        if (press(newControl(), cell, held)) selected = i;
        control(cell, texts[size_t(i)], style ? *style : skinNow().button, held, i == selected, true);
    }
    return selected;
}
std::string Gui::textField(Rect rect, const std::string& text, int limit) {
    return editText(rect, text, limit, skinNow().textField, false);
}
std::string Gui::textArea(Rect rect, const std::string& text, int limit, const GuiStyle* style) {
    return editText(rect, text, limit, style ? *style : skinNow().textArea, true);
}
float Gui::horizontalSlider(Rect rect, float value, float left, float right) {
    Gui_& g = gui();
    size_t id = newControl();
    float thumb = skinNow().horizontalSliderThumb.fixedWidth, free = std::max(1.f, rect.width - thumb);
    // Noted before press() uses up the event.
    bool moves = g.event.kind == GuiEventKind::MouseDown || g.event.kind == GuiEventKind::MouseDrag;
    // Measured so that the thumb's middle follows the mouse: in a width of 112 with a thumb of 12,
    // a mouse at 56 gives (56 - 6) / 100 = 0.5, which is 5 between 0 and 10.
    float at = (g.event.mouse.x - rect.x - thumb / 2) / free;
    bool held;
    press(id, rect, held);
    if (held && moves) value = left + std::clamp(at, 0.f, 1.f) * (right - left);
    // `left` may be the larger value, for a slider that runs backwards, so the limits are sorted
    // for the clamp.
    value = std::clamp(value, std::min(left, right), std::max(left, right));
    control(rect, {}, skinNow().horizontalSlider, false, false, false);
    float share = right != left ? (value - left) / (right - left) : 0;
    control({rect.x + share * free, rect.y, thumb, rect.height}, {}, skinNow().horizontalSliderThumb, held, false,
            false);
    return value;
}
void Gui::texture(Rect rect, const Texture* texture, Scale scale, bool blend) {
    if (!drawing() || !texture || rect.width <= 0 || rect.height <= 0) return;
    float u = 0, v = 0, aspect = float(texture->width()) / float(std::max(1, texture->height())),
          own = rect.width / rect.height;
    // Fit shrinks the rectangle and centres it: a picture of 200 by 100 in a square of 100 becomes
    // 100 by 50, moved down by 25. Crop keeps the rectangle and cuts the texture: the same picture
    // then shows u from 0.25 to 0.75.
    if (scale == Scale::Fit) {
        Rect whole = rect;
        if (own > aspect)
            rect.width = rect.height * aspect, rect.x += (whole.width - rect.width) / 2;
        else
            rect.height = rect.width / aspect, rect.y += (whole.height - rect.height) / 2;
    } else if (scale == Scale::Crop) {
        if (own > aspect)
            v = (1 - aspect / own) / 2;
        else
            u = (1 - own / aspect) / 2;
    }
    // The upper edge gets the higher v, as y grows downwards here.
    quad(rect, Colour32(gui().now.colour).packed(), texture->device(), blend, u, 1 - v, 1 - u, v);
}
void Gui::fill(Rect rect, Colour colour) {
    if (drawing()) plain(rect, colour);
}

void Gui::beginGroup(Rect rect) { pushGroup(rect, {}); }
void Gui::endGroup() { popGroup(); }

Vector2 Gui::beginScrollView(Rect rect, Vector2 position, Rect content) {
    Gui_& g = gui();
    float barWidth = skinNow().verticalScrollbar.fixedWidth, barHeight = skinNow().horizontalScrollbar.fixedHeight;
    // Each bar takes room from the other axis and may thereby make the other one necessary. In a
    // view of 100 by 100 with bars of 15, content of 90 by 200 needs the vertical bar, and the 85
    // left are too narrow for 90. The next line asks the reverse question.
    bool tall = content.height > rect.height, wide = content.width > rect.width - (tall ? barWidth : 0);
    if (wide && !tall) tall = content.height > rect.height - barHeight;
    Rect seen{rect.x, rect.y, rect.width - (tall ? barWidth : 0), rect.height - (wide ? barHeight : 0)};
    if (g.event.kind == GuiEventKind::Wheel && mouseInside(rect)) {
        // May go past either end, which scrollBar() corrects below.
        position.y -= g.event.movement.y * 40;
        g.event.use();
    }
    position.y = tall ? scrollBar({seen.x + seen.width, rect.y, barWidth, seen.height}, true, position.y, seen.height,
                                  content.height)
                      : 0;
    position.x = wide ? scrollBar({rect.x, seen.y + seen.height, seen.width, barHeight}, false, position.x, seen.width,
                                  content.width)
                      : 0;
    // The bars were drawn outside of this group, so they neither scroll nor get cut by it.
    pushGroup(seen, {position.x + content.x, position.y + content.y});
    return position;
}
void Gui::endScrollView() {
    popGroup();
    // Serves both ways of beginning a scroll view. The one with a given rectangle opened no cell,
    // so a cell is closed only if it scrolls.
    if (!gui().open.empty() && gui().open.back()->scrolls) endCells();
}

Rect Gui::window(int id, Rect rect, const std::function<void(int)>& content, std::string_view title) {
    Gui_& g = gui();
    control(rect, title, skinNow().window, false, false, false);
    size_t before = g.open.size();
    // Grip and window group of an outer window are put aside and restored below, so a window may
    // be made inside another.
    Vector2 grip = std::exchange(g.grip, {});
    pushGroup(rect, {});
    size_t outer = std::exchange(g.windowGroup, g.groups.size());
    beginArea({0, title.empty() ? 0 : 22.f, rect.width, rect.height - (title.empty() ? 0 : 22.f)});
    content(id);
    while (g.open.size() > before) g.open.pop_back();
    popGroup();
    popGroup();
    // The drag collected by dragWindow() goes into the result, so the window moves only if the
    // caller passes that rectangle in next time.
    rect.x += g.grip.x;
    rect.y += g.grip.y;
    g.grip = grip;
    g.windowGroup = outer;
    // A press on the window reaches nothing behind it.
    if (g.event.kind == GuiEventKind::MouseDown && mouseInside(rect)) g.event.use();
    return rect;
}
void Gui::dragWindow() {
    Gui_& g = gui();
    size_t id = newControl();
    // Noted before press() uses up the event.
    bool drags = g.hot == id && g.event.kind == GuiEventKind::MouseDrag;
    if (drags) g.grip = g.grip + g.event.movement;
    // Does nothing outside of a window. windowGroup is the number of groups up to and including
    // the window's own, so 0 means none.
    if (!g.windowGroup || g.groups.size() < g.windowGroup) return;
    std::vector<Group> inner(g.groups.begin() + ptrdiff_t(g.windowGroup), g.groups.end()); // it counts from the window
    g.groups.resize(g.windowGroup);
    updateMouse();
    bool held;
    // The clip of the window cuts this large rectangle, so the whole window becomes the handle. A
    // control called earlier has already used a press that hit it, so this is best called last.
    press(id, {0, 0, 100000, 100000}, held);
    g.groups.insert(g.groups.end(), inner.begin(), inner.end());
    updateMouse();
}

void Gui::box(std::string_view text, const GuiOptions& options) { box(reserve(text, skinNow().box, options), text); }
void Gui::label(std::string_view text, const GuiOptions& options, const GuiStyle* style) {
    const GuiStyle& look = style ? *style : skinNow().label;
    label(reserve(text, look, options), text, &look);
}
bool Gui::button(std::string_view text, const GuiOptions& options, const GuiStyle* style) {
    const GuiStyle& look = style ? *style : skinNow().button;
    // The layout pass comes through here as well, with an empty rectangle. It draws and presses
    // nothing, since the event is of another kind.
    return button(reserve(text, look, options), text, &look);
}
bool Gui::toggle(bool on, std::string_view text, const GuiOptions& options) {
    return toggle(reserve(text, skinNow().toggle, options), on, text);
}
int Gui::selection(int selected, const std::vector<std::string>& texts, int columns, const GuiOptions& options,
                   const GuiStyle* style) {
    GuiStyle look = style ? *style : skinNow().button;
    Vector2 size;
    for (const std::string& text : texts) {
        Vector2 own = look.sizeOf(text);
        size = {std::max(size.x, own.x), std::max(size.y, own.y)};
    }
    columns = std::max(1, columns);
    GuiStyle whole = look;
    // Each text gets the height of the tallest one: 5 texts in 2 columns at 24 make 3 * 24 = 72.
    whole.fixedHeight = size.y * float((int(texts.size()) + columns - 1) / columns);
    return selection(reserve({}, whole, options), selected, texts, columns, &look);
}
std::string Gui::textField(const std::string& text, const GuiOptions& options, int limit) {
    GuiStyle look = skinNow().textField;
    // The height of one line is taken from a sample letter, and no text is passed to reserve(), so
    // the field keeps its size while someone types.
    if (look.fixedHeight <= 0) look.fixedHeight = look.sizeOf("A").y;
    return textField(reserve({}, look, options), text, limit);
}
std::string Gui::textArea(const std::string& text, const GuiOptions& options, int limit, const GuiStyle* style) {
    return textArea(reserve(text, style ? *style : skinNow().textArea, options), text, limit, style);
}
float Gui::horizontalSlider(float value, float left, float right, const GuiOptions& options) {
    return horizontalSlider(reserve({}, skinNow().horizontalSlider, options), value, left, right);
}
void Gui::space(float pixels) {
    Cell* cell = next(false);
    if (!cell || !layingOut()) return;
    // Serves as an index below: a column gets its space in height (1), a row in width (0). With
    // all three sizes equal, the space neither shrinks nor grows.
    bool vertical = gui().open.empty() || gui().open.back()->vertical;
    cell->least[vertical] = cell->wanted[vertical] = cell->greatest[vertical] = pixels;
}

void Gui::beginArea(Rect rect, std::string_view text, const GuiStyle* style) {
    Gui_& g = gui();
    if (style || !text.empty()) control(rect, text, style ? *style : skinNow().box, false, false, false);
    Cell* area;
    static Cell none;
    if (layingOut()) {
        // An area is a root of its own, so it takes no room among the cells around it. Its
        // rectangle starts at 0, 0 because the group pushed below moves the origin there.
        g.roots.push_back(std::make_unique<Cell>());
        area = g.roots.back().get();
        area->group = true;
        area->rect = {0, 0, rect.width, rect.height};
    } else if (g.nextRoot < g.roots.size()) {
        area = g.roots[g.nextRoot++].get();
    } else {
        none = {};
        area = &none;
    }
    pushGroup(rect, {});
    g.open.push_back(area);
}
void Gui::endArea() {
    endCells();
    popGroup();
}
void Gui::beginRow() { beginCells(false, {}); }
void Gui::endRow() { endCells(); }

Vector2 Gui::beginScrollView(Vector2 position, const GuiOptions& options) {
    beginCells(true, options);
    Cell& cell = *gui().open.back();
    if (layingOut()) {
        cell.scrolls = true;
        cell.stretch[0] = cell.stretch[1] = true;
        cell.padding = 0;
        // Applied a second time, as the stretching just set would override what the options said
        // about it in beginCells().
        applyOptions(cell, options);
        // An empty group that endScrollView() can pop, so that both passes stay balanced.
        pushGroup({}, {});
        return position;
    }
    // The size of the content follows from where its cells ended up. They are placed from 0 in a
    // scrolling cell, so the furthest edges are the size.
    Rect content{0, 0, 0, 0};
    for (auto& child : cell.cells) {
        content.width = std::max(content.width, child->rect.x + child->rect.width);
        content.height = std::max(content.height, child->rect.y + child->rect.height);
    }
    if (content.width <= cell.rect.width) content.width = 0; // a vertical bar alone brings no horizontal one
    return beginScrollView(cell.rect, position, content);
}
Rect Gui::lastRect() { return gui().last; }

const std::vector<Gui::Shown>& Gui::shown() { return gui().shown; }

static const World::AtEnd forgetPicture{[] {
    gui().drawing.clear();
    gui().shown.clear();
}};

void Gui::runFrame(Vector2 screen) {
    Gui_& g = gui();
    g.screen = screen;
    // Cleared before the early return below, so that the last picture disappears when no component
    // is left to draw.
    g.drawing.clear();
    g.shown.clear();
    std::vector<Component*> now = World::Instance().running(ImmediateGui);
    if (now.empty()) return;
    // Held as Refs, because a call may destroy components that are still to come in the list.
    std::vector<Ref<Component>> callers(now.begin(), now.end());
    std::vector<GuiEvent> events;
    auto add = [&](GuiEventKind kind) -> GuiEvent& {
        GuiEvent& event = events.emplace_back();
        event.kind = kind;
        return event;
    };
    Vector2 moved = Input::mouseMovement();
    // In the frame of the press itself a movement is not yet a drag. Its y is turned over, as the
    // GUI counts downwards.
    if (moved.x != 0 || moved.y != 0)
        add(Input::mouseButton(0) && !Input::mouseButtonDown(0) ? GuiEventKind::MouseDrag : GuiEventKind::MouseMove)
            .movement = {moved.x, -moved.y};
    for (int button = 0; button < 3; ++button) {
        // Down goes before up, so a click that begins and ends within one frame still reaches
        // press() as both.
        if (Input::mouseButtonDown(button)) add(GuiEventKind::MouseDown).button = button;
        if (Input::mouseButtonUp(button)) add(GuiEventKind::MouseUp).button = button;
    }
    if (Input::wheel() != 0) add(GuiEventKind::Wheel).movement = {0, Input::wheel()};
    for (const KeyStroke& stroke : Input::keyStrokes()) {
        GuiEvent& event = add(stroke.down ? GuiEventKind::KeyDown : GuiEventKind::KeyUp);
        event.key = stroke.key;
        event.shift = stroke.shift;
        event.control = stroke.control;
        event.text = stroke.text;
    }
    // Comes last, so the picture already shows what this frame's input changed.
    add(GuiEventKind::Draw);
    // Turns y over: on a screen 600 high, a mouse at 580 from below is at 20 from above.
    g.pointer = {Input::mousePosition().x, screen.y - Input::mousePosition().y};
    for (const GuiEvent& event : events) {
        bool draws = event.kind == GuiEventKind::Draw;
        // Drawing goes from the greatest depth to the least, so the least ends on top; input goes
        // the other way, so what lies on top is asked first. Of depths 0 and 5, 5 is drawn first
        // and 0 gets the click first. Components that set no depth count as 0.
        std::stable_sort(callers.begin(), callers.end(), [&](const Ref<Component>& a, const Ref<Component>& b) {
            int depthA = g.depths[a.instanceId()], depthB = g.depths[b.instanceId()];
            return draws ? depthA > depthB : depthA < depthB;
        });
        bool used = false;
        for (const Ref<Component>& caller : callers) {
            // An earlier call may have destroyed this one, or switched it off.
            auto isOn = [&] { return caller && caller->isActiveAndEnabled(); };
            if (!isOn()) continue;
            // Cells live for one component and one event. They are made in the layout call and
            // read in the one after it.
            g.roots.clear();
            g.event = event;
            g.event.kind = GuiEventKind::Layout;
            call(caller);
            arrangeRoots();
            // Asked again, since the layout call runs the component's code too.
            if (!isOn()) continue;
            g.event = event;
            // Components further down are still called, but with a used event, so their controls
            // do not react to it.
            if (used) g.event.use();
            call(caller);
            used |= g.event.kind == GuiEventKind::Used;
        }
        // Frees the mouse even when the control that held it no longer appears and so could not do
        // it in press().
        if (event.kind == GuiEventKind::MouseUp && event.button == 0) g.hot = 0;
    }
    g.caller = nullptr;
}

void Gui::draw() {
    Gui_& g = gui();
    if (g.drawing.empty()) return;
    // Maps the screen to the range from -1 to 1 with y turned over. On a width of 800, x = 400
    // gives 400 * 2 / 800 - 1 = 0, and y = 0 gives 1, the upper edge.
    const float matrix[16] = {2 / g.screen.x, 0, 0, 0, 0, -2 / g.screen.y, 0, 0, 0, 0, 1, 0, -1, 1, 0, 1};
    g.drawing.draw(matrix);
}
}
