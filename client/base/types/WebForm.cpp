/*
 * Joins the fields in their order into one body and hands it over without waiting for an answer.
 */
#include "client/base/types/WebForm.h"

#include "engine/web/WebRequest.h"

void g_Func::PostHttpWithParam(std::string address,
                               const std::vector<std::pair<std::string, std::string>>& fields) {
    if (fields.empty()) return;
    std::string body;
    // Escaping keeps an "&" or "=" inside a value from splitting the field.
    for (const auto& [name, value] : fields)
        body += (body.empty() ? "" : "&") + Web::Escape(name) + "=" + Web::Escape(value);
    WebRequest::PostAndForget(std::move(address), std::move(body));
}
