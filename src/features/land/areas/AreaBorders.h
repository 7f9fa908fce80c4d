#pragma once

#include <array>

#include "core/extensions/Pairs.h"
#include "core/runtime/DelayPriority.h"
#include "engine/drawing/Sprite.h"
#include "engine/drawing/SpriteView.h"
#include "engine/scene/SceneObject.h"
#include "engine/values/Value.h"

namespace Tolvar::SDK {

/// The template of the pieces that `AreaPrefabBorders` lays along the edges of an area.
class AreaBorderBase : public Component {
public:
    enum class Side { North, East, South, West };
    /// What happens to the length that whole pieces leave over. `NotChanged` leaves it at the end, `Fit` spreads the
    /// pieces, `Stretch` also widens them, and `Upscale` enlarges them on all axes.
    enum class Arrange { NotChanged, Stretch, Fit, Upscale };

    /// Chooses the sprite of a piece.
    class IDirectionalSprite : public Counted {
    public:
        static void Describe(TypeBuilder<IDirectionalSprite>& type);

        virtual Ref<Sprite> GetSprite(Side side) const = 0;
        /// Returns the text under which design tools list this source.
        virtual std::string Label() const = 0;
    };

    static void Describe(TypeBuilder<AreaBorderBase>& type);

    /// Makes this copy of the template a piece of `side` that fits into `room`. Returns the length that it takes, or 0
    /// if it doesn't fit. The piece stands at its final place only after `Arranged`.
    virtual float Choose(Side side, float room) = 0;
    /// Called once the piece has been placed.
    virtual void Arranged(Side) {}
    /// Returns where the piece stands within its length, from 0 to 1.
    virtual float Pivot() const { return 0.5f; }

    Ref<SpriteView> Renderer;
    Arrange ArrangeType = Arrange::NotChanged;
};

class SpriteSingle final : public AreaBorderBase::IDirectionalSprite {
public:
    static void Describe(TypeBuilder<SpriteSingle>& type);

    Ref<Sprite> GetSprite(AreaBorderBase::Side) const override { return sprite; }
    std::string Label() const override;

private:
    Ref<Sprite> sprite;
};

/// One sprite for the east and west sides, and one for the north and south sides.
class SpriteTwoDirectional final : public AreaBorderBase::IDirectionalSprite {
public:
    static void Describe(TypeBuilder<SpriteTwoDirectional>& type);
    std::string Label() const override;

    Ref<Sprite> GetSprite(AreaBorderBase::Side side) const override;

private:
    Ref<Sprite> spriteX, spriteZ;
};

class SpriteFourDirectional final : public AreaBorderBase::IDirectionalSprite {
public:
    static void Describe(TypeBuilder<SpriteFourDirectional>& type);

    Ref<Sprite> GetSprite(AreaBorderBase::Side side) const override { return sprites.at(static_cast<size_t>(side)); }
    std::string Label() const override { return "4 Dir"; }
    /// Returns the name of the side that the sprite at `index` belongs to.
    static std::string GetLabel(size_t index);

private:
    std::array<Ref<Sprite>, 4> sprites;
};

class SpriteRandom final : public AreaBorderBase::IDirectionalSprite {
public:
    static void Describe(TypeBuilder<SpriteRandom>& type);
    std::string Label() const override { return "Random"; }

    Ref<Sprite> GetSprite(AreaBorderBase::Side side) const override;

private:
    std::vector<Ref<Sprite>> sprites{nullptr};
};

class SpriteRandomDirectional final : public AreaBorderBase::IDirectionalSprite {
public:
    static void Describe(TypeBuilder<SpriteRandomDirectional>& type);
    std::string Label() const override { return "Random Directional"; }

    Ref<Sprite> GetSprite(AreaBorderBase::Side side) const override;

private:
    std::vector<Shared<IDirectionalSprite>> sprites{MakeShared<SpriteTwoDirectional>()};
};

/// A border piece that takes one of several variants: among those that fit, one of the highest priority, by weight.
class AreaBorder final : public AreaBorderBase {
public:
    /// A step that is applied to each finished piece.
    class IOnGenerate : public Counted {
    public:
        static void Describe(TypeBuilder<IOnGenerate>& type);

        virtual void Apply() const = 0;
    };

    class DestroyComponent final : public IOnGenerate {
    public:
        static void Describe(TypeBuilder<DestroyComponent>& type);

        void Apply() const override;

    private:
        Ref<Component> component;
    };

    class SetValue final : public IOnGenerate {
    public:
        static void Describe(TypeBuilder<SetValue>& type);

        void Apply() const override;

    private:
        Ref<Component> component;
        std::string fieldName;
        Value value;
    };

    class Variant : public Counted {
    public:
        static void Describe(TypeBuilder<Variant>& type);

        virtual float SizeMin() const = 0;
        virtual float SizeMax() const = 0;
        virtual void Init(AreaBorderBase& piece, Side side) const = 0;

        Shared<IDirectionalSprite> Sprite = MakeShared<SpriteTwoDirectional>();
        std::vector<Shared<IOnGenerate>> OnGenerate;
        float Pivot = 0.5f;
        /// The share of `SizeMin` to which a piece may be squeezed at the end of a side.
        float MinSizePercentage = 0.8f;
        DelayPriority Priority = DelayPriority::Normal;
        float Weight = 1;
    };

    /// A piece that runs along its side.
    class Fence final : public Variant {
    public:
        static void Describe(TypeBuilder<Fence>& type);

        float SizeMin() const override { return size; }
        float SizeMax() const override { return size; }
        void Init(AreaBorderBase& piece, Side side) const override;

    private:
        float size = 1;
    };

    /// A piece that faces the camera, with a random scale and offset.
    class Object final : public Variant {
    public:
        static void Describe(TypeBuilder<Object>& type);

        float SizeMin() const override { return size.Left; }
        float SizeMax() const override { return size.Right; }
        void Init(AreaBorderBase& piece, Side side) const override;

    private:
        FloatPair size{1, 1}, scale{1, 1};
        bool randomizeSide = true;
        float positionRandomOffset = 0.2f;
    };

    static void Describe(TypeBuilder<AreaBorder>& type);

    float Choose(Side side, float room) override;
    void Arranged(Side side) override;
    float Pivot() const override { return chosen->Pivot; }

private:
    std::vector<Shared<Variant>> variants{MakeShared<Fence>()};
    std::vector<Shared<IOnGenerate>> onGenerate;

    Ref<Variant> chosen;
};

/// A border piece that shows one of several sprites, facing the camera.
class AreaBorderBillboard final : public AreaBorderBase {
public:
    struct Variant {
        static void Describe(TypeBuilder<Variant>& type);

        Ref<Engine::Sprite> Sprite;
        float SizeMin = 0.4f, SizeMax = 2, SizePadding = 0, Scale = 1;
        bool RandomizeSide = true;
        float PositionRandomOffset = 0.2f;
    };

    static void Describe(TypeBuilder<AreaBorderBillboard>& type);

    float Choose(Side side, float room) override;
    void Arranged(Side side) override;
    float Pivot() const override { return pivot; }

private:
    std::vector<Variant> variants;
    float pivot = 0;

    Variant chosen;
};

/// A fence piece with one sprite for the two sides that face the camera and one for the other two.
class AreaBorderFence final : public AreaBorderBase {
public:
    static void Describe(TypeBuilder<AreaBorderFence>& type);

    float Choose(Side, float room) override { return gap <= room ? gap : 0; }
    void Arranged(Side side) override;

private:
    Ref<Sprite> fenceFront, fenceBack;
    float gap = 1.5f;
};

}  // namespace Tolvar::SDK
