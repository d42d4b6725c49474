#pragma once
#include <optional>
#include <string>
#include <vector>

// What the scanner finds in a script. A character that stands for itself is its own token.
enum BCToken : int {
    EndOfText = 0,
    NUMBER = 257,
    FLOAT,
    INTEGER,
    BOOLEAN,
    STRING,
    IDENTIFIER,
    MESSAGE,
    IMPORT,
    LOGOR,
    LOGAND,
    EQ,
    NE,
    GE,
    LE,
    NEG,
    RETURN,
    GOTO,
    JUMPTO,
    IF,
    ELSE,
    ELIF,
    FUNCTION_START,
    FUNCTION_END,
    NAMESPACE
};

// Parts the text of a script into tokens. Characters that the language doesn't know are skipped with a warning, which
// the parser makes an error.
class BCLexer {
public:
    struct Token {
        int code;
        std::optional<std::string> value;
        std::u16string text; // as written, for error texts
        int line;            // on which it begins
    };

    explicit BCLexer(std::string_view text);
    Token yylex(); // throws where the text ends inside a comment, a message or a string

    int Line() const { return line_; }
    int CurPosInLine() const { return static_cast<int>(at_ - lineStart_); } // the column behind the last token
    const std::vector<std::string>& WarningMsgList() const { return warnings_; }
    const std::vector<int>& WarningLines() const { return warningLines_; }

private:
    std::optional<Token> program();
    Token message();
    Token string();
    void skipComment();
    Token token(int code, size_t begin, std::optional<std::string> value = std::nullopt) const;
    bool isNewline(size_t at) const;
    size_t newlineLength(size_t at) const { return text_[at] == u'\r' ? 2 : 1; }
    size_t nameList(size_t at) const; // behind "[name name]", or `at` where there is none
    char16_t look(size_t at) const { return at < text_.size() ? text_[at] : u'\0'; }
    void warn(const std::string& text);

    std::u16string text_;
    size_t at_ = 0, lineStart_ = 0;
    int line_ = 1, tokenLine_ = 1;
    std::vector<std::string> warnings_;
    std::vector<int> warningLines_;
};
