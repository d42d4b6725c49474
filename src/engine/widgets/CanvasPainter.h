#pragma once
#include "engine/widgets/Graphic.h"
#include "engine/widgets/Image.h"
#include <optional>

namespace engine {

class Camera;

// Walks canvases in the one order of drawing and hits, builds what is marked, and draws.
class CanvasPainter {
public:
    struct Item {
        enum Kind : uint8_t { Shape, BeginMask, EndMask } kind = Shape;
        bool takesHits = true;
        uint8_t masks = 0; // so many clip it
        int sort = 0;      // of its canvas
        int mask = -1;     // the innermost one, among the items
        float alpha = 1;   // of the groups above
        CanvasRenderer* renderer = nullptr;
        Graphic* graphic = nullptr;
    };
    // From back to front. Ends in front of what is hidden or dying.
    static void collect(Canvas& root, std::vector<Item>& items);

    // Gives a renderer its shape, and its former one back: each of them has memory of its own.
    static void swapTriangles(CanvasRenderer& renderer, std::vector<UiVertex>& triangles);

    // Builds all that is marked, once a frame before drawing; what is marked meanwhile waits.
    static void buildAll();
    static void drawOverlays(Vector2 screen);
    static void draw(Canvas& canvas, const Matrix4& view, const Matrix4& projection, Vector3 eye, Vector2 picture,
                     LayerMask mask);
    // Whether one of the camera's canvases hides all that was drawn before that camera.
    static bool isCovered(const Camera& camera);

    // The shape that a mask clips to; children may stand outside of its rectangle.
    static bool letsThrough(const std::vector<Item>& items, const Item& item, Vector2 screen, const Camera* camera);

private:
    // The last item that fills the whole picture and lets nothing through: what lies below it needn't be drawn.
    static std::optional<size_t> findCover(const std::vector<Item>& items, const Matrix4& toPicture, Vector2 size,
                                           LayerMask mask);
};

}
