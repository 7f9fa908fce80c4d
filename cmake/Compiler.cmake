if(NOT CMAKE_CXX_COMPILER_ID STREQUAL "Clang")
  message(FATAL_ERROR "Build with clang 19: g++ 12 destroys lambda captures twice in co_await statements.")
endif()

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)

option(TOWN_SANITIZE "Build with the address and undefined-behaviour sanitizers" OFF)

# Line tables are enough for stack traces and make links quick.
set(CMAKE_CXX_FLAGS_RELWITHDEBINFO "-O2 -g1 -DNDEBUG")
set(CMAKE_CXX_FLAGS_DEBUG "-O0 -g1 -D_GLIBCXX_ASSERTIONS")

add_compile_options(-Wall -Wextra -Wshadow -Wnon-virtual-dtor -Woverloaded-virtual
                    -Wno-deprecated-declarations  # libstdc++ 12 deprecates what its own stable_sort uses
                    -fdiagnostics-color=always)
# Tile noise and walk curves are defined in single precision, so products and sums stay apart.
add_compile_options(-ffp-contract=off)
add_link_options(-fuse-ld=lld)

if(TOWN_SANITIZE)
  add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer)
  add_link_options(-fsanitize=address,undefined)
  add_compile_definitions(TOWN_SANITIZED)
endif()

# One cache for all build folders and clones: paths below the source folder don't count.
find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1
                                  CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime,locale
                                  ${CCACHE})
  add_compile_options(-ffile-prefix-map=../../= -ffile-compilation-dir=.)  # src/..., whichever clone compiled it
endif()
