# One folder, one module. Sources are found by folder, so a new file needs no entry anywhere.
# Modules are plain sets of objects: programs link all of them, so registrations beside a class are never lost.

# Around a program's own parts (FOLDER) stands its main.cpp, which is left out so that tests can use the parts.
function(add_module name)
  cmake_parse_arguments(M "" "FOLDER" "USES;LIBRARIES" ${ARGN})
  if(NOT M_FOLDER)
    set(M_FOLDER ${name})
  endif()
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${M_FOLDER}/*.cpp)
  list(FILTER sources EXCLUDE REGEX "/main\\.cpp$")
  if(NOT sources)
    add_library(${name} INTERFACE)
    target_link_libraries(${name} INTERFACE ${M_USES} ${M_LIBRARIES})
    remember_modules(${name} ${M_USES})
    return()
  endif()
  add_library(${name} OBJECT ${sources})
  target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR})
  target_link_libraries(${name} PUBLIC ${M_USES} ${M_LIBRARIES} PRIVATE warnings)
  if(EXISTS ${CMAKE_SOURCE_DIR}/${M_FOLDER}/precompiled.h)
    target_precompile_headers(${name} PRIVATE ${M_FOLDER}/precompiled.h)
  endif()
  remember_modules(${name} ${M_USES})
endfunction()

# Objects don't pass through other modules: a program must name every module below those it uses.
function(remember_modules name)
  set(all ${name})
  foreach(used ${ARGN})
    get_property(below GLOBAL PROPERTY ${used}_MODULES)
    list(APPEND all ${below})
  endforeach()
  list(REMOVE_DUPLICATES all)
  set_property(GLOBAL PROPERTY ${name}_MODULES "${all}")
endfunction()

function(link_modules target)
  set(all "")
  foreach(used ${ARGN})
    get_property(below GLOBAL PROPERTY ${used}_MODULES)
    list(APPEND all ${below})
  endforeach()
  list(REMOVE_DUPLICATES all)
  target_link_libraries(${target} PRIVATE ${all})
  # Java finds its native halves in the program itself.
  set_target_properties(${target} PROPERTIES ENABLE_EXPORTS ON)
endfunction()

function(add_program name folder)
  cmake_parse_arguments(P "" "" "USES" ${ARGN})
  if(folder MATCHES "\\.cpp$")
    set(sources ${folder})
  else()
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*.cpp)
  endif()
  add_executable(${name} ${sources})
  target_link_libraries(${name} PRIVATE warnings)
  link_modules(${name} ${P_USES})
endfunction()

# All classes below a folder, in one archive beside the programs.
function(add_java_archive name folder)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*.java)
  set(archive ${CMAKE_BINARY_DIR}/${name}.jar)
  set(classes ${CMAKE_BINARY_DIR}/${name}-classes)
  add_custom_command(OUTPUT ${archive}
    COMMAND ${CMAKE_COMMAND} -E rm -rf ${classes}
    COMMAND ${JAVAC} -nowarn -Xlint:-options --release 11 -d ${classes} ${sources}
    COMMAND ${JAR} --create --no-compress --file ${archive} -C ${classes} .
    DEPENDS ${sources} COMMENT "Compiling Java classes" VERBATIM)
  add_custom_target(${name} ALL DEPENDS ${archive})
endfunction()

# The data the programs run on, built from its text sources by tools/build-data.
function(add_sample_data name folder)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/* ${CMAKE_SOURCE_DIR}/tools/*)
  list(FILTER sources EXCLUDE REGEX "/tools/game-server/")
  set(stamp ${CMAKE_BINARY_DIR}/${name}.stamp)
  add_custom_command(OUTPUT ${stamp}
    COMMAND ${CMAKE_SOURCE_DIR}/tools/build-data ${CMAKE_SOURCE_DIR}/${folder} ${CMAKE_BINARY_DIR}/data
    COMMAND ${CMAKE_COMMAND} -E touch ${stamp}
    DEPENDS ${sources} COMMENT "Building the sample data" VERBATIM)
  add_custom_target(${name} ALL DEPENDS ${stamp})
endfunction()

# One test program for each folder in tests/, named after the module it tests.
function(add_tests)
  find_package(GTest REQUIRED)
  enable_testing()
  file(GLOB folders RELATIVE ${CMAKE_SOURCE_DIR}/tests CONFIGURE_DEPENDS tests/*)
  foreach(folder ${folders})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS tests/${folder}/*.cpp)
    if(NOT sources)
      continue()
    endif()
    add_executable(test-${folder} ${sources})
    target_link_libraries(test-${folder} PRIVATE warnings GTest::gmock GTest::gtest_main libs::encoding)
    link_modules(test-${folder} ${folder})
    add_dependencies(test-${folder} game-java sample-data)
    add_test(NAME ${folder} COMMAND test-${folder})
  endforeach()
endfunction()

function(add_benchmarks)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS bench-cases/*.cpp)
  if(sources)
    add_executable(bench-cases EXCLUDE_FROM_ALL ${sources})
    target_link_libraries(bench-cases PRIVATE warnings)
    link_modules(bench-cases Classes)
    add_dependencies(bench-cases game-java sample-data)
  endif()
endfunction()
