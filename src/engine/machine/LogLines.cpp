#include "engine/machine/LogLines.h"

namespace engine {

Stream<base::LogLine> logLines() {
    return Stream<base::LogLine>::create([](Observer<base::LogLine> observer) {
        auto listener = std::make_shared<base::LogListener>([observer](const base::LogLine& line) {
            Dispatcher::postToMain([observer, line] {
                if (!observer.isDisposed()) observer.next(line);
            });
        });
        return Subscription::onDispose([listener]() mutable { listener.reset(); });
    });
}

}
