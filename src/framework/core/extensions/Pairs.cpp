#include "core/extensions/Pairs.h"

#include "engine/chance/Random.h"

namespace Tolvar::SDK {

float FloatPair::GetRandom() const { return Random::Shared().Between(left, right); }
int IntPair::GetRandom() const { return Random::Shared().Whole(left, right); }

namespace {

constexpr Field FloatParts[] = {{"left", FieldTraits<float>::Kind, offsetof(FloatPair, left)},
                                {"right", FieldTraits<float>::Kind, offsetof(FloatPair, right)}};
constexpr Field IntParts[] = {{"left", FieldTraits<int>::Kind, offsetof(IntPair, left)},
                              {"right", FieldTraits<int>::Kind, offsetof(IntPair, right)}};

}  // namespace
}  // namespace Tolvar::SDK

constinit const Engine::NumbersKind Engine::FieldTraits<Tolvar::SDK::FloatPair>::Kind{Tolvar::SDK::FloatParts};
constinit const Engine::NumbersKind Engine::FieldTraits<Tolvar::SDK::IntPair>::Kind{Tolvar::SDK::IntParts};
