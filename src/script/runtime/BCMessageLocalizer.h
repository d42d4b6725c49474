#pragma once
#include "engine/Routine.h"
#include <functional>
#include <string>

namespace Fennic {

// Turns a script's lines into text, and hands them to whoever shows them.
class BCMessageLocalizer {
public:
    using RenderMessageFunc = std::function<engine::Routine(std::string message)>; // over when the line is over

    virtual ~BCMessageLocalizer() = default;
    void RenderMessage(RenderMessageFunc renderMessage) { renderMessage_ = std::move(renderMessage); }

    // `prefix` is the script's name, `id` the line's number in it.
    virtual bool isExistString(const std::string& prefix, int id) const;
    virtual std::string getMessage(const std::string& prefix, int id) const;
    virtual engine::Routine procedureMessage(const std::string& prefix, int id);

protected:
    RenderMessageFunc renderMessage_;
};

}
