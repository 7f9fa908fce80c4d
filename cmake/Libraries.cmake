find_package(PkgConfig REQUIRED)
find_package(fmt REQUIRED)
find_package(glm REQUIRED)
find_package(ZLIB REQUIRED)
find_package(GTest REQUIRED)
pkg_check_modules(PLATFORM REQUIRED IMPORTED_TARGET sdl2 epoxy freetype2 harfbuzz libutf8proc openal vorbisfile
                  libcrypto)

add_library(libraries INTERFACE)
target_include_directories(libraries INTERFACE ${CMAKE_SOURCE_DIR}/src)
target_link_libraries(libraries INTERFACE fmt::fmt glm::glm ZLIB::ZLIB PkgConfig::PLATFORM)

include(cmake/Precompiled.cmake)

# town_library(NAME [libraries it uses]): everything in src/NAME.
function(town_library name)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${name}/*.cpp)
  add_library(${name} STATIC ${sources})
  target_link_libraries(${name} PUBLIC libraries ${ARGN})
  town_use_precompiled(precompiled ${name})
endfunction()

# town_program(NAME libraries...): a program from all sources of the calling folder.
function(town_program name)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS *.cpp)
  add_executable(${name} ${sources})
  target_link_libraries(${name} PRIVATE ${ARGN})
  target_compile_definitions(${name} PRIVATE CONTENT_FOLDERS="${CONTENT_FOLDERS}")
  town_use_precompiled(precompiled ${name})
  add_dependencies(${name} content)
endfunction()
