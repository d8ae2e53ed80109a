# The browser in place of a desktop's libraries. Read by Settings.cmake; scripts/browser builds with it.

enable_language(C)
set(CMAKE_C_COMPILER_LAUNCHER ${CMAKE_CXX_COMPILER_LAUNCHER})

# Headers of a newer libc++ over the one that emscripten has compiled; browser/libcxx fits them together.
add_compile_options(-fwasm-exceptions
                    "$<$<COMPILE_LANGUAGE:CXX>:SHELL:-nostdinc++ -isystem \"${CMAKE_SOURCE_DIR}/browser/libcxx\" -isystem /usr/lib/llvm-16/include/c++/v1>")
add_link_options(-fwasm-exceptions -sALLOW_MEMORY_GROWTH=1 -sINITIAL_MEMORY=128MB
                 -Wl,--undefined=main)

add_subdirectory(browser)

add_library(Json::Library ALIAS BrowserParts)
add_library(Engine::Libraries INTERFACE IMPORTED)
target_link_libraries(Engine::Libraries INTERFACE BrowserParts SDL2 freetype openal)
add_library(Networking::Libraries INTERFACE IMPORTED)
add_library(Server::Libraries INTERFACE IMPORTED)

# Beside the program, its files in one packet; scripts/browser adds the page. Everything is also there packed as gzip
# does it, only smaller, for servers that don't pack by themselves.
function(ordovan_page name)
  set(fonts ${CMAKE_BINARY_DIR}/fonts)
  set(cut ${CMAKE_SOURCE_DIR}/browser/fonts.py)
  file(MAKE_DIRECTORY ${fonts})
  add_custom_command(TARGET ${name} PRE_LINK COMMAND /usr/bin/python3 ${cut} ${CMAKE_SOURCE_DIR}/src ${fonts} VERBATIM)

  file(GLOB_RECURSE sounds CONFIGURE_DEPENDS ${ORDOVAN_PATTERN}/assets/sounds/*)
  set_target_properties(${name} PROPERTIES LINK_DEPENDS "${cut};${sounds}")
  target_link_options(${name} PRIVATE
    -sUSE_WEBGL2=1 -sMIN_WEBGL_VERSION=2 -sMAX_WEBGL_VERSION=2
    -sFORCE_FILESYSTEM=1 -lidbfs.js -sEXPORTED_RUNTIME_METHODS=ccall
    "SHELL:--preload-file \"${CMAKE_SOURCE_DIR}/assets/sounds@/assets/sounds\""
    "SHELL:--preload-file \"${fonts}@/fonts\"")
  add_custom_command(TARGET ${name} POST_BUILD
    COMMAND zopfli --i5 ${name}.js ${name}.wasm ${name}.data
    WORKING_DIRECTORY ${CMAKE_RUNTIME_OUTPUT_DIRECTORY})

  file(COPY ${CMAKE_SOURCE_DIR}/assets/music DESTINATION ${CMAKE_RUNTIME_OUTPUT_DIRECTORY}/assets)
endfunction()
