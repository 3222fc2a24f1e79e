// Graphics drivers are unloaded before the program ends. The leak sanitizer could then no longer tell whose
// memory is left over, and leaks.txt not excuse them; so everything stays loaded.
extern "C" int dlclose(void*) { return 0; }
