/*
 * Converts a profile to its stored text and back: ZipFile packs it under the password and
 * StringUtils encodes the bytes, while decoding undoes these steps in reverse order with the same
 * password.
 */
#include "player/profile/PlayerProfile.h"

#include "core/data/General.h"
#include "core/data/StringUtils.h"
#include "player/archive/ZipFile.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

void PlayerProfile::Init(Player& owner) { player = &owner; }

// Changing these two constants would make every stored profile unreadable.
std::string PlayerProfile::GetPassword(std::string_view piece) { return std::string("wZ4-Tm9!hu").append(piece) + '7'; }

std::string PlayerProfile::GetPassword() { return GetPassword(General::ZipPassword()); }

std::string PlayerProfile::EncodeProfile(const ProfileDictionary& profile, const std::string& password) {
    return StringUtils::Encode(ZipFile::Save(profile, password));
}

ProfileDictionary PlayerProfile::DecodeProfile(std::string_view text, const std::string& password) {
    ProfileDictionary profile;
    DecodeProfile(profile, text, password);
    return profile;
}

bool PlayerProfile::DecodeProfile(ProfileDictionary& profile, std::string_view text, const std::string& password) {
    ZipFile archive;
    const bool isOpen = archive.Load(StringUtils::Decode(text), password);
    // Replaces the caller's dictionary even when the archive didn't open, so old entries never mix
    // with the entries that were read.
    profile = std::move(archive);
    return isOpen;
}

}  // namespace Tolvar::SDK
