#pragma once

#include <string>
#include <vector>

#include "engine/registration.h"
#include "framework/session.h"
#include "framework/value.h"
#include "ui/windows/dialog_screen.h"

namespace engine {
class Button;
}

// A hospital of the account, as the server lists it.
struct AccountHospital {
    std::string pid, name;
    int level = 0;
    // It would be founded by choosing it.
    bool new_account = false;
};
std::vector<AccountHospital> readHospitals(const Value& list);

// Which hospitals the account has. Choosing another one loads the game anew with it.
class AccountList : public SessionModule<AccountList> {
 public:
    void requestInfo();
    std::vector<AccountHospital> hospitals() const;
    void exchange(const std::string& pid);

 private:
    // Empty when there is only the one that is open.
    std::vector<AccountHospital> hospitals_;
    std::vector<engine::Registration> listening_;
};

// The window to choose in.
class AccountListView final : public DialogScreen {
 public:
    explicit AccountListView(engine::Panel& window);

 private:
    void choose(std::size_t row);

    // As they are shown: the server's list may arrive meanwhile.
    const std::vector<AccountHospital> hospitals_;
    std::vector<engine::Handle<>> rows_;
    engine::Button& confirm_;
    std::string chosen_;
};

// When the server doesn't know which of its hospitals a device means, the player says it, once.
class BindAccountView : public SessionModule<BindAccountView> {
 public:
    void begin(engine::Node& layer, std::vector<AccountHospital> hospitals);

 private:
    void choose(std::size_t row);
    void onBindAccount(const Value& answer);

    std::vector<AccountHospital> hospitals_;
    engine::Handle<engine::Panel> panel_;
    std::vector<engine::Handle<>> rows_;
    std::string chosen_;
    engine::Registration answer_;
};
