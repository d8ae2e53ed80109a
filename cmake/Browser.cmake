# The browser in place of a desktop's libraries. Read by Settings.cmake; scripts/browser builds with it.

enable_language(C)
set(CMAKE_C_COMPILER_LAUNCHER ${CMAKE_CXX_COMPILER_LAUNCHER})

# Headers of a newer libc++ over the one that emscripten has compiled; browser/libcxx fits them together.
add_compile_options(-fwasm-exceptions
                    "$<$<COMPILE_LANGUAGE:CXX>:SHELL:-nostdinc++ -isystem ${CMAKE_SOURCE_DIR}/browser/libcxx -isystem /usr/lib/llvm-16/include/c++/v1>")
add_link_options(-fwasm-exceptions -sALLOW_MEMORY_GROWTH=1 -sINITIAL_MEMORY=128MB
                 -Wl,--undefined=main)

add_subdirectory(browser)

add_library(Json::Library ALIAS BrowserParts)
add_library(Engine::Libraries INTERFACE IMPORTED)
target_link_libraries(Engine::Libraries INTERFACE BrowserParts SDL2 freetype openal)
add_library(Networking::Libraries INTERFACE IMPORTED)
add_library(Server::Libraries INTERFACE IMPORTED)

# Beside the program: the page, and its files in one packet.
function(ordovan_page name)
  set(fonts /usr/share/fonts/truetype)
  target_link_options(${name} PRIVATE
    -sUSE_WEBGL2=1 -sMIN_WEBGL_VERSION=2 -sMAX_WEBGL_VERSION=2
    -sFORCE_FILESYSTEM=1 -lidbfs.js
    "SHELL:--preload-file ${CMAKE_SOURCE_DIR}/assets/sounds@/assets/sounds"
    "SHELL:--preload-file ${fonts}/dejavu/DejaVuSans.ttf@/fonts/DejaVuSans.ttf"
    "SHELL:--preload-file ${fonts}/dejavu/DejaVuSans-Bold.ttf@/fonts/DejaVuSans-Bold.ttf"
    "SHELL:--preload-file ${fonts}/play/Play-Regular.ttf@/fonts/Play-Regular.ttf"
    "SHELL:--preload-file ${fonts}/play/Play-Bold.ttf@/fonts/Play-Bold.ttf")
  file(COPY ${CMAKE_SOURCE_DIR}/assets/music DESTINATION ${CMAKE_RUNTIME_OUTPUT_DIRECTORY}/assets)
  foreach(file index.html page.js sockets.js)
    configure_file(${CMAKE_SOURCE_DIR}/browser/${file} ${CMAKE_RUNTIME_OUTPUT_DIRECTORY}/${file} COPYONLY)
  endforeach()
endfunction()
