/*
 * Lets tests download files from a small server in the same process. A test says with Serve what a
 * file answers, then steps the program with Until while the server works on its own threads. The
 * map of answers and the counts are shared between these threads and the test, so a mutex guards
 * both.
 */
#pragma once
// The client's downloads against a real server on this machine.
#include <gtest/gtest.h>
#include <httplib.h>

#include <map>
#include <mutex>
#include <thread>

#include "client/app/Managers.h"
#include "client/boot/CDownloadManager.h"
#include "engine/app/App.h"
#include "engine/resource/Config.h"
#include "engine/resource/Files.h"
#include "tests/engine/TestFolder.h"
#include "tests/engine/ZipFile.h"

// Answers with the files that a test puts there. A file is asked for as "Data/x.txt", below "Android/".
class DownloadServer {
public:
    using Handler = httplib::Server::Handler;

    DownloadServer() {
        // Each handler that keeps silent holds a thread until the end; with 24 of them others can
        // still be answered.
        m_server.new_task_queue = [] { return new httplib::ThreadPool(24); };
        m_server.set_keep_alive_max_count(1);  // so that it stops at once
        m_server.set_pre_routing_handler([this](const auto& ask, auto& answer) {
            Handler handler;
            {
                // The lock covers only the lookup. The handler is copied and runs without it, so a
                // slow one blocks neither other requests nor Serve and Asked.
                const std::lock_guard lock(m_mutex);
                const std::string file = ask.path.substr(std::string("/Android/").size());
                // Counts each request, also those for files that aren't there and get a 404.
                ++m_asked[file];
                if (const auto found = m_files.find(file); found != m_files.end()) handler = found->second;
            }
            if (handler)
                handler(ask, answer);
            else
                answer.status = 404;
            return httplib::Server::HandlerResponse::Handled;
        });
        // Binding comes before the thread starts, so the port is known as soon as the constructor
        // returns.
        m_port = m_server.bind_to_any_port("127.0.0.1");
        m_thread = std::thread([this] { m_server.listen_after_bind(); });
        while (!m_server.is_running()) std::this_thread::yield();
    }
    ~DownloadServer() {
        // Has to come first: a handler in Silence returns only when it sees this, and the join
        // would wait for it forever.
        ending = true;
        m_server.stop();
        m_thread.join();
    }

    std::string Address() const { return "http://127.0.0.1:" + std::to_string(m_port); }
    void Serve(const std::string& file, std::string content) {
        Serve(file, [content = std::move(content)](const auto&, auto& answer) {
            answer.set_content(content, "application/octet-stream");
        });
    }
    // Replaces the former answer, also while the server runs, so a file can fail at first and
    // succeed later.
    void Serve(const std::string& file, Handler handler) {
        const std::lock_guard lock(m_mutex);
        m_files[file] = std::move(handler);
    }
    int Asked(const std::string& file) {
        const std::lock_guard lock(m_mutex);
        return m_asked[file];
    }
    void Silence() {  // a handler that doesn't answer before the end
        while (!ending) std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }

    std::atomic<bool> ending = false;

private:
    httplib::Server m_server;
    std::mutex m_mutex;
    std::map<std::string, Handler> m_files;
    std::map<std::string, int> m_asked;
    int m_port = 0;
    std::thread m_thread;
};

class Downloads : public testing::Test {
protected:
    Downloads() {
        Files::SetFolders(folder.Path("data"), folder.Path("cache"));
        Config::Override("download.address", server.Address());
        Config::Override("download.patience", "1");
    }

    // Steps the program until something holds; false when it takes too long.
    template <class Condition>
    bool Until(Condition holds, double seconds = 20) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
        // Asks before the first step: what holds already costs no step.
        while (!holds()) {
            if (std::chrono::steady_clock::now() > end) return false;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            app.Step();
        }
        return true;
    }

    // The order matters: members are destroyed from the last to the first, so the app is gone
    // before the server it asks and the folder it writes to.
    TestFolder folder;
    DownloadServer server;
    App app{{.display = App::Options::Display::None}};
    Ref<SceneObject> game = SceneObject::Create("Game");
};
