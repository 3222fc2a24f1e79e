#pragma once
// Where the project and its build lie. Only the .cpp knows,
// so that all checkouts share the other compiled files.
#include <string>

std::string ProjectPath(const std::string& inside = "");
std::string BuildPath(const std::string& inside = "");
