# How everything is compiled, and the libraries that we call.

option(ORDOVAN_TESTS "Build the tests" ON)
option(ORDOVAN_BENCH "Build the benchmarks" OFF)
option(ORDOVAN_STRICT "Treat warnings as errors" OFF)
option(ORDOVAN_PRECOMPILE "Precompile the standard headers; without, ccache serves several work trees at once" ON)
set(ORDOVAN_WEBSITE "" CACHE STRING "Where pages for help and messages are, such as https://example.org; none without")
set(ORDOVAN_SANITIZE "" CACHE STRING "Sanitizers to build with, for example address,undefined")

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
if(NOT ORDOVAN_PRECOMPILE)
  set(CMAKE_DISABLE_PRECOMPILE_HEADERS ON)
endif()
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)
if(NOT CMAKE_BUILD_TYPE)
  set(CMAKE_BUILD_TYPE Release)
endif()

find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER
      ${CMAKE_COMMAND} -E env CCACHE_SLOPPINESS=pch_defines,time_macros CCACHE_BASEDIR=${CMAKE_SOURCE_DIR}
      CCACHE_NOHASHDIR=1 ${CCACHE})
endif()

# Every machine must compute the same map and the same match: no fused or reordered arithmetic.
add_compile_options(-ffp-contract=off -Wall -Wextra -Wshadow -Wnon-virtual-dtor -Woverloaded-virtual)
if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU")
  # False alarms on joined and assigned strings.
  add_compile_options(-Wno-array-bounds -Wno-restrict -Wno-stringop-overflow)
endif()
if(ORDOVAN_STRICT)
  add_compile_options(-Werror)
endif()
# The standard library stops where it is used wrongly.
add_compile_definitions($<$<CONFIG:Debug>:_GLIBCXX_ASSERTIONS>)
if(ORDOVAN_SANITIZE)
  add_compile_options(-fsanitize=${ORDOVAN_SANITIZE} -fno-sanitize-recover=all -fno-omit-frame-pointer)
  add_link_options(-fsanitize=${ORDOVAN_SANITIZE})
  if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU")
    # The added checks make it see memory errors where there are none; the release build keeps these warnings.
    add_compile_options(-Wno-maybe-uninitialized -Wno-stringop-overread)
  endif()
endif()

if(EMSCRIPTEN)
  include(cmake/Browser.cmake)
  return()
endif()

find_package(Threads REQUIRED)
find_package(OpenSSL REQUIRED)
find_package(PkgConfig REQUIRED)
pkg_check_modules(EngineLibraries REQUIRED IMPORTED_TARGET sdl2 epoxy freetype2 openal stb x11)
find_package(glm REQUIRED)
add_library(Engine::Libraries INTERFACE IMPORTED)
target_link_libraries(Engine::Libraries INTERFACE PkgConfig::EngineLibraries glm::glm Threads::Threads)

find_package(nlohmann_json REQUIRED)
add_library(Json::Library ALIAS nlohmann_json)
# Boost's sockets and HTTP are headers alone.
find_package(Boost 1.74 REQUIRED CONFIG)
add_library(Networking::Libraries INTERFACE IMPORTED)
target_link_libraries(Networking::Libraries INTERFACE Boost::headers OpenSSL::SSL OpenSSL::Crypto Threads::Threads)
if(CMAKE_CXX_COMPILER_ID STREQUAL "Clang")
  # Boost only looks for the coroutines that Clang once had.
  target_compile_definitions(Networking::Libraries INTERFACE BOOST_ASIO_HAS_CO_AWAIT BOOST_ASIO_HAS_STD_COROUTINE)
endif()
if(ORDOVAN_SANITIZE MATCHES thread)
  # Its checker doesn't understand them; Boost has locks besides.
  target_compile_definitions(Networking::Libraries INTERFACE BOOST_ASIO_DISABLE_FENCED_BLOCK)
endif()
find_package(SQLite3 REQUIRED)
add_library(Server::Libraries INTERFACE IMPORTED)
target_link_libraries(Server::Libraries INTERFACE SQLite::SQLite3)
