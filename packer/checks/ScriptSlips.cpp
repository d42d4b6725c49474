/*
 * Reads one script through the lexer, a line's tokens at a time, and throws a ContentError at the
 * first mistake. next() turns the lexer's warnings and exceptions into refusals; checkLine()
 * judges a line by its first token and keeps what later lines need: a stack of open blocks, the
 * functions, the labels and the jumps. Whether a jump has its label can be told only behind the
 * last line, so checkLabels() runs last.
 */
#include "packer/Assets.h"
#include "packer/Scripts.h"
#include "script/compiler/BCLexer.h"
#include <optional>
#include <set>

namespace packer {

namespace fs = std::filesystem;

namespace {

using Token = BCLexer::Token;

class Slips {
public:
    Slips(const fs::path& file, const std::string& text) : file_(file), lexer_(text + "\n") {
        const std::string path = file.generic_string(); // samples show such lines on purpose, and battles none at all
        mayPassOver_ =
            path.find("/scriptAssets/sample/") != path.npos || path.find("/scriptAssets/battle/") != path.npos;
    }

    void check() {
        for (std::vector<Token> line;;) {
            // Asked before the token is read: a token can run over several lines, and a refusal is
            // to name the line where it begins.
            const int at = lexer_.Line();
            line.push_back(next(at));
            if (line.back().code != EndOfText && line.back().code != u'\n') continue;
            const bool isOver = line.back().code == EndOfText;
            line.pop_back();
            if (!line.empty()) checkLine(line);
            line.clear();
            if (isOver) break;
        }
        if (!open_.empty()) refuseOpen();
        checkLabels();
    }

private:
    struct Open {
        std::string word;
        int line, column;
    };

    [[noreturn]] void refuse(int line, const std::string& what) const { throw ContentError(file_, what, line); }

    // The next token, which begins on line `at`.
    Token next(int at) {
        // Stays empty if the lexer throws. Its warnings are judged first, and the text of the
        // exception counts only where there is none.
        std::optional<Token> token;
        std::string failure;
        try {
            token = lexer_.yylex();
        } catch (const std::runtime_error& error) {
            failure = error.what();
        }
        if (!lexer_.WarningLines().empty()) {
            const int line = lexer_.WarningLines().front();
            const std::string& warning = lexer_.WarningMsgList().front();
            // What stands behind the last colon. Without a colon rfind gives npos, and npos + 1 is
            // 0, so the whole warning is taken.
            const std::string sign = warning.substr(warning.rfind(':') + 1);
            if (warning.find("文字列") != warning.npos) refuse(line, "a text has no second \" on its line");
            if (warning.find("識別子") != warning.npos) refuse(line, "\"" + sign + "\" means nothing in a script");
            // A warning on a later line than this means that the token ran on, as a { without its
            // } does; then the line where it began is the one to name.
            if (line == at) refuse(line, "a line that is shown can't hold " + sign);
            refuse(at, "this { has no }, or what is shown holds a sign that it can't: " + sign + " on line " +
                           std::to_string(line));
        }
        if (failure.ends_with("message")) refuse(at, "this { has no }");
        if (!token) refuse(at, failure);
        // checkLine() reads the value of a MESSAGE without asking whether there is one, and relies
        // on this.
        if (token->code == MESSAGE && !token->value) refuse(token->line, "there is nothing between { and }");
        const bool isOpening = token->code == IF || token->code == FUNCTION_START;
        // The lexer stands behind the word by now: at position 6, after an "end" of 3 letters, the
        // column is 3.
        if (isOpening || token->code == FUNCTION_END)
            column_ = lexer_.CurPosInLine() - static_cast<int>(token->text.size());
        return *token;
    }

    void checkLine(const std::vector<Token>& line) {
        const Token& first = line.front();
        if (first.code == FUNCTION_START) {
            if (!open_.empty()) refuseOpen();
            checkFunction(line);
            open_.push_back({"func", first.line, column_});
            // Functions count from 1 and no number comes twice, so equal labels in two functions
            // stay apart; 0 is the top level.
            ++scope_;
        } else if (first.code == IF) {
            open_.push_back({"if", first.line, column_});
        } else if (first.code == ELSE || first.code == ELIF) {
            if (open_.empty() || open_.back().word != "if") refuse(first.line, "this belongs to no \"if\"");
        } else if (first.code == FUNCTION_END) {
            if (open_.empty()) refuse(first.line, "this \"end\" ends nothing");
            // Who indents shows what it is to end: should one be missing, it is that of this "if".
            if (!suspect_ && open_.back().column > column_) suspect_ = open_.back();
            if (open_.back().word == "func") isInFunction_ = false;
            open_.pop_back();
            if (open_.empty()) suspect_.reset();
        } else if (first.code == u'*' && line.size() == 2 && line[1].value) {
            if (!labels_[*line[1].value].insert(scope()).second)
                refuse(first.line, "the label \"" + *line[1].value + "\" is there twice");
        } else if (first.code == MESSAGE && line.size() == 1 && !mayPassOver_ &&
                   first.value->find("\\@") == std::string::npos) {
            refuse(first.line, "this line is passed over: end it with \\@, which waits for a tap");
        } else if (first.code == GOTO && line.size() == 2 && line[1].code == STRING && line[1].value) {
            // Only a jump to a plain text is noted, together with its scope, which is no longer
            // known when checkLabels() runs.
            jumps_.push_back({*line[1].value, first.line, scope()});
        }
    }

    // Needs a suspect or an open block. With an "if" at column 0, another at 4 and a single "end"
    // at 0, the stack gives that "end" to the inner "if" and keeps the outer one. As 4 is more
    // than 0, the inner one became the suspect, and it is named here.
    void refuseOpen() const {
        const Open& open = suspect_ ? *suspect_ : open_.back();
        refuse(open.line, "this \"" + open.word + "\" has no \"end\"");
    }

    void checkFunction(const std::vector<Token>& line) {
        isInFunction_ = true;
        std::set<std::string> names;
        // The token at 1 is the function's name, and the identifiers behind it are its parameters.
        for (size_t i = 1; i < line.size(); ++i) {
            if (line[i].code != IDENTIFIER || !line[i].value) continue;
            const std::string& name = *line[i].value;
            if (i > 1 && !names.insert(name).second)
                refuse(line[i].line, "the parameter \"" + name + "\" is there twice");
            if (i > 1) continue;
            const auto [known, isNew] = functions_.emplace(name, line[i].line);
            if (!isNew)
                refuse(line[i].line, "there is a function \"" + name + "\" on line " + std::to_string(known->second));
        }
    }

    // Labels are known within their function, or at top level.
    int scope() const { return isInFunction_ ? scope_ : 0; }
    void checkLabels() const {
        for (const auto& [label, line, scope] : jumps_) {
            const auto known = labels_.find(label);
            if (known != labels_.end() && known->second.contains(scope)) continue;
            refuse(line, known == labels_.end()
                             ? "there is no label *" + label
                             : "*" + label + " lies in another function, where nobody can go from here");
        }
    }

    struct Jump {
        std::string label;
        int line, scope;
    };
    const fs::path& file_;
    BCLexer lexer_;
    std::vector<Open> open_;
    std::optional<Open> suspect_;
    std::map<std::string, int> functions_;
    std::map<std::string, std::set<int>> labels_;
    std::vector<Jump> jumps_;
    int scope_ = 0, column_ = 0;
    bool isInFunction_ = false, mayPassOver_ = false;
};

}

void checkSlips(const fs::path& file, const std::string& text) { Slips(file, text).check(); }

}
