/*
 * Numbers uniform names from 0 in the order they are first asked for, so that values and uniforms
 * match by integer.
 */
#include "engine/gpu/ShaderValue.h"

#include <map>
#include <string>

namespace Engine::Gpu {

int ShaderValue::Name(std::string_view text) {
    static std::map<std::string, int, std::less<>> names;
    const auto found = names.find(text);
    return found != names.end() ? found->second : names.emplace(text, static_cast<int>(names.size())).first->second;
}

}  // namespace Engine::Gpu
