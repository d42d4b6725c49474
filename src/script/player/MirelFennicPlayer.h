#pragma once
#include "script/player/FennicPlayer.h"

namespace Common::FennicScript {

using MessageCallback = std::function<engine::Routine(std::string message)>; // the script waits until it is over

// The player of all scripts of the game: with their lines in the player's language and the functions that every script
// may call.
class MirelFennicPlayer : public Fennic::FennicPlayer {
public:
    // The lines of all scripts that were loaded, by hashes of "script:number" and language.
    class MessageLocalizer : public Fennic::BCMessageLocalizer {
    public:
        using Table = std::unordered_map<base::Hash, std::unordered_map<base::Hash, std::string>>;

        static Table parse(const std::string& stored); // plain or enciphered; on any thread
        void add(Table table);                         // what a line has already stays
        std::string getMessage(const std::string& prefix, int id) const override;

    private:
        Table localizeTable_;
    };

    void setRenderMessageCallback(MessageCallback callback) { renderMessage_ = std::move(callback); }

protected:
    void registerBindFunctions(FunctionUtil::FunctionBinder& binder) override;
    std::shared_ptr<Fennic::BCMessageLocalizer> registerMessageLocalizer() override;
    void takeMessages(const std::string& json) override;
    engine::Routine loadByteDataAssetBandleData(std::string scriptName, std::shared_ptr<base::Bytes> to) override;

private:
    std::shared_ptr<MessageLocalizer> messageLocalizer_ = std::make_shared<MessageLocalizer>();
    MessageCallback renderMessage_;
};

// Waits, fades, chance, texts, and a store that scripts share.
struct MirelFennicBinder {
    static void bind(FunctionUtil::FunctionBinder& binder);
};

}
