#pragma once
#include <string>
#include <utility>
#include <vector>

namespace g_Func {

// Sends the fields of a form to a web page. Nobody learns of the answer.
void PostHttpWithParam(std::string address, const std::vector<std::pair<std::string, std::string>>& fields);

}  // namespace g_Func
