#ifndef QEL_FLOW_H
#define QEL_FLOW_H

/*
 * Runs the flows of a project on a device: docs/device-flows.md tells how to bring this into a program.
 * A build changes the settings below; the engine itself is in qel-flow.cpp.
 */

#define QEL_FOR_LVGL 1

/* More waiting steps than this are the mark of a flow that starts more than it ends. Memory is taken as they come. */
#define QEL_FLOW_QUEUE_SIZE 1000
/* The greatest number of operands that wait in an expression. */
#define QEL_FLOW_EVAL_STACK_SIZE 20
/* Whether the image is compressed. */
#define QEL_FOR_LVGL_LZ4_OPTION 1
/* Whether flows use Crypto.sha256. */
#define QEL_FOR_LVGL_SHA256_OPTION 1
/* Whether flows use functions such as Math.sin, for which 11 kB of the C library are linked. */
#define QEL_FOR_LVGL_MATH_OPTION 1
/* What flows use, by the numbers that the image has for it. The program does without the rest. */
#define QEL_FLOW_USES_OPERATION(number) 1
#define QEL_FLOW_USES_COMPONENT(number) 1
#define QEL_FLOW_USES_LVGL_ACTION(number) 1

#include <lvgl/lvgl.h>
#if LVGL_VERSION_MAJOR >= 9
#include <lvgl/src/lvgl_private.h>
#endif

#include <math.h>
#include <stdbool.h>
#include <stddef.h>
#include <stdint.h>
#include <string.h>

/* Where the memory comes from. A program can define its own two functions for the whole build. */
#ifndef QEL_FLOW_MALLOC
#if LVGL_VERSION_MAJOR >= 9
#define QEL_FLOW_MALLOC(size) lv_malloc(size)
#define QEL_FLOW_FREE(pointer) lv_free(pointer)
#else
#define QEL_FLOW_MALLOC(size) lv_mem_alloc(size)
#define QEL_FLOW_FREE(pointer) lv_mem_free(pointer)
#endif
#endif

/* Milliseconds since 1970 in local time, for Date.now(). A program that has a clock defines it. */
#ifndef QEL_FLOW_DATE
#define QEL_FLOW_DATE() lv_tick_get()
#endif

/* Translated texts are marked with this; a program that translates them defines it. */
#ifndef _
#define _(text) (text)
#endif

