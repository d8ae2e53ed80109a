# The browser in place of a desktop's libraries: see browser/README.md. Read by Settings.cmake.

set(ORDOVAN_LIBCXX /usr/lib/llvm-16/include/c++/v1 CACHE PATH "Headers of libc++ 16")
set(ORDOVAN_BROWSER_LIBRARIES "" CACHE PATH "SDL2, FreeType, GLM and stb, built by browser/libraries")

enable_language(C)

add_compile_options(-fwasm-exceptions
                    "$<$<COMPILE_LANGUAGE:CXX>:SHELL:-nostdinc++ -isystem ${CMAKE_SOURCE_DIR}/browser/libcxx -isystem ${ORDOVAN_LIBCXX}>")
add_link_options(-fwasm-exceptions -sALLOW_MEMORY_GROWTH=1 -sINITIAL_MEMORY=128MB)

add_library(BrowserParts STATIC browser/Charconv.cpp browser/Vorbis.c)
target_include_directories(BrowserParts PRIVATE ${ORDOVAN_BROWSER_LIBRARIES}/include/stb)
set_source_files_properties(browser/Vorbis.c PROPERTIES COMPILE_OPTIONS -w)

add_library(OpenSSL::Crypto INTERFACE IMPORTED)
target_include_directories(OpenSSL::Crypto INTERFACE ${CMAKE_SOURCE_DIR}/browser/include)
add_library(BrowserMain OBJECT browser/Main.c)
target_link_libraries(OpenSSL::Crypto INTERFACE BrowserParts $<TARGET_OBJECTS:BrowserMain>)

add_library(Engine::Libraries INTERFACE IMPORTED)
target_include_directories(Engine::Libraries SYSTEM INTERFACE
  ${CMAKE_SOURCE_DIR}/browser/include
  ${ORDOVAN_BROWSER_LIBRARIES}/include/SDL2
  ${ORDOVAN_BROWSER_LIBRARIES}/include/freetype2
  ${ORDOVAN_BROWSER_LIBRARIES}/include/stb
  ${ORDOVAN_BROWSER_LIBRARIES}/include)
target_link_libraries(Engine::Libraries INTERFACE
  ${ORDOVAN_BROWSER_LIBRARIES}/lib/libSDL2.a ${ORDOVAN_BROWSER_LIBRARIES}/lib/libfreetype.a openal)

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
  configure_file(${CMAKE_SOURCE_DIR}/browser/index.html ${CMAKE_RUNTIME_OUTPUT_DIRECTORY}/index.html COPYONLY)
endfunction()
