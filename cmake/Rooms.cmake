# One folder of src/ is one library. A library's headers are reached through a folder of links that only
# those who link it are given, so an include that the design does not allow fails to build.

# For patterns: a bracket in the name of the project's folder would mean something else there.
string(REPLACE "[" "[[]" ORDOVAN_PATTERN "${CMAKE_SOURCE_DIR}")

# ordovan_library(Match USES Definitions): src/Match, included as "Match/...".
function(ordovan_library name)
  cmake_parse_arguments(ROOM "" "" "USES" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${ORDOVAN_PATTERN}/src/${name}/*.cpp)
  # What they do differently lies side by side.
  if(EMSCRIPTEN)
    list(FILTER sources EXCLUDE REGEX "/Native/")
  else()
    list(FILTER sources EXCLUDE REGEX "/Browser/")
  endif()
  set(links ${CMAKE_BINARY_DIR}/include/${name})
  file(MAKE_DIRECTORY ${links})
  file(CREATE_LINK ${CMAKE_SOURCE_DIR}/src/${name} ${links}/${name} SYMBOLIC RESULT refusal)
  if(refusal)
    # Sticks and shared folders often know no links. There, every include succeeds.
    set(links ${CMAKE_SOURCE_DIR}/src)
  endif()

  if(sources)
    add_library(${name} STATIC ${sources})
    target_include_directories(${name} PUBLIC ${links})
    target_link_libraries(${name} PUBLIC ${ROOM_USES})
    # It takes 65 MB, so rooms share it. What comes after Engine stands on it, and on its libraries' flags.
    if(name MATCHES "^(Base|Engine)$")
      target_precompile_headers(${name} PRIVATE ${CMAKE_SOURCE_DIR}/cmake/Standard.h)
    elseif(TARGET Engine)
      target_precompile_headers(${name} REUSE_FROM Engine)
    else()
      target_precompile_headers(${name} REUSE_FROM Base)
    endif()
  else()
    add_library(${name} INTERFACE)
    target_include_directories(${name} INTERFACE ${links})
    target_link_libraries(${name} INTERFACE ${ROOM_USES})
  endif()
endfunction()

# ordovan_tests(Match): all of tests/Match in one program, MatchTests. Libraries after the name are for the tests alone.
function(ordovan_tests name)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${ORDOVAN_PATTERN}/tests/${name}/*.cpp)
  if(NOT sources)
    return()
  endif()
  find_package(GTest REQUIRED)
  include(GoogleTest)
  add_executable(${name}Tests ${sources} ${CMAKE_SOURCE_DIR}/tests/EveryTest.cpp)
  if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU")
    # Orders and records that a test writes down in one expression alarm it falsely.
    target_compile_options(${name}Tests PRIVATE -Wno-maybe-uninitialized)
  endif()
  target_include_directories(${name}Tests PRIVATE ${CMAKE_SOURCE_DIR}/tests)
  target_link_libraries(${name}Tests PRIVATE ${name} ${ARGN} GTest::gmock GTest::gtest_main)
  target_precompile_headers(${name}Tests PRIVATE ${CMAKE_SOURCE_DIR}/cmake/Standard.h <gtest/gtest.h>)
  gtest_discover_tests(${name}Tests DISCOVERY_MODE PRE_TEST PROPERTIES TIMEOUT 1800 LABELS ${name})
endfunction()

# ordovan_bench(Rules): all of bench/Rules in one program, RulesBench. Libraries after the name as for tests.
function(ordovan_bench name)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${ORDOVAN_PATTERN}/bench/${name}/*.cpp)
  if(NOT sources)
    return()
  endif()
  find_package(benchmark REQUIRED)
  add_executable(${name}Bench ${sources})
  target_include_directories(${name}Bench PRIVATE ${CMAKE_SOURCE_DIR}/tests)
  target_link_libraries(${name}Bench PRIVATE ${name} ${ARGN} benchmark::benchmark_main)
endfunction()
