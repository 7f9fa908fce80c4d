# The sources of a topic folder include much the same headers, so they are compiled together, as one unit. Names in
# anonymous namespaces must therefore be unique within a folder.
#
# CMake's own UNITY_BUILD includes the sources by their full paths, which would keep clones from sharing the compiler
# cache. The units written here use relative paths.

option(TOWN_BATCH "Compile each folder as one unit; turn off for editors and to find missing includes" ON)

# A folder with more sources than this is split into units of equal size, so that no unit takes much over 10 seconds.
set(TOWN_BATCH_SOURCES 12)
set(TOWN_BATCH_TESTS 4)

# town_sources(RESULT folders...): sets RESULT to the files to compile for everything below the folders, which are
# relative to the project's root.
function(town_sources result)
  list(TRANSFORM ARGN REPLACE ".+" "${CMAKE_SOURCE_DIR}/\\0/*.cpp" OUTPUT_VARIABLE patterns)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR} ${patterns})
  set(units "")
  set(topics "")
  foreach(source ${sources})
    if(NOT TOWN_BATCH)
      list(APPEND units ${CMAKE_SOURCE_DIR}/${source})
    else()
      get_filename_component(topic ${source} DIRECTORY)
      list(APPEND topics ${topic})
      list(APPEND sources_of_${topic} ${source})
    endif()
  endforeach()
  list(REMOVE_DUPLICATES topics)
  foreach(topic ${topics})
    town_write_batches(batches ${topic} ${sources_of_${topic}})
    list(APPEND units ${batches})
  endforeach()
  set(${result} ${units} PARENT_SCOPE)
endfunction()

# town_write_batches(RESULT TOPIC sources...): writes the units for one folder and sets RESULT to their paths.
function(town_write_batches result topic)
  set(limit ${TOWN_BATCH_SOURCES})
  if(topic MATCHES "^tests")
    set(limit ${TOWN_BATCH_TESTS})
  endif()
  list(LENGTH ARGN count)
  math(EXPR size "(${count} - 1) / ((${count} - 1) / ${limit} + 1) + 1")
  math(EXPR last "${count} - 1")
  set(units "")
  foreach(first RANGE 0 ${last} ${size})
    list(SUBLIST ARGN ${first} ${size} lines)
    list(TRANSFORM lines REPLACE "^(src|tests|samples/src)/(.+)" "#include \"\\2\"\n")
    list(JOIN lines "" text)
    list(LENGTH units number)
    set(unit ${CMAKE_BINARY_DIR}/batches/${topic}-${number}.cpp)
    file(CONFIGURE OUTPUT ${unit} CONTENT "${text}")
    list(APPEND units ${unit})
  endforeach()
  set(${result} ${units} PARENT_SCOPE)
endfunction()
