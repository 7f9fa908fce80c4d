#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace Try {

/// One line of a script: a command and its words. What stands in quotes is one word and keeps its quotes.
struct Line {
    int number;
    std::string text;
    std::vector<std::string> words;

    std::string_view Command() const { return words.front(); }
    bool Has(size_t word) const { return word < words.size(); }
    /// Throws a Failure when the word is missing.
    const std::string& Word(size_t word) const;
    /// Throws a Failure when there is a word and it is no number.
    double Number(size_t word, double otherwise) const;
    double Number(size_t word) const;
    /// All of the line from a word on, without quotes around it.
    std::string Rest(size_t word) const;
};

/// Why a line didn't work, for the player to read.
class Failure : public std::runtime_error {
public:
    using runtime_error::runtime_error;
};

/// Splits one line into words. What follows a # is left out.
Line ReadLine(const std::string& text, int number);
/// Empty lines and what follows a # are left out.
std::vector<Line> ReadScript(const std::string& path);

std::string Unquote(std::string_view word);

}  // namespace Try
