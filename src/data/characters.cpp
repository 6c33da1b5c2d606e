#include "data/characters.h"

Table<StatusRow> StatusRow::table = {
    "status",
    {
        {"min_data", &Row::min_data},
        {"max_data", &Row::max_data},
    },
};

Table<StatusBubbleRow> StatusBubbleRow::table = {
    "status_model",
    {
        {"file", &Row::file},
        {"action_work", &Row::action_work},
        {"langid", &Row::says, text_id},
        {"text1", &Row::text, text_id},
        {"guide_img", &Row::guide_img},
        {"button_text", &Row::button_text, text_id},
        {"func_button", &Row::func_button},
    },
};

Table<LookRow> LookRow::table = {
    "model",
    {
        {"path", &Row::path},
        {"file", &Row::file},
        {"file_heal", &Row::file_heal},
        {"action_file", &Row::action_file},
        {"action_file_heal", &Row::action_file_heal},
        {"action_run", &Row::action_run},
        {"action_idle", &Row::action_idle},
        {"action_clear", &Row::action_clear},
        {"action_work", &Row::action_work},
        {"action_cure", &Row::action_cure},
        {"action_op", &Row::action_op},
        {"action_drink", &Row::action_drink},
        {"action_die", &Row::action_die},
        {"action_sit", &Row::action_sit},
        {"action_jiaohua", &Row::action_argue},
        {"faces", &Row::faces},
    },
};

Table<AdviceRow> AdviceRow::table = {
    "talk",
    {
        {"message_id", &Row::message_id, text_id},
        {"mood", &Row::mood},
        {"min_data", &Row::min_data},
        {"max_data", &Row::max_data},
        {"time", &Row::time},
    },
};

std::string faceName(int model, int face) {
    const auto* const looks = LookRow::get(model);
    const int number = looks && looks->faces > 1 ? face % looks->faces : 0;
    return number ? "_face" + std::to_string(number + 1) : "";
}
