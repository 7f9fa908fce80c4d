/*
 * Formats named values for a recorded call, each after a space and with quotes around whatever
 * isn't a number.
 */
#include "services/sdk/Sdk.h"

namespace Tolvar::SDK {

std::string SdkStandIn::Listed(const SdkValues& values) const {
    std::string list;
    if (!isRecording) return list;
    for (const auto& [name, value] : values) {
        const char* quote = value.IsNumber() ? "" : "'";
        list += fmt::format(" {}={}{}{}", name, quote, value.To<std::string>(), quote);
    }
    return list;
}

}  // namespace Tolvar::SDK
