/*
 * Turns the data of a quest into its picture's path, its sentence and its count. Quests that send
 * patients take picture and words from the tables of patients and diseases; the others, and those
 * whose row isn't found there, go by their kind and goal.
 */
#include "ui/unions/quest_facts.h"

#include <algorithm>

#include "data/lang.h"
#include "data/patients.h"
#include "data/unions.h"
#include "data/utils.h"

namespace {

const char* signOf(UnionQuestKind kind) {
    switch (kind) {
        case UnionQuestKind::cure:
            return "cure";
        case UnionQuestKind::money:
            return "money";
        case UnionQuestKind::perfect:
            return "perfect";
        case UnionQuestKind::emergency:
            return "emergency";
        case UnionQuestKind::challenge:
            return "challenge";
        case UnionQuestKind::challenge_any:
            return "challengeany";
        case UnionQuestKind::cure_continue:
            return "curecontinue";
        // Every kind not named above shares this sign, the two super kinds among them.
        default:
            return "3starany";
    }
}

}  // namespace

std::string pictureOf(const UnionQuestRow& quest) {
    const auto* const patient = quest.sendsPatients() ? PatientRow::get(quest.first_parameter) : nullptr;
    if (patient) return "model/image/patient_" + std::to_string(patient->image_id1) + ".png";
    return std::string("task/tasktype_") + signOf(quest.kind()) + ".png";
}

std::string wordsOf(const UnionQuestRow& quest) {
    // Only with sendsPatients() is second_parameter taken for a disease; a challenge puts it into
    // its sentence as a number.
    if (const auto* const disease = DiseaseRow::get(quest.second_parameter); quest.sendsPatients() && disease)
        return fillText(quest.name, quest.num, getlang(disease->name));
    if (quest.kind() == UnionQuestKind::challenge)
        return fillText(quest.name, formatNumber(quest.first_parameter), quest.second_parameter);
    return fillText(quest.name, quest.goal());
}

bool isSuper(const UnionQuestRow& quest) {
    return quest.kind() == UnionQuestKind::super_cure || quest.kind() == UnionQuestKind::super_affix;
}

std::string progressOf(const UnionQuest& quest) {
    // More may be finished than needed: 15 of 12 shows as "12/12".
    return formatNumber(std::min(quest.finished, quest.row().goal())) + "/" +
           formatNumber(quest.row().goal());
}
