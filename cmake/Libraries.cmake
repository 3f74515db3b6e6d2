# Debian's libraries, gathered by who needs them.

find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)

function(library_group name)
  pkg_check_modules(${name} REQUIRED IMPORTED_TARGET ${ARGN})
  add_library(libs::${name} ALIAS PkgConfig::${name})
endfunction()

library_group(platform sdl2 egl glesv2 freetype2 libpng libjpeg libwebp expat zlib libcurl vorbisfile ogg)
library_group(network libcurl openssl zlib)
library_group(webserver cpp-httplib openssl zlib minizip)
library_group(media theoradec vorbisfile ogg tinyxml2 libxxhash minizip openssl)
library_group(physics box2d)
# Tests encode the sounds they play, and the build the videos.
library_group(encoding vorbisenc vorbis ogg)
library_group(videoencoding theoraenc theoradec ogg libpng)
find_library(YUV yuv REQUIRED) # comes without a description of its own
target_link_libraries(PkgConfig::media INTERFACE ${YUV})
target_link_libraries(PkgConfig::videoencoding INTERFACE ${YUV})

set(JAVA_HOME_CANDIDATES $ENV{JAVA_HOME} /usr/lib/jvm/default-java /usr/lib/jvm/java-17-openjdk-amd64)
foreach(candidate ${JAVA_HOME_CANDIDATES})
  if(NOT JAVA_ROOT AND EXISTS ${candidate}/include/jni.h)
    set(JAVA_ROOT ${candidate})
  endif()
endforeach()
if(NOT JAVA_ROOT)
  message(FATAL_ERROR "No Java development kit found; ./play and ./check install one")
endif()
find_program(JAVAC javac HINTS ${JAVA_ROOT}/bin NO_DEFAULT_PATH REQUIRED)
find_program(JAR jar HINTS ${JAVA_ROOT}/bin NO_DEFAULT_PATH REQUIRED)
find_file(JAVA_JSON json-android.jar PATHS /usr/share/java REQUIRED) # which phones have built in

add_library(java INTERFACE)
add_library(libs::java ALIAS java)
target_include_directories(java SYSTEM INTERFACE ${JAVA_ROOT}/include ${JAVA_ROOT}/include/linux)
# The virtual machine is loaded when the program starts, from the place the build found it in.
target_compile_definitions(java INTERFACE JAVA_ROOT="${JAVA_ROOT}")
target_link_libraries(java INTERFACE ${CMAKE_DL_LIBS} Threads::Threads)

# Debian's RapidJSON has one operator that could never be compiled, which newer compilers notice although nothing calls it.
set(mended ${CMAKE_BINARY_DIR}/mended)
file(COPY /usr/include/rapidjson DESTINATION ${mended} PATTERN document.h EXCLUDE)
file(READ /usr/include/rapidjson/document.h document)
string(REGEX REPLACE "GenericStringRef& operator=\\(const GenericStringRef& rhs\\) {[^}]*}" "" document "${document}")
file(CONFIGURE OUTPUT ${mended}/rapidjson/document.h CONTENT "@document@" @ONLY)
include_directories(SYSTEM ${mended})
