# Programs look for content in share/town beside them: what is written by hand, what the content build makes, and the
# sample scenes.
set(SHARE ${CMAKE_BINARY_DIR}/share/town)
file(MAKE_DIRECTORY ${SHARE}/generated)
file(CREATE_LINK ${CMAKE_SOURCE_DIR}/content ${SHARE}/content SYMBOLIC)
file(CREATE_LINK ${CMAKE_SOURCE_DIR}/samples/content ${SHARE}/samples SYMBOLIC)

# The icon set comes from npm.
set(npm ${CMAKE_BINARY_DIR}/npm)
set(icons ${npm}/node_modules/@iconify-json/noto/icons.json)
set(package ${CMAKE_SOURCE_DIR}/tools/art/package.json ${CMAKE_SOURCE_DIR}/tools/art/package-lock.json)
add_custom_command(
  OUTPUT ${icons}
  COMMAND ${CMAKE_COMMAND} -E make_directory ${npm}
  COMMAND ${CMAKE_COMMAND} -E copy ${package} ${npm}
  COMMAND npm ci --prefix ${npm} --prefer-offline --no-audit --no-fund --loglevel error
  COMMAND ${CMAKE_COMMAND} -E touch ${icons}
  DEPENDS ${package}
  COMMENT "Fetching the icon set"
  VERBATIM)

# One atlas for each list in content/art/.
set(atlases ${SHARE}/generated/atlas)
file(GLOB lists CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/content/art/*.json)
foreach(list ${lists})
  get_filename_component(name ${list} NAME_WE)
  add_custom_command(
    OUTPUT ${atlases}/${name}.png ${atlases}/${name}.json
    COMMAND draw-atlas ${list} ${icons} ${atlases}
    DEPENDS draw-atlas ${list} ${icons}
    DEPFILE ${atlases}/${name}.d
    COMMENT "Drawing atlas ${name}")
  list(APPEND drawn ${atlases}/${name}.png)
endforeach()
add_custom_target(content ALL DEPENDS ${drawn})

# The fonts come from Debian's packages and are shipped with the game.
foreach(font Comfortaa-Bold.ttf DejaVuSans.ttf DejaVuSans-Bold.ttf DejaVuSansMono.ttf)
  find_file(path_of_${font} ${font} PATHS /usr/share/fonts/truetype PATH_SUFFIXES comfortaa dejavu REQUIRED)
  file(COPY ${path_of_${font}} DESTINATION ${SHARE}/generated/fonts)
endforeach()

install(DIRECTORY content/ DESTINATION share/town/content PATTERN art EXCLUDE PATTERN docs EXCLUDE PATTERN *.md EXCLUDE)
install(DIRECTORY ${SHARE}/generated DESTINATION share/town REGEX "atlas/.*\\.d$" EXCLUDE)
