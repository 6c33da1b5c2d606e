/*
 * Shows the officers for sale as pages of faces, with the details of the chosen one beside them,
 * and sells that one for gems. The constructor collects and sorts the officers, builds the faces
 * and selects the first; from then on chosen_ is what every detail and the purchase go by.
 * Choosing a face sets it and fills the details again, and the callback given to keepUp does the
 * same for the marks of who works here. Buying asks first, then sends the request and closes the
 * window.
 */
#include "ui/staff/officer_view.h"

#include <algorithm>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/controls/confirm_boxes.h"
#include "app/controls/tips_control.h"
#include "app/events/bonus_days.h"
#include "app/prices/paying.h"
#include "app/prices/price_button.h"
#include "app/views/open_while.h"
#include "app/views/send_once.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/perks.h"
#include "data/staff_rules.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/staff/exclusive_view.h"
#include "ui/staff/gear_cells.h"
#include "ui/staff/skill_signs.h"
#include "ui/staff/staff_facts.h"
#include "ui/windows/keep_up.h"
#include "ui/windows/tabs.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/officer.layout";
constexpr std::size_t faces_on_page = 9;

// The label on the button and the purchase both take the price from here, with the bonus rate of
// the moment, so they agree.
int priceOf(const EmployeeRow& officer) {
    const int rate = BonusDays::getInstance().rate(perk::officer_price);
    return static_cast<int>(hiringPrice(officer, rate).gems);
}

}  // namespace

OfficerView::OfficerView(Panel& window) : window_(window) {
    for (const auto& kind : EmployeeRow::all()) {
        if (isInGallery(kind)) officers_.push_back(&kind);
    }
    // Stable, so officers of equal order stay as the table has them.
    std::ranges::stable_sort(officers_, {}, &EmployeeRow::elite_order);
    widget<Button>(window, "hire").onClick([this] { buy(); });
    widget<Button>(window, "gear").onClick([this] { window_.parent()->add<ExclusiveView>(*chosen_); });
    createIcon();
    // Comes after createIcon(), because select() looks up the faces by the names given there. It
    // also sets chosen_, which the buttons and showInfo() dereference without a check.
    select(*officers_.front());
    keepUp(window, [this] {
        for (const auto* const officer : officers_)
            window_.find("officer" + std::to_string(officer->id))
                ->find("works_here")
                ->setVisible(worksHere(*officer));
        showInfo();
    });
}

void OfficerView::createIcon() {
    auto& pages = widget<engine::PageView>(window_, "pages");
    // Twenty officers make pages of 9, 9 and 2: the inner loop stops at the end of the page or of
    // the list, whichever comes first.
    for (std::size_t first = 0; first < officers_.size(); first += faces_on_page) {
        auto& faces = widget<Panel>(pages.addPage(engine::makeFromLayout(layout, "leaf")), "faces");
        for (std::size_t i = first; i < std::min(first + faces_on_page, officers_.size()); ++i) {
            const EmployeeRow& officer = *officers_[i];
            auto& face = static_cast<Button&>(faces.adopt(engine::makeFromLayout(layout, "face")));
            // By this name select() and the constructor's callback find the face again.
            face.setName("officer" + std::to_string(officer.id));
            widget<Sprite>(face, "portrait").setImage(portraitOf(officer));
            face.find("works_here")->setVisible(worksHere(officer));
            face.onClick([this, &officer] { select(officer); });
        }
    }
    pages.arrange();
    addDots(window_, pages);
}

void OfficerView::select(const EmployeeRow& officer) {
    chosen_ = &officer;
    // The chosen face is disabled, which marks it and keeps it from being chosen twice; all the
    // others are enabled again.
    for (const auto* const one : officers_)
        widget<Button>(window_, "officer" + std::to_string(one->id)).setEnabled(one != chosen_);
    showInfo();
}

void OfficerView::showInfo() {
    TipsControl::getInstance().removeMarker(2);
    const EmployeeRow& officer = *chosen_;
    const std::string id = std::to_string(officer.id);
    widget<Sprite>(window_, "picture").setImage("officer/staff_" + id + "_img.png");
    widget<Label>(window_, "name").setText(getlang(officer.name));
    widget<Label>(window_, "star").setText(std::to_string(officer.star));
    widget<Label>(window_, "description").setText(getlang(officer.desc));
    showFigures(window_, officer);
    widget<Sprite>(window_, "special")
        .setImage("officer/staff_" + std::to_string(officer.special_type) + "_skill.png");
    widget<Label>(window_, "special_name").setText(getlang(officer.special_name));
    widget<Label>(window_, "special_words").setText(getlang(officer.special_desc));
    showSkill();

    const bool hired = worksHere(officer);
    // Exactly one of the two is visible, so nobody who works here already can be bought again.
    window_.find("hire")->setVisible(!hired);
    window_.find("hired")->setVisible(hired);
    showPrice(widget<Button>(window_, "hire"), {.gems = priceOf(officer)});
    window_.arrange();
}

void OfficerView::showSkill() {
    const EmployeeRow& officer = *chosen_;
    showOwnSkill(window_, officer);
    const auto* const gear = ExclusiveGearRow::get(officer.id);
    window_.find("gear")->setVisible(gear != nullptr);
    // Without gear of their own the button is hidden by now, and its labels keep what they had
    // unseen.
    if (!gear) return;
    widget<Sprite>(window_, "gear_icon").setImage(ownGearOf(officer));
    widget<Label>(window_, "gear_name").setText(getlang(gear->ex_name));
}

void OfficerView::buy() {
    constexpr int question = 631640, yes = 603285;
    const int price = priceOf(*chosen_);
    if (!app().isMyCity || !hasGems(price)) return;
    // The box depends on the price not having risen above the one in its question. Asked at 400,
    // it is no longer valid at 500, when a bonus has ended; at 300 it still is.
    openWhile(NoticeBox::show(window_, fillText(question, price), std::string(getlang(yes)),
                              agreeing({.gems = price},
                                       [id = chosen_->id] {
                                           // The id was copied when the question was asked, so it
                                           // is the officer in the question who is hired, whoever
                                           // is chosen by now.
                                           sendOnce("get_recruit", {{"id", id}});
                                           closeWindow(DialogId::officer);
                                       }),
                              {}, ConfirmBox::blue),
              [officer = chosen_, price] { return priceOf(*officer) <= price; });
}
