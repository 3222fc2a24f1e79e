#include "sample/server/FileServer.h"

#include <stdexcept>

#include "sample/server/WebServer.h"

constexpr const char* kTopUpPage = R"(<!doctype html><title>储值（示例）</title>
<body style="font:20px sans-serif;background:#fff4da;color:#5c3a36;max-width:32em;margin:4em auto">
<h1>储值（示例）</h1>
<p>这是示例世界的页面，不收任何钱。想要点数，请在商城的「点卡·手机」里输入卡号和密码 <b>SAMPLE0001</b>。
<p>This page is a sample and takes no money. The sample card's number and password are <b>SAMPLE0001</b>.)";

FileServer::FileServer(const std::string& folder, const std::string& address, int port)
    : m_server(std::make_unique<WebServer>()) {
    m_server->set_keep_alive_max_count(1);  // a connection that is kept takes a thread, and holds up the end
    if (!m_server->set_mount_point("/", folder)) throw std::runtime_error("no folder " + folder);
    // The sample's top-up service: everybody is a member, and the page takes no money.
    m_server->Get("/Is_Mem.aspx", [](const httplib::Request&, httplib::Response& answer) {
        answer.set_content(R"({"Result":1})", "application/json");
    });
    m_server->Get("/charge/bankcharge.aspx", [](const httplib::Request&, httplib::Response& answer) {
        answer.set_content(kTopUpPage, "text/html; charset=utf-8");
    });
    if (!m_server->Begin(address, port))
        throw std::runtime_error("can't serve files on " + address + ":" + std::to_string(port));
}

FileServer::~FileServer() = default;

int FileServer::Port() const { return m_server->Port(); }
