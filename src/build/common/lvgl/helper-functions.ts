/** Functions that the code of screens has beside those of LVGL, where it needs them. */
export const HELPERS: { readonly [name: string]: string } = {
    // Timelines can't begin with the numbers that stand for other lengths.
    getLengthInPixels: `static int32_t getLengthInPixels(lv_obj_t *obj, lv_style_prop_t property, int32_t pixels) {
    int32_t length = lv_obj_get_style_prop(obj, LV_PART_MAIN, property).num;
    return LV_COORD_IS_PX(length) ? length : pixels;
}

`,
    // Once the list was open, its label reads the options where they stand, and LVGL frees those that are replaced.
    changeDropdownOptions: `static void changeDropdownOptions(lv_obj_t *dropdown, const char *options) {
    lv_dropdown_set_options(dropdown, options);
    lv_obj_t *list = lv_dropdown_get_list(dropdown);
    lv_obj_t *label = list ? lv_obj_get_child(list, 0) : 0;
    if (label) lv_label_set_text_static(label, lv_dropdown_get_options(dropdown));
}

`,
    // 0 when the roller shows these options already. One that goes on for ever has them several times.
    compareRollerOptions: `static int compareRollerOptions(lv_roller_t *roller, const char *new_val, const char *cur_val, int mode) {
    (void)roller;
    if (mode == LV_ROLLER_MODE_NORMAL) return strcmp(new_val, cur_val);
    size_t length = strlen(new_val);
    while (strncmp(new_val, cur_val, length) == 0) {
        cur_val += length;
        if (*cur_val == 0) return 0;
        if (*cur_val++ != '\\n') return 1;
    }
    return 1;
}

`,
    // A text area leaves out what it doesn't accept, and what is too long: then it shows less than the text.
    isTextShown: `static bool isTextShown(lv_obj_t *textarea, const char *text) {
    const char *shown = lv_textarea_get_text(textarea);
    const char *accepted = lv_textarea_get_accepted_chars(textarea);
    uint32_t room = lv_textarea_get_max_length(textarea);
    bool accepts_all = !accepted || !*accepted;
    if (accepts_all && room == 0) return strcmp(text, shown) == 0;
    uint32_t length = 0;
    while (*text && (room == 0 || length < room)) {
        size_t size = 1;
        while ((text[size] & 0xc0) == 0x80) size++;
        bool is_accepted = accepts_all;
        for (const char *c = accepted; !is_accepted && *c; c++) is_accepted = strncmp(c, text, size) == 0;
        if ((*text == '\\n' || *text == '\\r') && lv_textarea_get_one_line(textarea)) is_accepted = false;
        if (is_accepted) {
            if (strncmp(shown, text, size) != 0) return false;
            shown += size;
            length++;
        }
        text += size;
    }
    return !*shown;
}

`
};
