// Built into every test program: what the sanitizers must know of the system's libraries.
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

#ifdef __SANITIZE_THREAD__

/// OpenAL's own thread takes over values in ways that the checker can't see.
extern "C" const char* __tsan_default_suppressions() {
    return "race:libopenal";
}
#endif
