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

# draw_atlases(RESULT LISTS FOLDER FORMAT): draws one atlas into FOLDER for each art list in the folder LISTS, and sets
# RESULT to the files that are made. FORMAT is `pixels`, which the game reads fast, or `png`.
function(draw_atlases result source atlases format)
  file(GLOB lists CONFIGURE_DEPENDS ${source}/*.json)
  set(files "")
  foreach(list ${lists})
    get_filename_component(name ${list} NAME_WE)
    add_custom_command(
      OUTPUT ${atlases}/${name}.${format} ${atlases}/${name}.json
      COMMAND draw-atlas ${list} ${icons} ${atlases}/${name}.${format}
      DEPENDS draw-atlas ${list} ${icons}
      DEPFILE ${atlases}/${name}.d
      COMMENT "Drawing atlas ${name}")
    list(APPEND files ${atlases}/${name}.${format} ${atlases}/${name}.json)
  endforeach()
  # The game would still find the atlas of a list that is gone.
  file(GLOB old ${atlases}/*.${format} ${atlases}/*.json)
  list(REMOVE_ITEM old ${files})
  if(old)
    file(REMOVE ${old})
  endif()
  set(${result} ${files} PARENT_SCOPE)
endfunction()

draw_atlases(drawn ${CMAKE_SOURCE_DIR}/content/art ${SHARE}/generated/atlas pixels)

# Delivered atlases lie in a folder of their own, with their catalogue. The folder can be put on a web server as it is.
set(delivery ${SHARE}/delivery)
draw_atlases(delivered ${CMAKE_SOURCE_DIR}/content/art/delivered ${delivery}/atlas pixels)
add_custom_command(
  OUTPUT ${delivery}/catalogue.json
  COMMAND ${CMAKE_COMMAND} -DFOLDER=${delivery} "-DFILES=${delivered}" -P ${CMAKE_SOURCE_DIR}/cmake/WriteCatalogue.cmake
  DEPENDS ${delivered} ${CMAKE_SOURCE_DIR}/cmake/WriteCatalogue.cmake
  COMMENT "Writing the catalogue of delivered content"
  VERBATIM)

add_custom_target(content ALL DEPENDS ${drawn} ${delivery}/catalogue.json)

# The fonts come from Debian's packages and are shipped with the game.
foreach(font Comfortaa-Bold.ttf DejaVuSans.ttf DejaVuSans-Bold.ttf DejaVuSansMono.ttf)
  find_file(path_of_${font} ${font} PATHS /usr/share/fonts/truetype PATH_SUFFIXES comfortaa dejavu REQUIRED)
  file(COPY ${path_of_${font}} DESTINATION ${SHARE}/generated/fonts)
endforeach()

install(DIRECTORY content/ DESTINATION share/town/content PATTERN art EXCLUDE PATTERN docs EXCLUDE PATTERN *.md EXCLUDE)
install(DIRECTORY ${SHARE}/generated ${delivery} DESTINATION share/town REGEX "atlas/.*\\.d$" EXCLUDE)
