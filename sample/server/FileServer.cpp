/*
 * Sets up a small web server in the constructor: a folder of files, a few fixed pages, and a
 * handler that sees each request before them. That handler delays the answer and replies itself to
 * one file name; everything else goes on to the pages and files. The server starts only when all
 * of this is in place, so the first request already finds it.
 */
#include "sample/server/FileServer.h"

#include <stdexcept>

#include "sample/server/WebServer.h"

namespace {

// Title and text go in as HTML just as they are, so the text can bring its own tags. The title
// appears both in the head and as the heading.
std::string Page(const std::string& title, const std::string& text) {
    constexpr const char* kStyle =
        "font:20px sans-serif;background:#fff4da;color:#5c3a36;max-width:32em;margin:4em auto";
    return "<!doctype html><title>" + title + "</title><body style='" + kStyle + "'><h1>" + title + "</h1>" +
           text;
}

constexpr const char* kTopUp = R"(
<p>这是示例世界的页面，不收任何钱。想要点数，请在商城的“点卡·手机”里输入卡号和密码 <b>SAMPLE0001</b>。
<p>This page is a sample and takes no money. The sample card's number and password are <b>SAMPLE0001</b>.)";
constexpr const char* kMember = R"(
<p>在正式的世界里，玩家在这里验证自己的账号。示例世界的账号不用验证，可以放心玩。
<p>Players would verify their accounts here. Those of the sample world need none of it.)";
constexpr const char* kForum = R"(
<p>玩家们会在这里聊天、交换心得。示例世界的论坛还没有人留言。
<p>Players would meet here. The sample world's forum is empty.)";

}  // namespace

FileServer::FileServer(const std::string& folder, const std::string& address, int port)
    : m_server(std::make_unique<WebServer>()) {
    m_server->set_keep_alive_max_count(1);  // a connection that is kept takes a thread, and holds up the end
    if (!m_server->set_mount_point("/", folder)) throw std::runtime_error("no folder " + folder);
    // The sample's top-up service: everybody is a member, and the page takes no money.
    m_server->Get("/Is_Mem.aspx", [](const httplib::Request&, httplib::Response& answer) {
        answer.set_content(R"({"Result":1})", "application/json");
    });
    const auto page = [&](const char* path, const char* title, const char* text) {
        // The finished page is moved into the handler, because the handler is used long after the
        // constructor's local variables are gone.
        m_server->Get(path, [html = Page(title, text)](const httplib::Request&, httplib::Response& answer) {
            answer.set_content(html, "text/html; charset=utf-8");
        });
    };
    page("/charge/bankcharge.aspx", "充值（示例）", kTopUp);
    page("/zek/Mem_Gm.aspx", "绑定账号（示例）", kMember);
    page("/forum", "论坛（示例）", kForum);
    // The forum is here, too, wherever that is.
    m_server->set_pre_routing_handler([this](const httplib::Request& ask, httplib::Response& answer) {
        // Holds up only the thread that serves this request. The time is atomic, since BeAway can
        // change it from another thread meanwhile.
        std::this_thread::sleep_for(m_way.load());
        // Matches this file in whatever folder it is asked for, and comes before a real file of
        // that name in the mounted folder.
        if (!ask.path.ends_with("/ForumSetting.txt")) return httplib::Server::HandlerResponse::Unhandled;
        // Built from the Host header, so the link leads back to the host and port by which the
        // client reached this server, even when the port was chosen freely.
        answer.set_content("http://" + ask.get_header_value("Host") + "/forum", "text/plain");
        return httplib::Server::HandlerResponse::Handled;
    });
    if (!m_server->Begin(address, port))
        throw std::runtime_error("can't serve files on " + address + ":" + std::to_string(port));
}

// Defined here because the header only declares WebServer, and unique_ptr needs the whole type to
// delete it.
FileServer::~FileServer() = default;

int FileServer::Port() const { return m_server->Port(); }