#ifdef __cplusplus
extern "C" {
#endif

typedef void (*ActionExecFunc)(lv_event_t *e);

enum {
    NATIVE_VAR_TYPE_NONE,
    NATIVE_VAR_TYPE_INTEGER,
    NATIVE_VAR_TYPE_FLOAT,
    NATIVE_VAR_TYPE_DOUBLE,
    NATIVE_VAR_TYPE_BOOLEAN,
    NATIVE_VAR_TYPE_STRING
};

/* A variable that the program holds: how to read it, and how to write it. The type says what these functions take and answer. */
typedef struct {
    int type;
    void (*get)(void);
    void (*set)(void);
} native_var_t;

/* Everything of a project that the engine uses. The build writes it; what the project lacks is 0. */
typedef struct qel_flow_project {
    const uint8_t *assets;
    uint32_t assets_size;
    /* By the numbers that flows use; the screens come first. */
    lv_obj_t **objects;
    uint16_t object_count;
    uint16_t screen_count;
    /* For each screen the number of its flow. */
    const uint16_t *screen_flows;
    lv_group_t **groups;
    uint16_t group_count;
    uint16_t action_count;
    const ActionExecFunc *actions;
    /* The first one is empty, and counts. */
    const native_var_t *native_vars;
    uint16_t native_var_count;
    uint16_t style_count;
    void (*add_style)(lv_obj_t *object, int32_t style);
    void (*remove_style)(lv_obj_t *object, int32_t style);
    /* Only where screens are deleted and made again. */
    void (*create_screen)(int screen);
    void (*change_color_theme)(uint32_t theme);
    const void *(*find_image)(const char *name);
    const lv_font_t *(*find_font)(const char *name);
    /* Only where expressions name such things. */
    const char *const *screen_names;
    const char *const *object_names;
    const char *const *group_names;
    const char *const *style_names;
} qel_flow_project_t;

/* What a program calls. */

/* Before the screens are created. Answers false when the flows can't run, as while they call a function of the program. */
bool qel_flow_init(const qel_flow_project_t *project);
/* Runs flows for at most 5 ms. Answers false after an error that nobody took. */
bool qel_flow_tick(void);
/* Ends everything and gives all memory back: from a function that flows have called, as soon as that is over. */
void qel_flow_end(void);
/* Screens are counted from 0. */
void qel_flow_show_screen(int screen);
int qel_flow_get_screen(void);
/* Who takes the texts of Log components, and an error that ends the flows; else they are in LVGL's log. */
void qel_flow_on_log(void (*take)(const char *text));
void qel_flow_on_error(void (*take)(const char *message, int flow, int component));

/* Variables of flows, by the numbers in `enum FlowGlobalVariables`. A text stays until some more were asked for. */
int32_t qel_flow_get_integer(int variable);
double qel_flow_get_double(int variable);
bool qel_flow_get_boolean(int variable);
const char *qel_flow_get_string(int variable);
void qel_flow_set_integer(int variable, int32_t value);
void qel_flow_set_double(int variable, double value);
void qel_flow_set_boolean(int variable, bool value);
void qel_flow_set_string(int variable, const char *value);

/* What a flow has given to the properties of a native action, while that runs: by the constants ACTION_…_PROPERTY_…. */
int32_t qel_flow_get_action_integer(lv_event_t *e, int property);
double qel_flow_get_action_double(lv_event_t *e, int property);
bool qel_flow_get_action_boolean(lv_event_t *e, int property);
const char *qel_flow_get_action_string(lv_event_t *e, int property);

/*
 * The MQTT client, which a program brings if its flows use one. `qel_mqtt_init` answers whatever stands for the new client; 0 when there is
 * none. Nobody waits for the rest: the program tells what comes of it, in the task that runs LVGL.
 */

void *qel_mqtt_init(const char *protocol, const char *host, int port, const char *user_name, const char *password);
void qel_mqtt_deinit(void *client);
void qel_mqtt_connect(void *client);
void qel_mqtt_disconnect(void *client);
void qel_mqtt_subscribe(void *client, const char *topic);
void qel_mqtt_unsubscribe(void *client, const char *topic);
void qel_mqtt_publish(void *client, const char *topic, const char *payload);

enum { QEL_MQTT_CONNECT, QEL_MQTT_RECONNECT, QEL_MQTT_CLOSE, QEL_MQTT_DISCONNECT, QEL_MQTT_OFFLINE, QEL_MQTT_END, QEL_MQTT_ERROR };
/* The text is that of an error. */
void qel_flow_mqtt_event(void *client, int event, const char *error);
void qel_flow_mqtt_message(void *client, const char *topic, size_t topic_length, const char *payload, size_t payload_length);

/* What generated screens call: docs/device-flows.md says what each function does. */

void *getFlowState(void *parent, int index);
void deletePageFlowState(int flow);
const char *evalTextProperty(void *flow, int component, int property, const char *message);
int32_t evalIntegerProperty(void *flow, int component, int property, const char *message);
uint32_t evalUnsignedIntegerProperty(void *flow, int component, int property, const char *message);
bool evalBooleanProperty(void *flow, int component, int property, const char *message);
const char *evalStringArrayPropertyAndJoin(void *flow, int component, int property, const char *message, const char *separator);
void assignIntegerProperty(void *flow, int component, int property, int32_t value, const char *message);
void assignBooleanProperty(void *flow, int component, int property, bool value, const char *message);
void assignStringProperty(void *flow, int component, int property, const char *value, const char *message);
void flowPropagateValueLVGLEvent(void *flow, int component, int output, lv_event_t *event);
uint32_t qel_flow_get_selected_theme_index(void);
float getTimelinePosition(void *flow);
/* The number of the tick whose label is asked for; expressions have it as Flow.index(). */
extern int32_t g_qelFlowLvlgMeterTickIndex;

/*
 * The curves of timelines: from 0 to 1 while the time goes from 0 to 1. They stand here so that only programs with such timelines have them.
 * Whole numbers stand in for functions of the C library, which are large: nobody sees a difference of 0.0001.
 */

/* Numbers have so many parts of 1 here, and are less than 4. */
#define QEL_CURVE_ONE (1 << 29)
#define QEL_CURVE_PARTS(number) ((int32_t)((number) * QEL_CURVE_ONE))

static inline int32_t qel_curve_multiply(int32_t left, int32_t right) { return (int32_t)((int64_t)left * right >> 32) * 8; }

/*
 * Where a point is that begins at 1, and turns around 0 while it comes nearer. It goes the first 512th of its way, which is nearly
 * straight; then each round doubles the way.
 */
static inline int32_t qel_curve_swing(int32_t time, int32_t nearing, int32_t turning) {
    const int32_t nearer = qel_curve_multiply(time, nearing);
    const int32_t turned = qel_curve_multiply(time, turning);
    int32_t place = QEL_CURVE_ONE - nearer + (qel_curve_multiply(nearer, nearer) - qel_curve_multiply(turned, turned)) / 2;
    int32_t height = turned - qel_curve_multiply(nearer, turned);
    for (int i = 0; i < 9; i++) {
        const int32_t next = qel_curve_multiply(place, place) - qel_curve_multiply(height, height);
        height = 2 * qel_curve_multiply(place, height);
        place = next;
    }
    return place;
}

enum { QEL_CURVE_QUAD, QEL_CURVE_CUBIC, QEL_CURVE_QUART, QEL_CURVE_QUINT, QEL_CURVE_SINE, QEL_CURVE_EXPO, QEL_CURVE_CIRC, QEL_CURVE_BACK, QEL_CURVE_ELASTIC, QEL_CURVE_BOUNCE };

/* A curve that begins slowly, or half of one that also ends slowly. */
static inline int32_t qel_curve_begin(int curve, int32_t x, bool is_half) {
    const double pi = 3.14159265358979;
    const int32_t left = QEL_CURVE_ONE - x;
    switch (curve) {
        case QEL_CURVE_SINE:
            return QEL_CURVE_ONE - qel_curve_swing(x, 0, QEL_CURVE_PARTS(pi / 2 / 512));
        case QEL_CURVE_EXPO:
            return qel_curve_swing(left, QEL_CURVE_PARTS(6.93147180559945 / 512), 0);
        case QEL_CURVE_ELASTIC:
            return qel_curve_swing(left, QEL_CURVE_PARTS(6.93147180559945 / 512), is_half ? QEL_CURVE_PARTS(20 * pi / 4.5 / 512) : QEL_CURVE_PARTS(20 * pi / 3 / 512));
        case QEL_CURVE_CIRC: {
            const uint32_t square = (uint32_t)(QEL_CURVE_ONE - qel_curve_multiply(x, x)) * 2;
            uint32_t root = 0;
            for (uint32_t bit = 1 << 15; bit; bit /= 2)
                if ((root + bit) * (root + bit) <= square) root += bit;
            return QEL_CURVE_ONE - (int32_t)(root << 14);
        }
        case QEL_CURVE_BACK: {
            const int32_t back = is_half ? QEL_CURVE_PARTS(1.70158 * 1.525) : QEL_CURVE_PARTS(1.70158);
            return qel_curve_multiply(qel_curve_multiply(x, x), qel_curve_multiply(back + QEL_CURVE_ONE, x) - back);
        }
        case QEL_CURVE_BOUNCE: {
            /* Each jump takes half as long as the one before. The first one began before the curve. */
            int32_t time = (left >> 2) * 11;
            int32_t half = QEL_CURVE_ONE;
            for (; time > half; half >>= 1) time -= half + (half >> 1);
            return qel_curve_multiply(half, half) - qel_curve_multiply(time, time);
        }
        default: {
            int32_t power = x;
            for (int i = QEL_CURVE_QUAD; i <= curve; i++) power = qel_curve_multiply(power, x);
            return power;
        }
    }
}

/* `way` is 0 for a curve that begins slowly, 1 for one that ends slowly, 2 for both. */
static inline float qel_flow_ease(int curve, int way, float t) {
    const bool is_half = way == 2;
    if (t <= 0) return 0;
    if (!(t < 1)) return 1;
    const int32_t time = QEL_CURVE_PARTS(t);
    const bool is_reversed = way == 1 || (is_half && time > QEL_CURVE_ONE / 2);
    const int32_t x = is_reversed ? QEL_CURVE_ONE - time : time;
    const int32_t y = qel_curve_begin(curve, is_half ? x * 2 : x, is_half) >> is_half;
    return (float)(is_reversed ? QEL_CURVE_ONE - y : y) / QEL_CURVE_ONE;
}
#define qel_linear(t) (t)
#define qel_easeInQuad(t) qel_flow_ease(0, 0, t)
#define qel_easeOutQuad(t) qel_flow_ease(0, 1, t)
#define qel_easeInOutQuad(t) qel_flow_ease(0, 2, t)
#define qel_easeInCubic(t) qel_flow_ease(1, 0, t)
#define qel_easeOutCubic(t) qel_flow_ease(1, 1, t)
#define qel_easeInOutCubic(t) qel_flow_ease(1, 2, t)
#define qel_easeInQuart(t) qel_flow_ease(2, 0, t)
#define qel_easeOutQuart(t) qel_flow_ease(2, 1, t)
#define qel_easeInOutQuart(t) qel_flow_ease(2, 2, t)
#define qel_easeInQuint(t) qel_flow_ease(3, 0, t)
#define qel_easeOutQuint(t) qel_flow_ease(3, 1, t)
#define qel_easeInOutQuint(t) qel_flow_ease(3, 2, t)
#define qel_easeInSine(t) qel_flow_ease(4, 0, t)
#define qel_easeOutSine(t) qel_flow_ease(4, 1, t)
#define qel_easeInOutSine(t) qel_flow_ease(4, 2, t)
#define qel_easeInExpo(t) qel_flow_ease(5, 0, t)
#define qel_easeOutExpo(t) qel_flow_ease(5, 1, t)
#define qel_easeInOutExpo(t) qel_flow_ease(5, 2, t)
#define qel_easeInCirc(t) qel_flow_ease(6, 0, t)
#define qel_easeOutCirc(t) qel_flow_ease(6, 1, t)
#define qel_easeInOutCirc(t) qel_flow_ease(6, 2, t)
#define qel_easeInBack(t) qel_flow_ease(7, 0, t)
#define qel_easeOutBack(t) qel_flow_ease(7, 1, t)
#define qel_easeInOutBack(t) qel_flow_ease(7, 2, t)
#define qel_easeInElastic(t) qel_flow_ease(8, 0, t)
#define qel_easeOutElastic(t) qel_flow_ease(8, 1, t)
#define qel_easeInOutElastic(t) qel_flow_ease(8, 2, t)
#define qel_easeInBounce(t) qel_flow_ease(9, 0, t)
#define qel_easeOutBounce(t) qel_flow_ease(9, 1, t)
#define qel_easeInOutBounce(t) qel_flow_ease(9, 2, t)

#ifdef __cplusplus
}
#endif

