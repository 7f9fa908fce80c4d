#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "core/Core.h"
#include "engine/math/Math.h"

namespace Tolvar::SDK {

/// Channels of a picture, one bit each.
enum class ChannelMask : uint8_t { R = 1, G = 2, B = 4, A = 8, RGBA = 15 };

namespace ExChannelMask {

inline constexpr int Channels = 4;

bool Contains(ChannelMask mask, int channel);
int GetChannelsUsed(ChannelMask mask);
const std::vector<std::string_view>& Names();
/// Returns the channel's name, or "?" for an invalid index.
std::string_view GetChannelName(int index);
/// 1 for each channel in the mask and 0 for the others, or the other way round.
Color GetVectorMask(ChannelMask mask, bool inversed = false);
/// Returns a matrix that keeps the channels in the mask and zeroes the others, or the reverse if `inversed`.
Matrix4 GetMatrixMask(ChannelMask mask, bool inversed = false);

}  // namespace ExChannelMask

}  // namespace Tolvar::SDK
