#pragma once
#include "app/Configs.h"
#include "ui/covers/LoadingMark.h"
#include "ui/windows/Toast.h"

// What the files of the frontier's page have in common.
namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

inline void toast(const std::string& message) {
    ::Common::Toast::Root::show(::Common::Toast::Mode::Normal, message, false);
}

// With the sign of a call, which goes however that ends.
template <class Answer>
engine::Stream<Answer> connecting(const engine::Stream<Answer>& call) {
    return engine::Stream<Answer>::defer([call] {
        const auto mark = ::Common::showLoading(::Common::LoadingEffect::Type::Connecting);
        return call.finally([mark] { mark->end(); });
    });
}

}
