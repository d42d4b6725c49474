#pragma once
#include "engine/files/TextForm.h"

namespace engine {

// For a class of data assets that is a list of things. People write "@Class" and below it a line for each thing; a
// function beside the class turns that into its fields, for the packer alone. The game reads only those.
//
//     static const engine::DataLines lines{"UnitActionData", [](const auto& node, const auto& folder) { … }};
struct DataLines {
    // `folder` is where the file lies in its bundle, "enemies/": references to others there begin with it. What is
    // wrong is thrown as TextForm::Error.
    using Read = base::Value (*)(const TextForm::Node& node, const std::string& folder);

    DataLines(const char* className, Read read);
    static Read find(std::string_view className); // null: its fields are written as they are
};

}
