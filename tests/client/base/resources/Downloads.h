/*
 * Runs an HTTP server inside the test program and points the client's download settings at it, so
 * that a test decides what is answered for a file and can count the requests for it. Requests are
 * handled on the server's threads while the test thread steps the App, which is why handlers and
 * counters share one mutex. A test puts files on the server, starts something that downloads, and
 * waits with Until, which does the stepping. The second fixture adds the form in which the client
 * asks its questions, and answers it by direct calls.
 */
#pragma once
// The client's downloads against a real server on this machine.
#include <gtest/gtest.h>

#include <map>
#include <mutex>
#include <thread>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/resources/CDownloadManager.h"
#include "client/base/resources/CStartQuestions.h"
#include "client/base/ui/CUI_WarningMsgForm.h"
#include "client/base/ui/UIHandle.h"
#include "engine/app/App.h"
#include "engine/resource/Config.h"
#include "engine/resource/Files.h"
#include "engine/resource/Resources.h"
#include "sample/server/WebServer.h"
#include "tests/Folders.h"
#include "tests/engine/TestFolder.h"
#include "tests/engine/ZipFile.h"

// Answers with the files that a test puts there. A file is asked for as "Data/x.txt", below "Android/".
class DownloadServer {
public:
    using Handler = httplib::Server::Handler;

    DownloadServer() {
        m_server.set_keep_alive_max_count(1);  // so that it stops at once
        m_server.set_pre_routing_handler([this](const auto& ask, auto& answer) {
            Handler handler;
            {
                // The handler is copied out under the lock and called after its release, so that a
                // slow one doesn't hold up Serve, Asked or other requests.
                const std::lock_guard lock(m_mutex);
                // The prefix is cut off by its length: "/Android/Data/x.txt" becomes "Data/x.txt".
                const std::string file = ask.path.substr(std::string("/Android/").size());
                // Counted before the lookup, so requests that end in a 404 count as well.
                ++m_asked[file];
                if (const auto found = m_files.find(file); found != m_files.end()) handler = found->second;
            }
            if (handler)
                handler(ask, answer);
            else
                answer.status = 404;
            return httplib::Server::HandlerResponse::Handled;
        });
        m_server.Begin();
    }
    ~DownloadServer() {
        // Set before the server ends, so that a handler still waiting in Silence can return.
        ending = true;
        m_server.End();
    }

    std::string Address() const { return "http://127.0.0.1:" + std::to_string(m_server.Port()); }
    void Serve(const std::string& file, std::string content) {
        Serve(file, [content = std::move(content)](const auto&, auto& answer) {
            answer.set_content(content, "application/octet-stream");
        });
    }
    void Serve(const std::string& file, Handler handler) {
        const std::lock_guard lock(m_mutex);
        m_files[file] = std::move(handler);
    }
    void ServeInParts(const std::string& file, std::string content, size_t count) {  // each breaks off
        // Rounded up so that count parts are enough: 1,000,000 bytes in 2 parts gives 500,001 and
        // then 499,999. The client gets past the first part only by asking for the rest from where
        // it stopped.
        const size_t part = content.size() / count + 1;
        Serve(file,
              [content = std::make_shared<std::string>(std::move(content)), part](const auto&, auto& answer) {
                  answer.set_content_provider(content->size(), "application/octet-stream",
                                              [=](size_t from, size_t left, httplib::DataSink& sink) {
                                                  sink.write(content->data() + from, std::min(left, part));
                                                  return false;
                                              });
              });
    }
    int Asked(const std::string& file) {
        const std::lock_guard lock(m_mutex);
        // A file that nobody has asked for gets an entry of 0 here, so this can't be const.
        return m_asked[file];
    }
    void Silence() {  // a handler that doesn't answer before the end
        while (!ending) std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }

    std::atomic<bool> ending = false;

private:
    WebServer m_server;
    std::mutex m_mutex;
    std::map<std::string, Handler> m_files;
    std::map<std::string, int> m_asked;
};

class Downloads : public testing::Test {
protected:
    Downloads() {
        QZ::SetGameClosed(false);
        Files::SetFolders(folder.Path("data"), folder.Path("cache"));
        Config::Override("download.address", server.Address());
        Config::Override("download.patience", "20");  // others use the machine, too
    }

    ~Downloads() override { Resources::SetFolders({}); }

    // Steps the program until something holds; false when it takes too long.
    template <class Condition>
    bool Until(Condition holds, double seconds = 20) {
        // The condition is tested before the first step, so one that already holds costs no step.
        // The limit is real time, not a number of steps.
        const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
        while (!holds()) {
            if (std::chrono::steady_clock::now() > end) return false;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            app.Step();
        }
        return true;
    }

    // The order matters: members go in reverse, so the App ends while the server still answers,
    // and the folder outlives both.
    TestFolder folder;
    DownloadServer server;
    App app{{.display = App::Options::Display::None}};
    Ref<SceneObject> game = SceneObject::Create("Game");
};

// With somebody who answers questions.
class StartDownloads : public Downloads {
protected:
    StartDownloads() {
        Resources::SetFolders({ProjectPath("sample/content/forms")});
        SceneObject::Create("UI Root_Form");
        game->Add<CStartQuestions>();
    }
    // Runs before the base destructor and its members, so the App and the game object still exist
    // here.
    ~StartDownloads() override { UIHandle::OnGameFinalize(); }

    bool IsAsked() const { return Form<CUI_WarningMsgForm>()->Visible(); }
    bool UntilAsked() {
        return Until([&] { return IsAsked(); });
    }
    void Confirm() { Form<CUI_WarningMsgForm>()->DoClickConfirm(); }
    void Decline() { Form<CUI_WarningMsgForm>()->DoClickCancel(); }
};
