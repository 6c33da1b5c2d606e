#pragma once

#include <string>

#include "shell/shell.h"

// Stands in for any device: what it answers is settings, and an answer that is taken away is a refusal. Tests
// let it speak through its signals.
class DesktopShell : public Shell {
 public:
    struct Answers {
        std::string platform = "android";
        Answer channel = "demo";
        Answer version = "1.0";
        Answer build = "1";
        Answer manufacturer = "desktop";
        Answer device;
        Answer country = "CN";
        Answer gameCenterId;
        Answer vendorId;
        std::string language = "cn";
        bool network = true;
    };

    explicit DesktopShell(Answers answers) : answers(std::move(answers)) {}

    std::string platform() const override { return answers.platform; }
    Answer getChannel() override { return answers.channel; }
    Answer getAppVersion() override { return answers.version; }
    Answer getAppBuild() override { return answers.build; }
    Answer manufacturer() override { return answers.manufacturer; }
    Answer deviceName() override { return answers.device; }
    Answer getCountryCode() override { return answers.country; }
    std::string language() override { return answers.language; }
    Answer GetGCID() override { return answers.gameCenterId; }
    Answer GetIDFV() override { return answers.vendorId; }
    engine::Registration checkNetWork(std::function<void(bool reachable)> done) override;

    // A desktop has nobody to tell.
    void setPushTagAndAlias(const std::string&, const std::string&) override {}
    void setUserInfo(const std::string&, int) override {}
    void logEvent(int, const std::string&) override {}

    Answers answers;
};
