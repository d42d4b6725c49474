#pragma once
#include <stdexcept>
#include <string>
#include <vector>

namespace Script {

// The words of a script. A character that stands for itself has its own code.
class Lexer {
public:
    enum Token : int {
        END_OF_INPUT = 0,
        NUMBER = 257,
        FLOAT,
        INTEGER,
        BOOLEAN,
        STRING,
        IDENTIFIER,
        MESSAGE,
        IMPORT,
        LOGOR = 266,
        LOGAND,
        EQ,
        NE,
        GE,
        LE,
        RETURN = 276,
        GOTO,
        GOSUB,
        IF = 280,
        ELSE,
        EXITSUB,
        FUNCTION_START,
        FUNCTION_END,
        NAMESPACE,
        BROKEN_OFF // the text ends within a comment, a text or a message
    };
    struct Word {
        int code = 0;
        std::string value;
        int line = 1; // once it has been read
    };

    explicit Lexer(const std::string& text);
    ~Lexer();

    const Word& word(size_t ahead = 0) const { return words_[std::min(at_ + ahead, words_.size() - 1)]; }
    const Word& at(size_t index) const { return words_[std::min(index, words_.size() - 1)]; }
    size_t position() const { return at_; }
    Word take();
    static int Line() { return line_g; } // one count for all of them: who gives up leaves it where it stands

private:
    class Scanner;
    static inline int line_g = 1;
    std::vector<Word> words_;
    size_t at_ = 0;
};

}
