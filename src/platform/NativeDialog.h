#pragma once
#include "engine/Component.h"
#include "engine/Stream.h"
#include <functional>
#include <string>

// The system's own dialogs answer later, with messages to a scene object that bears the class's name. Of each kind one
// can be open; a second one is refused. Each passes on one answer at most, and then it is gone.
class NativeDialog : public engine::Component {
public:
    void destroyed() override;

protected:
    // Null, with a line in the log, where one of this kind is open already.
    template <class T>
    static T* open(const char* refusal) {
        return static_cast<T*>(openAs(engine::ClassInfo::of<T>(), refusal));
    }
    template <class T>
    static T* current() {
        return static_cast<T*>(find(engine::ClassInfo::of<T>()));
    }
    bool keepIf(bool opened); // over scene changes; else it goes at once
    void close();

private:
    static NativeDialog* openAs(const engine::ClassInfo& type, const char* refusal);
    static NativeDialog* find(const engine::ClassInfo& type);
};

class AppCoreInfoAlert : public NativeDialog {
public:
    static bool show(const std::string& title, const std::string& msg, const std::string& button,
                     std::function<void()> callback);
    static void close(); // as if it had been answered
    void resv(const std::string&);
    void fields(engine::Fields& f) override;

private:
    std::function<void()> callback_;
};

class AppCoreInfoAppReview : public NativeDialog {
public:
    enum class AgreeState { None, Later, Accept, Denial };
    struct Texts {
        std::string appId, title, message, accept, deny, later;
    };
    static void initialize();
    static void resetAgreeState();
    static bool show(int daysSinceInstall, int launches, int remindDays, const Texts& texts,
                     std::function<void(int)> callback, bool ignoresConditions);
    void onClickDialogButton(const std::string& button);
    void fields(engine::Fields& f) override;

private:
    std::function<void(int)> callback_;
};

class AppCoreInfoDatePicker : public NativeDialog {
public:
    using Callback = std::function<void(bool decided, const std::string& date)>;
    static bool show(const std::string& title, const std::string& decide, const std::string& cancel, Callback callback);
    static void close(bool decided, const std::string& date);
    void decide(const std::string& date) { answer(true, date); }
    void cancel(const std::string& date) { answer(false, date); }
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    void answer(bool decided, const std::string& date);
    Callback callback_;
};

class AppCoreInfolLocalNotificationAuthorize : public NativeDialog {
public:
    static bool authorize(std::function<void(bool)> callback); // which usually runs before this returns
    static void close(bool granted);
    void decide(const std::string&) { close(true); }
    void cancel(const std::string&) { close(false); }
    void fields(engine::Fields& f) override;

private:
    std::function<void(bool)> callback_;
};

class AppCoreInfoSaveGames : public NativeDialog {
public:
    using Callback = std::function<void(const std::string& result)>;
    static bool saveSaveGame(const std::string& key, const std::string& value, Callback callback);
    static bool loadSaveGame(const std::string& key, Callback callback);
    void save(const std::string& result) { answer("saveSaveGame:end", result); }
    void load(const std::string& result) { answer("loadSaveGame:end", result); }
    void fields(engine::Fields& f) override;

private:
    static bool run(const char* method, std::vector<std::string> texts, Callback callback);
    void answer(const char* line, const std::string& result);
    Callback callback_;
};

class AppCoreInfoSNS : public NativeDialog {
public:
    // Posts at each subscription: true = posted, false = given up. It never completes.
    static engine::Stream<bool> postSNS(const std::string& message, const std::string& hashTag,
                                        const std::string& image);
    void success(const std::string&) { answer(true); }
    void cancel(const std::string&) { answer(false); }
    void error(const std::string&);
    void fields(engine::Fields& f) override;

private:
    static bool post(const std::vector<std::string>& texts, const engine::Observer<bool>& observer);
    void answer(bool posted);
    engine::Observer<bool> observer_;
};

namespace Hvc {

class AppCoreInfoAutoAppInstaller : public NativeDialog {
public:
    static bool run(std::string address, std::function<void(int64_t)> progress, std::function<void(bool)> complete);
    void resv(const std::string& progress);
    void ok(const std::string&) { end(true); }
    void ng(const std::string&) { end(false); }
    void fields(engine::Fields& f) override;

private:
    void end(bool installed);
    std::function<void(int64_t)> progress_;
    std::function<void(bool)> complete_;
};

}

// Whether a pen is in use. Stays for the process, and is there only where the device knows pens.
class AppCoreInfoSPenSupport : public engine::Component {
public:
    using ReceiverFunction = std::function<void(bool active)>;
    static AppCoreInfoSPenSupport* Instance();
    static bool IsPenActive();
    static void Receiver(ReceiverFunction function);

    void resv(const std::string& isInactive);
    void enabled() override;
    void appPause(bool paused) override;
    void fields(engine::Fields& f) override;

private:
    void readState();
    ReceiverFunction receiver_;
    bool isPenActive_ = false;
};
