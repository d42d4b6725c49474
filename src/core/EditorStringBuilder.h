#pragma once
#include <string>
#include <string_view>

namespace Sub {

// Development tools write load reports here. In the game it keeps nothing.
class EditorStringBuilder {
public:
    static EditorStringBuilder& Get() {
        static EditorStringBuilder instance_g_;
        return instance_g_;
    }
    void Append(std::string_view) {}
    std::string ToString() const { return ""; }
};

}
