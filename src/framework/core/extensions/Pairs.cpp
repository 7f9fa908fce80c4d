/*
 * Draws random values from the two ranges through the shared generator, and describes both pairs
 * to the type system as named numbers.
 */
#include "core/extensions/Pairs.h"

#include "engine/chance/Random.h"

namespace Tolvar::SDK {

float FloatPair::GetRandom() const { return Random::Shared().Between(Left, Right); }
int IntPair::GetRandom() const { return Random::Shared().Whole(Left, Right); }

namespace {

// Each row ties a name to a member's kind and offset, so it must follow any change of that
// member's type.
constexpr Field FloatParts[] = {{"Left", FieldTraits<float>::Kind, offsetof(FloatPair, Left)},
                                {"Right", FieldTraits<float>::Kind, offsetof(FloatPair, Right)}};
constexpr Field IntParts[] = {{"Left", FieldTraits<int>::Kind, offsetof(IntPair, Left)},
                              {"Right", FieldTraits<int>::Kind, offsetof(IntPair, Right)}};

}  // namespace
}  // namespace Tolvar::SDK

// Constant initialisation makes these usable by static initialisers in any other file.
constinit const Engine::NumbersKind Engine::FieldTraits<Tolvar::SDK::FloatPair>::Kind{Tolvar::SDK::FloatParts};
constinit const Engine::NumbersKind Engine::FieldTraits<Tolvar::SDK::IntPair>::Kind{Tolvar::SDK::IntParts};
