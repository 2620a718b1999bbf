# Shortens the build with a compiler cache, a fast linker, precompiled library headers, and batches of neighbouring files compiled together.

find_program(CCACHE ccache)
if(CCACHE)
  # Precompiled headers contain the path of their folder, so checkouts in different folders can't share the cache's results.
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_DEPEND=1 CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
endif()

find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

# The game's library is packed again after every changed file. To make that quick, it's a thin archive, which only refers to its object
# files, and llvm-ar packs it, which is faster than ar.
find_program(LLVM_AR llvm-ar-19)
if(LLVM_AR)
  set(CMAKE_AR ${LLVM_AR})
endif()
set(CMAKE_CXX_ARCHIVE_CREATE "<CMAKE_AR> qcsT <TARGET> <LINK_FLAGS> <OBJECTS>")
set(CMAKE_CXX_ARCHIVE_APPEND "<CMAKE_AR> qsT <TARGET> <LINK_FLAGS> <OBJECTS>")
set(CMAKE_CXX_ARCHIVE_FINISH "")

set(OUTSIDE_HEADERS <algorithm> <array> <atomic> <chrono> <cmath> <condition_variable> <coroutine> <deque> <filesystem> <functional> <map>
    <memory> <mutex> <optional> <random> <ranges> <set> <span> <sstream> <string> <thread> <unordered_map> <variant> <vector>
    <nlohmann/json.hpp>)
# The project's own precompiled headers. A change to one of them compiles everything again, so these are only headers that nearly every file
# includes anyway.
set(PLATFORM_HEADERS <platform/base/log.h> <platform/base/scalar.h> <platform/loop/routine.h> <platform/loop/task.h>
    <platform/object/scene_object.h> <platform/record/record.h> <platform/draw/sprite.h>)

# The headers that new features change most often: the player's record, and these enums, the most included first.
set(PLAYER_HEADERS "data/(records/user_data|models/user_models)\\.h")
set(CHANGING_ENUMS rewards game_types items tiles match modes)

# Compiles the files of a target in batches of about `bytes` of code. Most of the compile time goes into headers, which a batch reads only
# once. The file-local names within a target must differ, because its files can share a batch. Files that include the player's record get
# batches of their own, and files that include the same enums share batches, so that a change to one of these headers compiles few batches
# again. For this, files are sorted by one digit for each enum. The digits form a Gray code, so that neighbours differ in few enums.
function(ludo_batch target bytes)
  get_target_property(sources ${target} SOURCES)
  set(ordered)
  foreach(source ${sources})
    string(MAKE_C_IDENTIFIER ${target} part)
    file(STRINGS ${source} includes REGEX "^#include \"data/")
    if(includes MATCHES "${PLAYER_HEADERS}")
      string(APPEND part _player)
    endif()
    set(enums "")
    set(digit 0)
    foreach(enum ${CHANGING_ENUMS})
      if(includes MATCHES "enums/${enum}\\.h")
        math(EXPR digit "1 - ${digit}")
      endif()
      string(APPEND enums ${digit})
    endforeach()
    list(APPEND ordered "${part}:${enums}:${source}")
    if(NOT DEFINED ${part}_total)
      set(${part}_total 0)
      set(${part}_bytes 0)
    endif()
    file(SIZE ${source} size)
    math(EXPR ${part}_total "${${part}_total} + ${size}")
  endforeach()
  list(SORT ordered)
  foreach(entry ${ordered})
    string(REGEX MATCH "^([^:]+):[01]+:(.+)$" entry ${entry})
    set(part ${CMAKE_MATCH_1})
    set(source ${CMAKE_MATCH_2})
    math(EXPR batch "${${part}_bytes} / ${bytes}")
    # If little code is left for the last batch, it joins the batch before.
    math(EXPR rest "${${part}_total} - ${batch} * ${bytes}")
    if(batch GREATER 0 AND rest LESS 12000)
      math(EXPR batch "${batch} - 1")
    endif()
    set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${part}_${batch})
    file(SIZE ${source} size)
    math(EXPR ${part}_bytes "${${part}_bytes} + ${size}")
  endforeach()
  set_target_properties(${target} PROPERTIES UNITY_BUILD ON UNITY_BUILD_MODE GROUP)
endfunction()

set(FOR_THE_CACHE "$<IF:$<CXX_COMPILER_ID:Clang>,SHELL:-Xclang -fno-pch-timestamp,-fpch-preprocess>")

# Further arguments are more headers to precompile.
function(ludo_build_quickly target)
  ludo_batch(${target} 48000)
  target_precompile_headers(${target} PRIVATE ${OUTSIDE_HEADERS} ${ARGN})
  target_compile_options(${target} PRIVATE ${FOR_THE_CACHE})
endfunction()

# The same for a target that has the compile options of `other`, and so can use its precompiled headers.
function(ludo_build_quickly_like target other)
  ludo_batch(${target} 48000)
  target_precompile_headers(${target} REUSE_FROM ${other})
  target_compile_options(${target} PRIVATE ${FOR_THE_CACHE})
endfunction()

# Tests are compiled without optimisation: their own code runs only once, so optimising it would take longer than it saves. All tests share
# the precompiled headers of `testing`.
function(ludo_build_tests_quickly target)
  target_link_libraries(${target} PRIVATE unoptimised)
  if(target STREQUAL testing)
    ludo_build_quickly(${target} ${PLATFORM_HEADERS} <gtest/gtest.h>)
  else()
    ludo_build_quickly_like(${target} testing)
  endif()
endfunction()
add_library(unoptimised INTERFACE)
target_compile_options(unoptimised INTERFACE -O0)
