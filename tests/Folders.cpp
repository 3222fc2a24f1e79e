/*
 * Puts the project's or the build's folder, both macros from the build, before a path; an empty
 * path leaves the slash at the end.
 */
#include "tests/Folders.h"

std::string ProjectPath(const std::string& inside) { return PROJECT_FOLDER "/" + inside; }
std::string BuildPath(const std::string& inside) { return BUILD_FOLDER "/" + inside; }
