/* Clang 15 and later name a main with arguments so; emscripten 3.1.6 looks for the plain name, and without it drops the
 * whole program as unused. */
int __main_argc_argv(int count, char** arguments);
int Main(int count, char** arguments) __asm__("main");

int Main(int count, char** arguments) {
    return __main_argc_argv(count, arguments);
}
