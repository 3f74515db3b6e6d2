# Warnings, sanitizers, the compiler cache and the fast linker.

find_program(CCACHE ccache)
if(CCACHE)
  # Without these leniencies nothing that uses a precompiled header is kept.
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_DEPEND=1 CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ${CCACHE})
  add_compile_options("SHELL:-Xclang -fno-pch-timestamp")
endif()

find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

set(SANITIZE "" CACHE STRING "Sanitizers to build with, as the compiler names them")
if(SANITIZE)
  add_compile_options(-fsanitize=${SANITIZE} -fno-sanitize-recover=undefined -fno-omit-frame-pointer
    -fsanitize-ignorelist=${CMAKE_SOURCE_DIR}/cmake/unsanitized.txt)
  add_link_options(-fsanitize=${SANITIZE})
endif()

# Full debug information would double build time and disk use for little: backtraces need lines only.
set(CMAKE_CXX_FLAGS_DEBUG "-O1 -g1")
set(CMAKE_CXX_FLAGS_RELEASE "-O2 -DNDEBUG")
option(OPTIMIZE_GAME "Off, the game and the tests build in a third of the time; the floors below stay optimised" ON)

add_library(warnings INTERFACE)
target_compile_options(warnings INTERFACE -Wall -Wextra -Wpedantic -Wshadow -Wnon-virtual-dtor
  -Wno-unused-parameter -Wno-missing-field-initializers -Wno-missing-designated-field-initializers
  -Wno-overloaded-virtual -Wno-deprecated-declarations) # the standard library warns of itself
