# One folder of src/ is one library. A library's headers are reached through a folder of links that only
# those who link it are given, so an include that the design does not allow fails to build.

# ordovan_library(Core USES Definitions): src/Core, included as "Core/...".
function(ordovan_library name)
  cmake_parse_arguments(ROOM "" "" "USES" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${name}/*.cpp)
  if(EMSCRIPTEN)
    # Browsers have their own.
    list(FILTER sources EXCLUDE REGEX "/Native/")
  endif()
  set(links ${CMAKE_BINARY_DIR}/include/${name})
  file(MAKE_DIRECTORY ${links})
  file(CREATE_LINK ${CMAKE_SOURCE_DIR}/src/${name} ${links}/${name} SYMBOLIC)

  if(sources)
    add_library(${name} STATIC ${sources})
    target_include_directories(${name} PUBLIC ${links})
    target_link_libraries(${name} PUBLIC ${ROOM_USES})
    target_precompile_headers(${name} PRIVATE ${CMAKE_SOURCE_DIR}/cmake/Standard.h)
  else()
    add_library(${name} INTERFACE)
    target_include_directories(${name} INTERFACE ${links})
    target_link_libraries(${name} INTERFACE ${ROOM_USES})
  endif()
endfunction()

# ordovan_tests(Core): all of tests/Core in one program, CoreTests. Libraries after the name are for the tests alone.
function(ordovan_tests name)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${name}/*.cpp)
  if(NOT sources)
    return()
  endif()
  find_package(GTest REQUIRED)
  include(GoogleTest)
  add_executable(${name}Tests ${sources} ${CMAKE_SOURCE_DIR}/tests/LeakCheck.cpp)
  target_include_directories(${name}Tests PRIVATE ${CMAKE_SOURCE_DIR}/tests)
  target_link_libraries(${name}Tests PRIVATE ${name} ${ARGN} GTest::gmock GTest::gtest_main)
  target_precompile_headers(${name}Tests PRIVATE ${CMAKE_SOURCE_DIR}/cmake/Standard.h <gtest/gtest.h>)
  gtest_discover_tests(${name}Tests DISCOVERY_MODE PRE_TEST PROPERTIES TIMEOUT 600)
endfunction()

# ordovan_bench(Core): all of bench/Core in one program, CoreBench. Libraries after the name as for tests.
function(ordovan_bench name)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/bench/${name}/*.cpp)
  if(NOT sources)
    return()
  endif()
  find_package(benchmark REQUIRED)
  add_executable(${name}Bench ${sources})
  target_include_directories(${name}Bench PRIVATE ${CMAKE_SOURCE_DIR}/tests)
  target_link_libraries(${name}Bench PRIVATE ${name} ${ARGN} benchmark::benchmark_main)
endfunction()
