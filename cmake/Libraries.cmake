find_package(PkgConfig REQUIRED)
find_package(fmt REQUIRED)
find_package(glm REQUIRED)
find_package(ZLIB REQUIRED)
find_package(GTest REQUIRED)
pkg_check_modules(PLATFORM REQUIRED IMPORTED_TARGET sdl2 epoxy freetype2 harfbuzz libutf8proc openal vorbisfile
                  libcrypto)

add_library(libraries INTERFACE)
target_include_directories(libraries INTERFACE src src/framework src/features)
target_link_libraries(libraries INTERFACE fmt::fmt glm::glm ZLIB::ZLIB PkgConfig::PLATFORM)

include(cmake/Batches.cmake)
include(cmake/Precompiled.cmake)

# town_library(FOLDER [libraries that it uses]): builds src/FOLDER as a library named after the folder's last part.
# It also records which libraries are within its reach, for tools/check-includes.
function(town_library folder)
  get_filename_component(name ${folder} NAME)
  town_sources(sources src/${folder})
  add_library(${name} STATIC ${sources})
  target_link_libraries(${name} PUBLIC libraries ${ARGN})
  town_use_precompiled(precompiled ${name})

  set(reach ${name})
  foreach(used ${ARGN})
    get_target_property(inherited ${used} REACH)
    list(APPEND reach ${inherited})
  endforeach()
  list(REMOVE_DUPLICATES reach)
  set_target_properties(${name} PROPERTIES REACH "${reach}")
  list(JOIN reach " " reach)
  set_property(GLOBAL APPEND_STRING PROPERTY TOWN_LAYERS "${folder} ${reach}\n")
endfunction()

# town_program(NAME libraries...): builds a program from all sources of the calling folder.
function(town_program name)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS *.cpp)
  add_executable(${name} ${sources})
  target_link_libraries(${name} PRIVATE ${ARGN})
  target_compile_definitions(${name} PRIVATE CONTENT_FOLDERS="${CONTENT_FOLDERS}")
  town_use_precompiled(precompiled ${name})
  add_dependencies(${name} content)
endfunction()
