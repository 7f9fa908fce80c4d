/*
 * Packs named strings into a zip archive in memory and reads such archives back from front to
 * back. Save hands each entry to a Writer, which deflates it, encrypts it if there is a password,
 * and grows the archive and its central directory side by side until Finish joins them. Load runs
 * a Reader that consumes a shrinking view of the archive by the entries' own headers and uses the
 * directory only to confirm their names. CutOff ends a truncated read but still counts as a load,
 * while other exceptions make the load fail.
 */
#include "player/archive/ZipFile.h"

#include <zlib.h>

#include <memory>
#include <random>
#include <set>
#include <stdexcept>

#include "engine/log/Log.h"
#include "engine/text/Utf8.h"
#include "player/archive/ZipCipher.h"

namespace Tolvar::SDK {

namespace {

// The escapes are octal, so \10 is the single byte 8.
constexpr std::string_view EntryMark = "PK\3\4", DescriptorMark = "PK\7\10", DirectoryMark = "PK\1\2",
                           EndMark = "PK\5\6";

// Flags and methods of an entry.
constexpr uint32_t IsLocked = 1, HasDescriptor = 8, HasUtf8Name = 0x800;
constexpr uint32_t Stored = 0, Deflated = 8;

constexpr size_t LockSize = 12;  // size of the encryption header, in bytes

/// Limits the unpacked size to guard against zip bombs. A real profile is far smaller.
constexpr size_t MostText = 64 << 20;

/// Appends a little-endian number.
void Put(std::string& to, size_t bytes, size_t number) {
    // The lowest byte goes first, so Put(to, 2, 20) appends the bytes 20 and 0. Bits above the
    // requested width are dropped silently.
    for (; bytes > 0; bytes--, number >>= 8) to += static_cast<char>(number);
}

uint32_t Crc(std::string_view text) {
    return static_cast<uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(text.data()), text.size()));
}

