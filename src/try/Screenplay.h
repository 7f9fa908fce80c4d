#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace Try {

/// One line of a script: a command and its arguments. A text in quotes is one word, and keeps its quotes.
struct Line {
    int number;
    std::string text;
    std::vector<std::string> words;

    std::string_view Command() const { return words.front(); }
    bool Has(size_t word) const { return word < words.size(); }
    /// Throws a Failure when the word is missing.
    const std::string& Word(size_t word) const;
    /// Returns `otherwise` if the word is missing. Throws a Failure if it isn't a number.
    double Number(size_t word, double otherwise) const;
    double Number(size_t word) const;
    /// Returns the rest of the line from this word on, without enclosing quotes.
    std::string Rest(size_t word) const;
};

/// The reason why a line of the script didn't work, as it is printed.
class Failure : public std::runtime_error {
public:
    using runtime_error::runtime_error;
};

/// Splits one line into words, without its comment.
Line ReadLine(const std::string& text, int number);
/// Reads all lines of a file except empty ones and comments. Throws a Failure if the file can't be read.
std::vector<Line> ReadScript(const std::string& path);

std::string Unquote(std::string_view word);

}  // namespace Try
