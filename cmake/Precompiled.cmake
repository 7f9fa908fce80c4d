# Heavy headers of the libraries are parsed once, for sources and for tests; files include what they need all the same.
#
# CMake could share a precompiled header between targets by itself, but it names it by its full path, and then clones
# in different folders can't share their compiler cache. For the same reason the cache looks at the .sum file, which
# says what the header was made from, and not at the header, which holds paths. So no header of ours belongs here: the
# cache would not notice when it changes.

# town_precompiled(NAME headers... [LIBRARIES ...])
function(town_precompiled name)
  cmake_parse_arguments(PARSE_ARGV 1 given "" "" LIBRARIES)
  set(folder ${CMAKE_BINARY_DIR}/CMakeFiles/${name}.dir)
  file(CONFIGURE OUTPUT ${folder}/Empty.cpp CONTENT "")
  file(CONFIGURE OUTPUT ${folder}/cmake_pch.hxx.pch.sum
       CONTENT "${given_UNPARSED_ARGUMENTS} ${CMAKE_CXX_COMPILER_VERSION} ${fmt_VERSION} ${GTest_VERSION}")
  add_library(${name} OBJECT ${folder}/Empty.cpp)
  target_link_libraries(${name} PRIVATE libraries ${given_LIBRARIES})
  target_compile_options(${name} PRIVATE "SHELL:-Xclang -fno-pch-timestamp")
  target_precompile_headers(${name} PRIVATE ${given_UNPARSED_ARGUMENTS})
endfunction()

# town_use_precompiled(NAME TARGET)
function(town_use_precompiled name target)
  set(header CMakeFiles/${name}.dir/cmake_pch.hxx.pch)
  target_compile_options(${target} PRIVATE "SHELL:-include-pch ${header}")
  get_target_property(sources ${target} SOURCES)
  set_property(SOURCE ${sources} APPEND PROPERTY OBJECT_DEPENDS ${CMAKE_BINARY_DIR}/${header})
endfunction()

set(heavy <algorithm> <any> <array> <charconv> <cmath> <condition_variable> <coroutine> <filesystem> <functional>
          <iomanip> <map> <memory> <mutex> <optional> <set> <span> <sstream> <string> <string_view> <tuple>
          <unordered_map> <unordered_set> <utility> <variant> <vector> <fmt/format.h>)
town_precompiled(precompiled ${heavy})
town_precompiled(precompiled-engine ${heavy})
town_precompiled(precompiled-tests ${heavy} <gmock/gmock.h> <gtest/gtest.h> LIBRARIES GTest::gmock)
