/* Names that have a meaning in C code before anybody gives them one. */

/** Of C and of C++. */
export const C_KEYWORDS: ReadonlySet<string> = new Set(
    (
        'alignas alignof and and_eq asm auto bitand bitor bool break case catch char char16_t char32_t class compl const const_cast ' +
        'constexpr continue decltype default delete do double dynamic_cast else enum explicit export extern false float for friend ' +
        'goto if inline int long mutable namespace new noexcept not not_eq nullptr operator or or_eq private protected public ' +
        'register reinterpret_cast restrict return short signed sizeof static static_assert static_cast struct switch template this ' +
        'thread_local throw true try typedef typeid typename union unsigned using virtual void volatile wchar_t while xor xor_eq'
    ).split(' ')
);

/** Functions that programs link. What is called as one of them takes its place, and whoever calls it fails. */
export const C_LIBRARY: ReadonlySet<string> = new Set(
    (
        'main abort abs atan atexit atof atoi calloc ceil cos exit exp fabs fclose feof floor fopen fprintf fputs free fread fwrite getc getchar index isalpha isdigit ' +
        'log malloc memcmp memcpy memmove memset perror pow printf putc putchar puts rand read realloc remove rename rewind scanf sin sprintf sqrt strcat strcmp ' +
        'strcpy strlen strncpy tan time tmpfile tolower toupper write'
    ).split(' ')
);
