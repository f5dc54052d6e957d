/** Functions that the code of screens has beside those of LVGL, where it needs them. */
export const HELPERS: { readonly [name: string]: string } = {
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
    // Of a longer text, a text area shows as many characters as it takes: 0 takes them all.
    isTextShown: `static bool isTextShown(const char *text, const char *shown, uint32_t max_length) {
    uint32_t length = 0;
    while (*text && *text == *shown) {
        if ((*text & 0xc0) != 0x80) length++;
        text++;
        shown++;
    }
    return !*shown && (!*text || (max_length > 0 && length == max_length));
}

`
};
