/*
 * Gives widget tests a canvas, an event system and simulated input. make and widget build objects
 * at a pixel rect; finger and mouse feed one input change and then run a frame, and tap and click
 * are a press and a release made of two such calls.
 */
#pragma once
#include "engine/World.h"
#include "engine/machine/Screen.h"
#include "engine/widgets/EventSystem.h"
#include "engine/widgets/Image.h"
#include <gtest/gtest.h>

// A screen with a canvas and an event system. Places count from the lower left, in pixels.
struct Page : testing::Test {
    engine::World world;
    engine::Object* canvas = nullptr;
    engine::EventSystem* events = nullptr;

    void SetUp() override {
        // Input is shared by the whole program, so what an earlier test left pressed would reach
        // this one.
        engine::Input::reset();
        engine::Screen::setResolution(720, 1280);
        canvas = engine::Object::createRect("Canvas");
        canvas->add<engine::Canvas>();
        engine::Object* object = engine::Object::create("EventSystem");
        events = object->add<engine::EventSystem>();
        object->add<engine::MouseInputModule>();
        object->add<engine::TouchInputModule>();
    }
    void TearDown() override { engine::Input::reset(); }

    template <class T>
    T* make(const char* name, engine::Rect rect, engine::Transform* parent = nullptr) {
        engine::Object* object = engine::Object::createRect(name, parent ? parent : canvas->transform());
        // With anchors and pivot at the lower left, the position is the rect's own corner, counted
        // from the parent's.
        object->rect()->setAnchors({0, 0}, {0, 0});
        object->rect()->setPivot({0, 0});
        object->rect()->setSizeDelta(rect.size());
        object->rect()->setAnchoredPosition(rect.min());
        return object->add<T>();
    }
    template <class T>
    T* widget(const char* name, engine::Rect rect, engine::Transform* parent = nullptr) {
        // T shares its object with an Image, which is added first.
        return make<engine::Image>(name, rect, parent)->object()->template add<T>();
    }

    void finger(engine::TouchPhase phase, engine::Vector2 at, long id = 0) {
        engine::Input::feedFinger(id, phase, at);
        world.frame();
    }
    void tap(engine::Vector2 at) {
        finger(engine::TouchPhase::Began, at);
        finger(engine::TouchPhase::Ended, at);
    }
    void mouse(bool down, engine::Vector2 at) {
        // Place and button are both fed before the one frame, so it sees them together.
        engine::Input::feedMouse(at);
        engine::Input::feedMouseButton(0, down);
        world.frame();
    }
    void click(engine::Vector2 at) {
        mouse(true, at);
        mouse(false, at);
    }
};
