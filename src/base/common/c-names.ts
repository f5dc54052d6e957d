/* Names that have a meaning in C code before anybody gives them one. */

/** Of C99 and its header for truth values. */
export const C99_KEYWORDS: ReadonlySet<string> = new Set(
    (
        'auto bool break case char const continue default do double else enum extern false float for goto if inline int long register restrict return short ' +
        'signed sizeof static struct switch true typedef union unsigned void volatile while _Bool _Complex _Imaginary'
    ).split(' ')
);

/** Of every C and C++. */
export const C_KEYWORDS: ReadonlySet<string> = new Set([
    ...C99_KEYWORDS,
    ...(
        'alignas alignof and and_eq asm bitand bitor catch char16_t char32_t class compl const_cast constexpr decltype delete dynamic_cast explicit export ' +
        'friend mutable namespace new noexcept not not_eq nullptr operator or or_eq private protected public reinterpret_cast static_assert static_cast ' +
        'template this thread_local throw try typeid typename typeof using virtual wchar_t xor xor_eq'
    ).split(' ')
]);

/** The limits of C's whole numbers, such as "INT32_MAX", and how they are written. Headers that every program has replace them wherever they stand. */
const NUMBER_MACROS = /^((U?INT(\d+|_LEAST\d+|_FAST\d+|MAX|PTR)?|U?(CHAR|SHRT|LONG|LLONG)|SCHAR|WCHAR|WINT|S?SIZE|PTRDIFF|SIG_ATOMIC)_(MIN|MAX|WIDTH|BIT)|(PRI|SCN)[diouxX]((LEAST|FAST)?\d+|MAX|PTR))$/;

export const isNumberMacro = (name: string): boolean => NUMBER_MACROS.test(name);

/** What other headers of C replace. LVGL has macros and constants by the thousand; and C++ takes no member that is called as its own type. */
const TAKEN_BY_HEADERS = new RegExp(
    `^(${[
        'NULL|EOF|BUFSIZ|RAND_MAX|PATH_MAX|NAME_MAX|EXIT_(SUCCESS|FAILURE)|SEEK_(SET|CUR|END)|(BIG|LITTLE)_ENDIAN|BYTE_ORDER|errno|stdin|stdout|stderr|signgam',
        'NAN|INFINITY|HUGE_VAL[FL]?|MAXFLOAT|FP_(NAN|INFINITE|ZERO|SUBNORMAL|NORMAL)|M_(E|LOG2E|LOG10E|LN2|LN10|PI|PI_2|PI_4|1_PI|2_PI|2_SQRTPI|SQRT2|SQRT1_2)',
        '(LV|LVGL)_[A-Z0-9_]+|lv_\\w+_t'
    ].join('|')})$`
);

/** Whether C code can't use the name for something of its own. */
export const hasMeaningInC = (name: string): boolean => C_KEYWORDS.has(name) || isNumberMacro(name) || TAKEN_BY_HEADERS.test(name);

/** Functions that programs link. What is called as one of them takes its place, and whoever calls it fails. */
export const C_LIBRARY: ReadonlySet<string> = new Set(
    (
        'main abort abs atan atexit atof atoi calloc ceil cos exit exp fabs fclose feof floor fopen fprintf fputs free fread fwrite getc getchar index isalpha isdigit ' +
        'log malloc memcmp memcpy memmove memset perror pow printf putc putchar puts rand read realloc remove rename rewind scanf sin sprintf sqrt strcat strcmp ' +
        'strcpy strlen strncpy tan time tmpfile tolower toupper write'
    ).split(' ')
);