#ifdef __cplusplus

struct ArrayBlock;

/* The kinds of values, by the codes that the image has for them. */
enum : uint8_t {
    VALUE_UNDEFINED = 0,
    VALUE_NULL = 1,
    VALUE_BOOLEAN = 2,
    VALUE_INTEGER = 7,
    VALUE_DOUBLE = 12,
    VALUE_TEXT = 13,
    VALUE_LASTING_TEXT = 14,
    VALUE_ARRAY = 15,
    VALUE_IMAGE_ARRAY = 16,
    VALUE_BLOB = 19,
    VALUE_DATE = 21,
    VALUE_ERROR = 27,
    VALUE_WIDGET = 34,
    VALUE_JSON = 35
};

/* What a value consists of. */
struct QelValueBits {
    union {
        struct {
            uint8_t type;
            /* Whether the payload is a counted block. */
            bool isCounted;
            /* Only the evaluation of expressions uses it. */
            uint16_t place;
#if UINTPTR_MAX > UINT32_MAX
            /* How many elements of its block an array has. */
            uint32_t length;
#endif
        };
        uint32_t head;
#if UINTPTR_MAX > UINT32_MAX
        uint64_t firstHalf __attribute__((packed, aligned(4)));
#endif
    };
    union {
        uint32_t words[2];
        uint64_t payload __attribute__((packed, aligned(4)));
    };

#if UINTPTR_MAX > UINT32_MAX
    /* Large processors wait when they read in greater pieces than they have written: so both halves are always written and copied whole. */
    explicit QelValueBits(uint32_t head, uint32_t word = 0) : firstHalf(head), payload(word) {}
    QelValueBits(const QelValueBits &other) : firstHalf(other.firstHalf), payload(other.payload) {}
    QelValueBits &operator=(const QelValueBits &other) {
        firstHalf = other.firstHalf;
        payload = other.payload;
        return *this;
    }
    uint32_t &arrayLength() { return length; }
#else
    /* Small ones leave words as they are that a kind doesn't need. */
    explicit QelValueBits(uint32_t head) : head(head) {}
    QelValueBits(uint32_t head, uint32_t word) : head(head) { words[0] = word; }
    uint32_t &arrayLength() { return words[1]; }
#endif
    uint32_t arrayLength() const { return const_cast<QelValueBits *>(this)->arrayLength(); }
};

