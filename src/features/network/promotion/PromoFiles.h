#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/data/JsonObject.h"
#include "engine/drawing/Texture.h"
#include "engine/routines/Routine.h"
#include "presentation/images/GifSprite.h"

namespace Tolvar::SDK {

enum class PromoType : uint8_t { lanscape, icon, portrait };
enum class PromoFormat : uint8_t { None, jpg, gif };

/// One picture of a promoted game, and its copy on the device. FileController runs all reads and writes one at a time.
class LoadedBase : public Counted {
public:
    using Bytes = std::vector<uint8_t>;

    static std::string BasePath();

    virtual std::string FileName() const { return Name + (format == PromoFormat::jpg ? ".ra2" : ".gif"); }
    virtual std::string RemoteName() const { return Name + '.' + FormatName(); }
    std::string FullPath() const { return BasePath() + FileName(); }
    /// Returns whether the picture is in memory.
    virtual bool Loaded() const { return false; }
    /// Returns whether the picture is in memory, or stored in a file of more than 3000 bytes. The file's length is read
    /// only once in a run.
    bool IsLoaded() const;
    /// Stores a download. Returns false if it isn't usable for this record or can't be written.
    virtual Routine<bool> Store(Bytes download) = 0;
    virtual void Delete();
    /// Releases the picture in memory.
    virtual void UnTexture() {}

    Shared<JsonObject> Serialize() const;
    /// Reads everything but the file code.
    void Deserialize(const Shared<JsonObject>& record);

    /// The file code.
    const std::string Name;
    /// 0 marks a record that is no longer configured.
    uint8_t Percent = 0;
    uint8_t Active = 0;
    int Width = 0, Height = 0;
    PromoFormat format = PromoFormat::None;
    PromoType type = PromoType::lanscape;

protected:
    explicit LoadedBase(std::string code) : Name(std::move(code)) {}

    /// Replaces the stored file. Logs a failure and returns false.
    Routine<bool> WriteFile(Bytes content);
    std::string DescribeLoadError(const std::exception& error) const;

private:
    const char* FormatName() const { return format == PromoFormat::gif ? "gif" : "jpg"; }

    mutable uint64_t storedLength = 0;
};

/// A still picture. It is stored as RGB pixels from the bottom row up, followed by its width and height as 16-bit
/// little-endian numbers.
class LoadedPromo final : public LoadedBase {
public:
    explicit LoadedPromo(std::string code) : LoadedBase(std::move(code)) {}

    std::string FileName() const override { return Name + ".ra2"; }
    bool Loaded() const override;
    Routine<bool> Store(Bytes download) override;
    void UnTexture() override;

    Routine<bool> Save(Gpu::Pixels picture);
    /// Returns the picture, which this record owns, or none. A damaged file is deleted.
    Routine<Ref<Texture>> GetTextureAsync();

private:
    Ref<Texture> Unpack(Bytes file);

    Owned<Texture> texture;
};

/// An animated picture. It is stored as it was downloaded.
class LoadedGif final : public LoadedBase {
public:
    explicit LoadedGif(std::string code) : LoadedBase(std::move(code)) {}

    bool Loaded() const override { return !frames.empty(); }
    Routine<bool> Store(Bytes download) override;
    /// Releases the frames, but leaves the file on the device.
    void Delete() override;

    Routine<bool> Save(Bytes file) { return WriteFile(std::move(file)); }
    /// Returns the stored file, or nothing.
    Routine<std::optional<Bytes>> GetTextureAsync();
    /// Returns the frames, whose textures this record owns. The list is empty if the file is missing or damaged.
    Routine<std::vector<GifSprite::Frame>> GetTexturesAsync();

private:
    std::vector<GifSprite::Frame> frames;
    std::vector<Owned<Texture>> textures;
};

}  // namespace Tolvar::SDK
