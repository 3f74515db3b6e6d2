# Warnings, sanitizers, the compiler cache and the fast linker.

find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_C_COMPILER_LAUNCHER ${CCACHE})
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CCACHE})
endif()

find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

set(SANITIZE "" CACHE STRING "Sanitizers to build with, as the compiler names them")
if(SANITIZE)
  add_compile_options(-fsanitize=${SANITIZE} -fno-sanitize-recover=undefined -fno-omit-frame-pointer)
  add_link_options(-fsanitize=${SANITIZE})
endif()

# Full debug information would double build time and disk use for little: backtraces need lines only.
set(CMAKE_CXX_FLAGS_DEBUG "-O1 -g1")
set(CMAKE_C_FLAGS_DEBUG "-O1 -g1")

add_library(warnings INTERFACE)
# GCC 12 sees overlapping copies in std::string where there are none.
target_compile_options(warnings INTERFACE -Wno-restrict -Wall -Wextra -Wpedantic -Wshadow -Wnon-virtual-dtor
  -Wno-unused-parameter -Wno-missing-field-initializers)