/*
 * A value of a flow, in 12 bytes, or 16 on large processors. Texts and arrays are counted blocks that values share; arrays and structures
 * behave as copies all the same. Numbers are whole ones while they fit into 32 bits, else doubles.
 */
struct Value : QelValueBits {
    Value() : QelValueBits(VALUE_UNDEFINED) {}
    explicit Value(uint8_t type) : QelValueBits(type) {}
    Value(uint8_t type, uint32_t word) : QelValueBits(type, word) {}
    Value(const Value &other) : QelValueBits(other) {
        if (isCounted) retain();
    }
    Value(Value &&other) noexcept : QelValueBits(other) { other.head = VALUE_UNDEFINED; }
    /* Where the compiler sees that the value was moved away, nothing is left to do: this makes programs smaller. */
    __attribute__((always_inline)) ~Value() {
        if (!__builtin_constant_p(isCounted) || isCounted) letGo();
    }
    Value &operator=(const Value &other) {
        return *this = Value(other);
    }
    __attribute__((always_inline)) Value &operator=(Value &&other) noexcept {
        takeOver(other);
        other.head = VALUE_UNDEFINED;
        return *this;
    }

    int32_t getInt() const;
    float getFloat() const { return (float)getDouble(); }
    double getDouble() const;
    bool getBoolean() const;
    /* Valid as long as the value stays; an empty text for what is none. */
    const char *getString() const;

    bool isArray() const { return type == VALUE_ARRAY || type == VALUE_IMAGE_ARRAY; }
    /* The elements, or the fields of a structure in their order, to be read and changed. Nothing else sees the change. 0 without memory for that. */
    ArrayBlock *getArray();
    static Value makeArrayRef(int count, int typeNumber, int unused);

    template <typename T> T get() const {
        static_assert(sizeof(T) <= sizeof(payload), "A value has room for 8 bytes");
        // Not with memcpy: for some processors compilers then warn of a pointer to what is gone.
        union {
            uint64_t bits;
            T value;
        } copy = {payload};
        return copy.value;
    }
    template <typename T> void set(T payload) {
        static_assert(sizeof(T) <= sizeof(words), "A value has room for 8 bytes");
        memcpy(words, &payload, sizeof(T));
    }

private:
    void retain() { ++*get<uint32_t *>(); }
    void letGo() {
        if (isCounted && --*get<uint32_t *>() == 0) destroy();
    }
    /* The other one must forget what it has held. */
    void takeOver(const Value &other) {
        letGo();
        (QelValueBits &)*this = other;
    }
    void destroy();
};

struct ArrayBlock {
    uint32_t references;
    /* The number of the type that the value was made for. */
    uint32_t typeNumber;
    uint32_t count;
    Value values[1];
};

Value IntegerValue(int32_t value);
Value FloatValue(float value);
Value DoubleValue(double value);
Value BooleanValue(bool value);
Value StringValue(const char *value);

/*
 * An array as `structs.h` has it, by the number of its type. The elements are places to read and to change: a structure can be taken from one
 * and put back. Nothing else sees the change until the array is put where it came from. Without memory for its elements it has the size 0.
 */
template <typename T, int type> struct ArrayOf {
    Value value;

    ArrayOf(const Value &value) : value(value) {}
    explicit ArrayOf(int size) : value(Value::makeArrayRef(size, type, 0)) {}
    int size() {
        const ArrayBlock *const array = value.getArray();
        return array ? (int)array->count : 0;
    }
    Value &operator[](int index) { return value.getArray()->values[index]; }
};
typedef ArrayOf<bool, 65538> ArrayOfBoolean;
typedef ArrayOf<int, 65543> ArrayOfInteger;
typedef ArrayOf<float, 65547> ArrayOfFloat;
typedef ArrayOf<double, 65548> ArrayOfDouble;
typedef ArrayOf<const char *, 65549> ArrayOfString;

/* The whole value of a variable, also a structure or an array. */
Value qel_flow_get_variable(int variable);
void qel_flow_set_variable(int variable, const Value &value);

#endif

#endif
