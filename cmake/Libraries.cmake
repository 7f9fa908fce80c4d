find_package(PkgConfig REQUIRED)
find_package(fmt REQUIRED)
find_package(glm REQUIRED)
find_package(ZLIB REQUIRED)
find_package(GTest REQUIRED)
pkg_check_modules(PLATFORM REQUIRED IMPORTED_TARGET sdl2 epoxy freetype2 harfbuzz libutf8proc openal vorbisfile
                  libcrypto libzstd)

add_library(libraries INTERFACE)
target_include_directories(libraries INTERFACE src src/framework src/features)
target_compile_definitions(libraries INTERFACE ZLIB_CONST)
target_link_libraries(libraries INTERFACE fmt::fmt glm::glm ZLIB::ZLIB PkgConfig::PLATFORM)
target_link_libraries(libraries INTERFACE Recast Detour)

pkg_check_modules(NETWORK REQUIRED libcurl libssl)
pkg_check_modules(PICTURES REQUIRED libpng libturbojpeg)
target_link_libraries(libraries INTERFACE ${NETWORK_LINK_LIBRARIES} ${PICTURES_LINK_LIBRARIES})

include(cmake/Batches.cmake)
include(cmake/Precompiled.cmake)

# town_library(FOLDER [libraries that it uses]): builds src/FOLDER as a library named after the folder's last part.
# It also records which libraries are within its reach, for tools/check-includes.
function(town_library folder)
  get_filename_component(name ${folder} NAME)
  town_sources(sources src/${folder})
  add_library(${name} STATIC ${sources})
  target_link_libraries(${name} PUBLIC libraries ${ARGN})
  if(name STREQUAL "engine")
    # Scripts spend most of their time in the engine's loops over pixels, samples and sprites, and the engine rarely
    # changes, so it is optimised even in the debug build. A precompiled header must match that setting.
    target_compile_options(engine PRIVATE $<$<CONFIG:Debug>:-O1>)
    target_compile_options(precompiled-engine PRIVATE $<$<CONFIG:Debug>:-O1>)
    town_use_precompiled(precompiled-engine engine)
  else()
    town_use_precompiled(precompiled ${name})
  endif()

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
  town_use_precompiled(precompiled ${name})
  add_dependencies(${name} content)
endfunction()
