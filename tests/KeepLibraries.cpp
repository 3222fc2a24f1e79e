// Graphics drivers are unloaded before the program ends. The leak sanitizer could then no longer tell whose
// memory is left over, and leaks.txt not excuse them; so everything stays loaded.
extern "C" int dlclose(void*) { return 0; }

// The sanitizer guesses where the C library keeps a loaded library's thread-local data, and guesses wrong
// when such a block happens to lie at a page's start: its leak check then crashes. It reaches those blocks
// without the guess, too.
extern "C" const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }
