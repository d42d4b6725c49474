/*
 * Gives scripts their lines in the player's language and, for a script from the bundle, loads code
 * and lines as two assets. parse() turns the stored JSON into a table keyed by two hashes, add()
 * merges it into the one localizer that all scripts of this player share, and getMessage() looks
 * lines up there. A table must therefore be merged before its script shows a line, because
 * getMessage() throws for a line or language it doesn't know.
 */
#include "script/player/MirelFennicPlayer.h"
#include "app/Configs.h"
#include "assets/SceneResources.h"
#include "base/Convert.h"
#include "base/Json.h"
#include "core/Diagnostics.h"
#include "engine/Stream.h"
#include "engine/files/Bundle.h"
#include "script/compiler/ScriptMessages.h"

namespace Common::FennicScript {

using engine::nextFrame;
using engine::Routine;

// --- lines

MirelFennicPlayer::MessageLocalizer::Table MirelFennicPlayer::MessageLocalizer::parse(const std::string& stored) {
    base::Value json = base::readJson(Fennic::ScriptMessages::decryptStr(stored));
    const base::Value* lines = json.isMap() ? json.find("message") : nullptr;
    if (!lines) throw std::runtime_error("ローカライズjsonの形式が不正です。");
    Table table;
    for (auto line : lines->asMap()) {
        // For {"message": {"intro:3": {"en": "Hi"}}} the outer key is the hash of "intro:3" and
        // the inner one that of "en". getMessage() has to build both keys in the same way.
        auto& texts = table[base::hashName(line.key.text())];
        for (auto text : line.value.asMap())
            texts.emplace(base::hashName(text.key.text()), text.value.isNull() ? "" : text.value.asText());
    }
    return table;
}

void MirelFennicPlayer::MessageLocalizer::add(Table table) { localizeTable_.merge(table); }

std::string MirelFennicPlayer::MessageLocalizer::getMessage(const std::string& prefix, int id) const {
    std::string key = prefix + ":" + base::toText(id);
    auto line = localizeTable_.find(base::hashName(key));
    if (line != localizeTable_.end()) {
        auto text = line->second.find(base::hashName(base::toLower(Configs::Language())));
        if (text != line->second.end()) return text->second;
    }
    throw std::runtime_error("There is no line \"" + key + "\" in this language.");
}

std::shared_ptr<Fennic::BCMessageLocalizer> MirelFennicPlayer::registerMessageLocalizer() {
    // Whoever shows the lines may change between them.
    messageLocalizer_->RenderMessage([player = weak_from_this()](std::string message) {
        // The player owns the localizer, so a strong pointer in this callback would keep both
        // alive for ever. If the player is gone or has no callback, the line gets an empty
        // Routine.
        auto self = std::static_pointer_cast<MirelFennicPlayer>(player.lock());
        return self && self->renderMessage_ ? self->renderMessage_(std::move(message)) : Routine();
    });
    return messageLocalizer_;
}

void MirelFennicPlayer::takeMessages(const std::string& json) { messageLocalizer_->add(MessageLocalizer::parse(json)); }

void MirelFennicPlayer::registerBindFunctions(FunctionUtil::FunctionBinder& binder) { MirelFennicBinder::bind(binder); }

// --- loading

Routine MirelFennicPlayer::loadByteDataAssetBandleData(std::string scriptName, std::shared_ptr<base::Bytes> to) {
    // Script "intro" with the language "EN" needs the asset "intro_stringtable_en.json".
    std::string table = scriptName + "_stringtable_" + base::toLower(Configs::Language()) + ".json";
    auto script = SceneResources::loadAsync<engine::TextAsset>(scriptName);
    auto lines = SceneResources::loadAsync<engine::TextAsset>(table);
    std::string failure;
    if (!script) {
        failure = "byteDataAsset is null";
    } else {
        auto byteCode = script->run(), messages = lines->run(); // side by side
        co_await byteCode;
        co_await messages;
        if (!byteCode.result() || !*byteCode.result()) {
            failure = "byteDataAsset is null";
        } else if (!messages.result() || !*messages.result()) {
            failure = "localizeAsset is null";
        } else {
            // The job on the pool gets its own copy of the text and so doesn't depend on the
            // asset.
            std::string stored((*messages.result())->text());
            auto parse = [stored] { return MessageLocalizer::parse(stored); };
            if (auto parsed = co_await engine::Stream<MessageLocalizer::Table>::onPool(parse).run())
                messageLocalizer_->add(*parsed);
            else
                failure = "localizeAsset can't be read";
        }
        // A script without its lines isn't handed over: *to stays empty, which counts as missing.
        if (failure.empty()) *to = byteCodeOf((*byteCode.result())->bytes(), scriptName);
    }
    if (!failure.empty()) Diagnostics::Error::warn(scriptName + "の読み込みに失敗しました。 \n" + failure);
}

}