std::string Deflate(std::string_view text) {
    constexpr int Level = 3;
    z_stream stream = {};
    // Negative window bits select raw deflate data without a zlib header or trailer, as zip
    // entries need. Inflate must use the same setting.
    deflateInit2(&stream, Level, Z_DEFLATED, -MAX_WBITS, MAX_MEM_LEVEL, Z_DEFAULT_STRATEGY);
    // deflateBound gives the worst-case size, so the single deflate call below can finish without
    // a loop for more output space.
    std::string packed(deflateBound(&stream, text.size()), '\0');
    stream.next_in = reinterpret_cast<const Bytef*>(text.data());
    stream.avail_in = static_cast<uInt>(text.size());
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = static_cast<uInt>(packed.size());
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

std::string Inflate(std::string_view packed, size_t size) {
    z_stream stream = {};
    inflateInit2(&stream, -MAX_WBITS);
    std::string text(size + 1, '\0');  // the extra byte detects oversized data
    stream.next_in = reinterpret_cast<const Bytef*>(packed.data());
    stream.avail_in = static_cast<uInt>(packed.size());
    stream.next_out = reinterpret_cast<Bytef*>(text.data());
    stream.avail_out = static_cast<uInt>(text.size());
    // Only a stream that ends within size + 1 bytes gives Z_STREAM_END. Anything else returns an
    // empty string, which can't match a nonzero size in Unpack. A stream that ends after exactly
    // size + 1 bytes is returned, and fails the same comparison.
    const int result = inflate(&stream, Z_FINISH);
    text.resize(stream.total_out);
    inflateEnd(&stream);
    if (result != Z_STREAM_END) text.clear();
    return text;
}

class Writer {
public:
    explicit Writer(std::string_view archivePassword) : password(archivePassword) {}

    void Add(std::string_view name, std::string_view text) {
        // The directory records where each entry begins, so this is taken before anything is
        // appended.
        const size_t place = archive.size();
        std::string data = Deflate(text);
        // Locking precedes the header because it adds LockSize bytes, which the packed size
        // written below must include. The checksum is that of the plain text, not of the packed
        // data.
        if (!password.empty()) Lock(data, Crc(text));

        // The local header and the directory record share this run of 26 bytes, so it is built
        // once and appended to both.
        std::string facts;
        Put(facts, 2, 20);  // format version needed to extract
        Put(facts, 2, HasUtf8Name | (password.empty() ? 0 : IsLocked));
        Put(facts, 2, Deflated);
        Put(facts, 4, 0x210000);  // 1 January 1980, the first day that the format knows
        Put(facts, 4, Crc(text));
        Put(facts, 4, data.size());
        Put(facts, 4, text.size());
        Put(facts, 2, name.size());
        Put(facts, 2, 0);
        archive.append(EntryMark).append(facts).append(name).append(data);

        directory.append(DirectoryMark);
        Put(directory, 2, 20);
        directory.append(facts);
        // The comment length, disk number and attributes are all zero, and are written as one
        // 10-byte number.
        Put(directory, 10, 0);
        Put(directory, 4, place);
        directory.append(name);
        count++;
    }

    std::string Finish() {
        // This is the directory's offset, so it must be read before the directory is appended.
        const size_t place = archive.size();
        archive.append(directory).append(EndMark);
        Put(archive, 4, 0);
        // The format wants the number of entries on this disk and then in total, which are equal
        // in a single-part archive.
        Put(archive, 2, count);
        Put(archive, 2, count);
        Put(archive, 4, directory.size());
        Put(archive, 4, place);
        Put(archive, 2, 0);
        // The archive is moved out of the member, so the writer must not be used after Finish.
        return std::move(archive);
    }

private:
    void Lock(std::string& data, uint32_t crc) {
        std::string start;
        while (start.size() < LockSize - 1) start += static_cast<char>(random());
        start += static_cast<char>(crc >> 24);  // lets archivers check the password
        data.insert(0, start);
        // Each entry gets a fresh cipher because the key stream restarts with every entry. The 12
        // header bytes go through it first, and they advance the keys for the data that follows.
        ZipCipher(password).Encrypt(data);
    }

    // This is a view, so the caller's password must outlive the writer.
    std::string_view password;
    std::string archive, directory;
    size_t count = 0;
    std::random_device random;
};

/// Thrown when the archive is truncated.
struct CutOff {};

/// Reads entries sequentially, because a truncated archive has lost its central directory.
class Reader {
public:
    Reader(std::string_view archive, std::string_view archivePassword) : rest(archive), password(archivePassword) {}

    void ReadAll(ProfileDictionary& texts) {
        for (;;) {
            // An archive cut exactly between two entries ends here too, because Take throws CutOff
            // when fewer than four bytes are left.
            const std::string_view mark = Take(4);
            if (mark == DirectoryMark) return CheckDirectory();
            if (mark == EndMark) return;
            if (mark != EntryMark) throw std::runtime_error("there is no entry where one should be");
            ReadEntry(texts);
        }
    }

private:
    /// The checksums don't cover the entries' names, so a damaged name shows only in comparison with the directory.
    void CheckDirectory() {
        // CutOff is caught here rather than in Load, so an archive that lost only part of its
        // directory still counts as whole.
        try {
            // ReadAll has already taken the first record's mark, so the mark is tested at the end
            // of each round, where the next one is taken.
            do {
                Take(24);
                const uint32_t nameSize = Number(2), extraSize = Number(2), commentSize = Number(2);
                Take(12);
                // Erasing each confirmed path makes a name fail if no entry had it or if an
                // earlier record has already used it up.
                if (paths.erase(Take(nameSize)) == 0) throw std::runtime_error("the directory names other entries");
                Take(extraSize + commentSize);
            } while (!paths.empty() && Take(4) == DirectoryMark);
        } catch (const CutOff&) {
            // All entries were read, and the part of the directory that is there agrees with them.
        }
    }

    void ReadEntry(ProfileDictionary& texts) {
        Number(2);
        // Declarators in one statement are initialised from left to right, so the fields are
        // consumed in the order of the header. Reordering them would swap their values.
        const uint32_t flags = Number(2), method = Number(2);
        Number(4);
        uint32_t crc = Number(4), packedSize = Number(4);
        const uint32_t size = Number(4);
        const uint32_t nameSize = Number(2), extraSize = Number(2);
        const std::string_view path = Take(nameSize);
        paths.insert(path);
        Take(extraSize);
        // With this flag the header's packed size is not relied on. The data's length comes from
        // the descriptor's position, and the checksum is read from the descriptor below.
        if ((flags & HasDescriptor) != 0) packedSize = FindDescriptor();
        const std::string_view data = Take(packedSize);
        bool isSizeKnown = true;
        if ((flags & HasDescriptor) != 0) {
            Take(DescriptorMark.size());
            crc = Number(4);
            Number(4);
            isSizeKnown = Number(4) == size;
        }
        // Folders and entries whose header size differs from the descriptor's are skipped only
        // now, when their bytes are consumed and their path is noted for the directory check.
        if (path.ends_with('/') || path.ends_with('\\') || !isSizeKnown) return;

        // Only the part after the last slash is kept. Without a slash rfind returns npos, and npos
        // + 1 wraps to 0, which keeps the whole path.
        std::string name(path.substr(path.rfind('/') + 1));
        if (Utf8::Trim(name).empty()) {
            Log::Info("zip wrong name {}", path);
            return;
        }
        // Every ".txt" is removed, not just one at the end, so "a.txt.b.txt" becomes "a.b".
        for (size_t at = 0; (at = name.find(".txt", at)) != std::string::npos;) name.erase(at, 4);
        // Unpack runs before the insertion, so a damaged entry throws without storing anything. If
        // two paths reduce to the same name, the later entry wins.
        texts.insert_or_assign(std::move(name), Unpack(data, size, crc, method, (flags & IsLocked) != 0));
    }

    std::string Unpack(std::string_view data, size_t size, uint32_t crc, uint32_t method, bool isLocked) {
        // The room is shared by all entries of the archive, so after one of 60 MiB another of 5
        // MiB throws. Testing before subtracting keeps the unsigned room from wrapping, and
        // rejects a huge size before Inflate allocates it.
        if (size > room) throw std::runtime_error("it holds more than a profile could");
        room -= size;
        std::string text(data);
        if (isLocked) {
            ZipCipher(password).Decrypt(text);
            text.erase(0, LockSize);
        }
        if (method == Deflated) text = Inflate(text, size);
        if (method != Stored && method != Deflated) throw std::runtime_error("it is packed in an unknown way");
        // The check byte in the encryption header is not compared, so a wrong password shows up
        // only here, as a wrong size or checksum.
        if (text.size() != size || Crc(text) != crc) throw std::runtime_error("wrong password or damaged data");
        return text;
    }

    /// Some writers store the size only in a descriptor after the data.
    uint32_t FindDescriptor() const {
        // The mark can also occur by chance inside packed data. `rest` starts at the data, so a
        // real descriptor found at offset 57 must give 57 as its packed size, and other matches
        // are passed over. The temporary Reader leaves this one's position alone.
        for (size_t at = 0; (at = rest.find(DescriptorMark, at)) != std::string_view::npos; at++) {
            Reader descriptor(rest.substr(at), {});
            descriptor.Take(8);
            if (descriptor.Number(4) == at) return static_cast<uint32_t>(at);
        }
        throw CutOff();
    }

    std::string_view Take(size_t size) {
        // All reading goes through this check, so a truncated archive raises CutOff instead of
        // reading past its end.
        if (size > rest.size()) throw CutOff();
        const std::string_view taken = rest.substr(0, size);
        rest.remove_prefix(size);
        return taken;
    }
    // Reads a little-endian number from its last byte down, so the bytes 20 and 0 give 0 and then
    // 20.
    uint32_t Number(size_t bytes) {
        const std::string_view taken = Take(bytes);
        uint32_t number = 0;
        while (bytes > 0) number = number << 8 | static_cast<uint8_t>(taken[--bytes]);
        return number;
    }

    std::string_view rest, password;
    std::set<std::string_view> paths;  // of the entries that the directory has yet to confirm
    size_t room = MostText;
};

}  // namespace

std::string ZipFile::Save(const ProfileDictionary& texts, std::string_view password) {
    Writer writer(password);
    for (const auto& [name, text] : texts) writer.Add(name, text);
    writer.Add("fix", "some text fix");  // profile readers expect this as the last entry
    return writer.Finish();
}

bool ZipFile::Load(std::string_view archive, std::string_view password) {
    clear();
    // This is reset before any exit, so an empty or failed load never keeps the result of an
    // earlier one.
    isWhole = false;
    if (archive.empty()) return false;
    try {
        Reader(archive, password).ReadAll(*this);
        // CutOff skips this line, so a truncated archive returns true but is not whole. CutOff
        // doesn't derive from std::exception and therefore has its own handler.
        isWhole = true;
    } catch (const CutOff&) {
    } catch (const std::exception& error) {
        Log::Error("Error reading zip file:\n {}", error.what());
        return false;
    }
    return true;
}

}  // namespace Tolvar::SDK
