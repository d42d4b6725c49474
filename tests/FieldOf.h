#pragma once
#include "engine/Component.h"
#include "engine/Fields.h"
#include <stdexcept>

// A field of a component by its name, as templates have it.
template <class T>
T& fieldOf(engine::Component& component, const std::string& name) {
    struct Finder : engine::Fields {
        std::string name;
        void* found = nullptr;
        void field(const char* n, void* at, const engine::FieldType&, const engine::FieldNote&) override {
            if (name == n) found = at;
        }
    } finder;
    finder.name = name;
    component.fields(finder);
    if (!finder.found) throw std::runtime_error("no field " + name);
    return *static_cast<T*>(finder.found);
}
