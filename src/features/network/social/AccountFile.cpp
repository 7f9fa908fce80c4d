/*
 * Reads an account file strictly, as a small state machine driven by JsonReader's callbacks.
 * `person` is the object being filled, `field` the member awaiting its text, and the list flags
 * tell the user from the friends. Anything unexpected throws through Expect.
 */
#include "network/social/AccountFile.h"

#include <algorithm>

#include "engine/text/JsonReader.h"

namespace Tolvar::SDK::Network {

namespace {

/// Receives the parts of the file from a JsonReader.
class AccountParser {
public:
    // Reading starts in the constructor's body because the callbacks need all members initialised.
    explicit AccountParser(std::string_view text) : reader(text) { reader.Read(*this); }

    void StartObject() {
        // A person still open means that the brace stands where a text belongs.
        Expect(person == nullptr, "a text");
        other = {};
        person = isInList ? &other : &file.user;
    }
    void Key(std::string_view name) {
        field = name == "id" ? &person->socialID : name == "name" ? &person->name : nullptr;
        // The exchange marks the list as seen, so a second "friends" is refused.
        isListNext = name == "friends" && !isInList && !std::exchange(hasList, true);
        Expect(isListNext || (field != nullptr && field->empty()), "another name");
    }
    void Text(std::string_view text) {
        Expect(field != nullptr, "a person in braces");
        *std::exchange(field, nullptr) = text;
    }
    void EndObject() {
        // Checked at the end because the members may come in any order.
        Expect(!person->socialID.empty(), "an id");
        // Of two friends with the same id, the first is kept.
        if (isInList && std::ranges::count(file.friends, other.socialID, &SocialData::socialID) == 0) {
            file.friends.push_back(other);
        }
        person = nullptr;
    }
    void StartArray() {
        Expect(std::exchange(isListNext, false), "a text");
        isInList = true;
        person = nullptr;
    }
    void EndArray() {
        isInList = false;
        // Members after the list belong to the user again.
        person = &file.user;
    }
    // An unquoted id such as 42 is taken as "42".
    void Number(int64_t number) { Text(std::to_string(number)); }
    void Number(double) { Expect(false, "a text"); }
    void Bool(bool) { Expect(false, "a text"); }
    void Null() { Expect(false, "a text"); }

    AccountFile file;

private:
    void Expect(bool isMet, std::string_view expected) {
        if (!isMet) throw JsonError(reader.Line(), expected);
    }

    JsonReader reader;
    SocialData other;              // the friend that is being read
    SocialData* person = nullptr;  // the one whose members are being read
    std::string* field = nullptr;  // takes the next text
    bool hasList = false, isListNext = false, isInList = false;
};

}  // namespace

AccountFile AccountFile::Read(std::string_view text) { return AccountParser(text).file; }

}  // namespace Tolvar::SDK::Network
