/*
 * Runs an image, which comes by the standard input, and tells what came out as lines of JSON. The arguments are what happens:
 *   start       the first screen is shown, and flows go on until nothing is left to do
 *   run         flows go on
 *   17          so many milliseconds pass, then they go on
 * With these nothing goes on by itself:
 *   show=N      the screen N is shown
 *   delete=F    the screen of the flow F is deleted
 *   event=F,C,O the component C of the flow F sends an event out of its output O
 *   read=F,C,P  tells the text of the component's property P
 *   pass=17     so many milliseconds pass
 *   turn=N      at most so many steps are taken
 * And to measure, in nanoseconds:
 *   step        flows go on until nothing is left to do: how long a step takes
 *   look=F,C,P  how long a screen waits for the text of a property, when a variable has changed and when none has
 */
#include "lvgl-stand-in.cpp"
#include "qel-flow.cpp"
#include <chrono>
#include <cstdlib>
#include "mqtt-client.h"

/** So many reservations of memory fail, each in a run of its own. */
static const int MOST_FAILURES = 400;

/** More than devices have. */
static const size_t ALL_MEMORY = 1 << 22;

static uint32_t tick;
static long reservationsLeft = -1;
static long blockCount;
static size_t bytesInUse;
static size_t mostBytes;

extern "C" {
void *lv_malloc(size_t size) {
    if ((reservationsLeft >= 0 && reservationsLeft-- == 0) || bytesInUse + size > ALL_MEMORY) return nullptr;
    size_t *const block = (size_t *)malloc(size + 16);
    *block = size;
    blockCount++;
    bytesInUse += size;
    if (bytesInUse > mostBytes) mostBytes = bytesInUse;
    // What is read before it was written should be noticed.
    memset(block + 2, 0xa5, size);
    return block + 2;
}

void lv_free(void *memory) {
    size_t *const block = (size_t *)memory - 2;
    blockCount--;
    bytesInUse -= *block;
    memset(memory, 0x5a, *block);
    free(block);
}

uint32_t lv_tick_get(void) { return tick; }
}

static bool isSilent;

static void tell(const char *kind, const char *text) {
    if (isSilent) return;
    const long left = reservationsLeft;
    reservationsLeft = -1;
    Value quoted;
    for (TextWriter writer(quoted); writer.next();) writeQuoted(writer, toTextView(text));
    if (isError(quoted)) quoted = makeLastingText("\"There is no memory left\"");
    printf("{\"%s\": %s}\n", kind, quoted.getString());
    reservationsLeft = left;
}

/** How long one of so many takes. */
template <typename Work> static double measure(long &count, Work work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::nano>(std::chrono::steady_clock::now() - start).count() / (double)count;
}

static void measureLooks(const int *place) {
    void *const flow = getFlowState(nullptr, place[0]);
    long count = 100000;
    const auto look = [&](int change) {
        return measure(count, [&] {
            for (long i = 0; i < count; i++, engine.changeCount += (uint32_t)change) evalTextProperty(flow, place[1], place[2], "");
        });
    };
    const double changed = look(1);
    printf("{\"changed\": %g, \"unchanged\": %g}\n", changed, look(0));
}

static void carryOut(const char *call) {
    int place[3];
    const bool measures = strcmp(call, "step") == 0 || strncmp(call, "look", 4) == 0;
    if (measures && isSilent) return;
    if (strcmp(call, "step") == 0) {
        long count = 0;
        const double time = measure(count, [&] {
            for (; engine.steps[WAITING].first; count++) runStep();
        });
        printf("{\"step\": %g}\n", time);
        return;
    }
    if (sscanf(call, "look=%d,%d,%d", place, place + 1, place + 2) == 3) return measureLooks(place);
    if (sscanf(call, "turn=%d", place) == 1) {
        runTurn((unsigned)place[0]);
        return;
    }
    if (sscanf(call, "pass=%d", place) == 1) {
        tick += (uint32_t)place[0];
        return;
    }
    if (sscanf(call, "show=%d", place) == 1) return qel_flow_show_screen(place[0]);
    if (sscanf(call, "delete=%d", place) == 1) return deletePageFlowState(place[0]);
    if (sscanf(call, "event=%d,%d,%d", place, place + 1, place + 2) == 3) return flowPropagateValueLVGLEvent(getFlowState(nullptr, place[0]), place[1], place[2], nullptr);
    if (sscanf(call, "read=%d,%d,%d", place, place + 1, place + 2) == 3) return tell("text", evalTextProperty(getFlowState(nullptr, place[0]), place[1], place[2], "text"));
    if (strcmp(call, "start") == 0) qel_flow_show_screen(0);
    else if (strcmp(call, "run") != 0) tick += (uint32_t)atoi(call);
    for (int turns = 0; qel_flow_tick() && engine.steps[WAITING].first && turns < 100; turns++) {}
}

/** As code of a program does it, to which the engine gives the elements as a copy. */
static void readElements(int variable) {
    ArrayOf<Value, 0> elements(qel_flow_get_variable(variable));
    for (int i = 0; i < elements.size(); i++) elements[i].getInt();
}

static void runAll(const qel_flow_project_t &project, int count, char **calls) {
    notes.clear();
    const bool isReady = qel_flow_init(&project);
    // Screens ask for their flows whatever has come of that.
    getFlowState(nullptr, 0);
    if (isReady) {
        for (int i = 0; i < count; i++) carryOut(calls[i]);
        for (unsigned i = 0; i < engine.image.globalCount; i++) readElements((int)i);
        if (!isSilent) {
            for (const std::string &note : notes) tell("call", note.c_str());
            for (unsigned i = 0; i < engine.image.globalCount; i++) tell("variable", toText(engine.globals[i]).getString());
        }
    }
    qel_flow_end();
    blockCount += clientCount;
}

int main(int count, char **arguments) {
    std::vector<uint8_t> bytes;
    for (int byte; (byte = getchar()) != EOF;) bytes.push_back((uint8_t)byte);
    const uint16_t flows[] = {0, 1, 2, 3};
    static lv_obj_t *objects[20];
    for (lv_obj_t *&object : objects) object = (lv_obj_t *)(void *)makeStandIn();
    qel_flow_project_t project = {};
    project.objects = objects;
    project.object_count = 20;
    project.assets = bytes.data();
    project.assets_size = (uint32_t)bytes.size();
    project.screen_count = 4;
    project.screen_flows = flows;
    qel_flow_on_log([](const char *text) { tell("log", text); });
    qel_flow_on_error([](const char *message, int, int) { tell("error", message); });
    runAll(project, count - 1, arguments + 1);
    printf("{\"blocks\": %ld, \"most\": %zu}\n", blockCount, mostBytes);
    // Then each reservation of memory fails in turn. All must end well, whatever comes of it.
    isSilent = true;
    int failing = 0;
    for (; failing < MOST_FAILURES && blockCount == 0; failing++) {
        reservationsLeft = failing;
        runAll(project, count - 1, arguments + 1);
        if (reservationsLeft >= 0) break;
        if (blockCount) printf("{\"error\": \"%ld blocks are left when reservation %d fails\"}\n", blockCount, failing);
    }
    printf("{\"failures\": %d}\n", failing);
}
