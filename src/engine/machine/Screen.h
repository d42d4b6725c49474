#pragma once
#include "engine/Math.h"
#include "engine/drawing/Texture.h"
#include <string>
#include <vector>

namespace engine {

class Component;
class Object;

enum class Orientation { Portrait = 1, PortraitUpsideDown, LandscapeLeft, LandscapeRight, Automatic };

// The picture that the player sees, and its settings.
struct Screen {
    static int width(); // pixels of the set resolution, whatever the window's size
    static int height();
    static Vector2 size() { return {float(width()), float(height())}; }
    static void setResolution(int width, int height); // pointers, screen and camera pixels follow at once

    // The device's own screen: it was turned, or its window has another size. In which resolution it is drawn says
    // whoever sees that it `isDeviceNew`: nobody has set one since.
    static void setDeviceSize(int width, int height);
    static bool isDeviceNew();

    static Orientation orientation();
    static void setOrientation(Orientation orientation);
    static bool verticalSync();
    static void setVerticalSync(bool on);
    static int antiAliasing(); // 0, 2 or 4 samples
    static void setAntiAliasing(int samples);

    // Frames may skip draw calls, never calls: nobody looks at them.
    static void setDrawn(bool drawn);
    static bool isDrawn();

    // All of what this frame shows. At the frame's end it holds cameras, widgets and the immediate GUI.
    static Picture picture();
    static Ref<Texture2D> capture();
    static void savePicture(const std::string& file); // written by a thread; done at the latest when the program ends
    static void finishPictures();

    // What a player could name: texts that can be seen, and objects on the screen.
    struct Sight {
        std::string text;
        bool isName = false;
        Vector2 middle;
    };
    static std::vector<Sight> look();

    // The target that stands for the screen. Draws it first where this frame has not.
    static const gpu::Target& target();
};

}
