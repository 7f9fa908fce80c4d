/*
 * Splits a script into lines of words and reads the words as texts or numbers. ReadScript counts
 * every line of the file from 1 but keeps only those with words, so Command can take the first
 * word unchecked. Rest returns to the trimmed text, because the words no longer show how many
 * spaces were between them.
 */
#include "try/Screenplay.h"

#include <fmt/format.h>

#include <fstream>
#include <utility>

#include "engine/text/NumberText.h"
#include "engine/text/Utf8.h"

namespace Try {

const std::string& Line::Word(size_t word) const {
    if (!Has(word)) throw Failure(fmt::format("\"{}\" needs more than that: see src/try/README.md", Command()));
    return words[word];
}

double Line::Number(size_t word) const {
    std::string_view digits = Word(word);
    if (digits.starts_with('+')) digits.remove_prefix(1);
    const auto parsed = Engine::ParseDouble(digits);
    if (!parsed) throw Failure(fmt::format("\"{}\" is no number", digits));
    return *parsed;
}

double Line::Number(size_t word, double otherwise) const { return Has(word) ? Number(word) : otherwise; }

std::string Line::Rest(size_t word) const {
    size_t start = text.find(Word(0));
    // Each search starts behind the word before, so repeated words are told apart: in `type a a
    // b`, Rest(2) begins at the second a.
    for (size_t i = 0; i < word; ++i) start = text.find(Word(i + 1), start + words[i].size());
    return Unquote(text.substr(start));
}

std::string Unquote(std::string_view word) {
    if (word.size() >= 2 && word.front() == '"' && word.back() == '"') word = word.substr(1, word.size() - 2);
    return std::string(word);
}

Line ReadLine(const std::string& text, int number) {
    Line line{number, {}, {}};
    std::string word;
    bool isQuoted = false;
    size_t end = 0;
    // A # starts a comment only outside quotes, and only at the beginning or after a space: `tap
    // a#1 # first` keeps a#1.
    for (; end < text.size() && (isQuoted || text[end] != '#' || (end > 0 && text[end - 1] != ' ')); ++end) {
        const char letter = text[end];
        if (letter == '"') isQuoted = !isQuoted;
        if (letter == ' ' && !isQuoted) {
            if (!word.empty()) line.words.push_back(std::exchange(word, {}));
        } else {
            word += letter;
        }
    }
    if (!word.empty()) line.words.push_back(word);
    line.text = Engine::Utf8::Trim(std::string_view(text).substr(0, end));
    return line;
}

std::vector<Line> ReadScript(const std::string& path) {
    std::ifstream file(path);
    if (!file) throw Failure("There is no script " + path);
    std::vector<Line> lines;
    std::string text;
    for (int number = 1; std::getline(file, text); ++number) {
        Line line = ReadLine(text, number);
        if (!line.words.empty()) lines.push_back(std::move(line));
    }
    return lines;
}

}  // namespace Try
