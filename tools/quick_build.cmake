# What keeps the build short: a compiler cache, a fast linker, the big outside headers compiled once, and neighbouring files compiled together.

find_program(CCACHE ccache)
if(CCACHE)
  # Precompiled headers know the folder they were made in, so checkouts in different folders share nothing.
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_DEPEND=1 CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
endif()

find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

# Packing the game's library is part of every wait after a changed file. So it only lists its object files, by the quicker archiver.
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
# Of ours only those that nearly every file includes anyway: a change to one of them builds everything.
set(PLATFORM_HEADERS <platform/base/log.h> <platform/base/scalar.h> <platform/loop/routine.h> <platform/loop/task.h>
    <platform/object/scene_object.h> <platform/record/record.h> <platform/draw/sprite.h>)

# What new features change: the player's record and these enums, the most used first.
set(PLAYER_HEADERS "data/(records/user_data|models/user_models)\\.h")
set(CHANGING_ENUMS rewards game_types items tiles match modes)

# Files of one target (a floor of the game with all its folders, the game's tests) are compiled together until a batch has about `bytes` of
# code, so their file-local names must differ. Most of the time goes into the headers, which a batch reads once. What includes the player's
# record is compiled apart from the rest, and what includes the same enums together, so that a change leaves most batches alone. The digits
# that files are sorted by are a Gray code: between neighbours as few enums as possible come or go.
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
    # A last batch of a few files joins the one before.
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

# For a target that is compiled with the same options as `other`, whose precompiled headers it can use.
function(ludo_build_quickly_like target other)
  ludo_batch(${target} 48000)
  target_precompile_headers(${target} REUSE_FROM ${other})
  target_compile_options(${target} PRIVATE ${FOR_THE_CACHE})
endfunction()

# A test's own code runs once: optimising it costs far more than it saves. All tests share the headers of `testing`.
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
