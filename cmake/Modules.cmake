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
  add_library(${name} OBJECT ${sources})
  target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR})
  target_link_libraries(${name} PUBLIC ${M_USES} ${M_LIBRARIES} PRIVATE warnings)
  compile_scripts_by_folder(${name} ${sources})
  if(EXISTS ${CMAKE_SOURCE_DIR}/${M_FOLDER}/precompiled.h)
    target_precompile_headers(${name} PRIVATE ${M_FOLDER}/precompiled.h)
  endif()
  remember_modules(${name} ${M_USES})
endfunction()

# Scripts are many, short, and include the same headers: those of one folder are compiled as one unit.
# So what a script names outside its class must be unique in its folder.
function(compile_scripts_by_folder target)
  list(FILTER ARGN INCLUDE REGEX "/Classes/(Rooms/[^/]+|Locations)/")
  foreach(source ${ARGN})
    string(REGEX MATCH "/Classes/(Rooms/[^/]+|Locations)/" folder ${source})
    string(MAKE_C_IDENTIFIER ${CMAKE_MATCH_1} group)
    set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${group})
    set_target_properties(${target} PROPERTIES UNITY_BUILD ON UNITY_BUILD_MODE GROUP)
  endforeach()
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

# All classes below a folder, with the JSON library that they use, in one archive beside the programs.
function(add_java_archive name folder)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*.java)
  set(archive ${CMAKE_BINARY_DIR}/${name}.jar)
  set(classes ${CMAKE_BINARY_DIR}/${name}-classes)
  add_custom_command(OUTPUT ${archive}
    COMMAND ${CMAKE_COMMAND} -E rm -rf ${classes}
    COMMAND ${JAVAC} -nowarn -Xlint:-options --release 11 -cp ${JAVA_JSON} -d ${classes} ${sources}
    COMMAND ${CMAKE_COMMAND} -E chdir ${classes} ${JAR} --extract --file ${JAVA_JSON} org
    COMMAND ${JAR} --create --no-compress --file ${archive} -C ${classes} .
    DEPENDS ${sources} COMMENT "Compiling Java classes" VERBATIM)
  add_custom_target(${name} ALL DEPENDS ${archive})
endfunction()

# A folder of data beside the programs, built from its text sources by tools/build-data, which knows best what has changed.
function(add_data name target)
  list(TRANSFORM ARGN PREPEND ${CMAKE_SOURCE_DIR}/ OUTPUT_VARIABLE sources)
  add_custom_target(${name} ALL
    COMMAND ${CMAKE_SOURCE_DIR}/tools/build-data ${sources} ${CMAKE_BINARY_DIR}/${target}
    COMMENT "Building the ${target}" VERBATIM)
  add_dependencies(${name} encode-video play-score)
endfunction()

# Tests are run once and built often.
function(compile_quickly target)
  target_compile_options(${target} PRIVATE -O0)
endfunction()

# The test program of a folder in tests/.
function(add_test_program folder)
  cmake_parse_arguments(T "" "" "USES;NEEDS" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS tests/${folder}/*.cpp)
  add_executable(test-${folder} ${sources})
  target_link_libraries(test-${folder} PRIVATE warnings GTest::gmock GTest::gtest_main libs::encoding)
  target_precompile_headers(test-${folder} PRIVATE <gmock/gmock.h> <filesystem> <fstream> <thread>)
  if(Classes IN_LIST T_USES)
    target_precompile_headers(test-${folder} PRIVATE Classes/precompiled.h)
  endif()
  compile_quickly(test-${folder})
  link_modules(test-${folder} ${T_USES})
  add_dependencies(test-${folder} game-java ${T_NEEDS})
endfunction()

function(add_benchmarks)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS bench-cases/*.cpp)
  add_executable(bench-cases EXCLUDE_FROM_ALL ${sources})
  target_link_libraries(bench-cases PRIVATE warnings)
  link_modules(bench-cases Classes)
  add_dependencies(bench-cases game-java test-data game-data)
endfunction()
