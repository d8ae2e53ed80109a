// Built into every test program, for the leak checker.
#ifdef __SANITIZE_ADDRESS__

/// Keeps libraries loaded to the end: a leak in one that is gone has no name, and can't be told from ours.
extern "C" int dlclose(void*) {
    return 0;
}

/// The system's message bus, which windows talk to, keeps some memory.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libdbus-1";
}
#endif
