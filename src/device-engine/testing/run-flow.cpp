/*
 * Runs an image, which comes by the standard input, and tells what came out as lines of JSON. The arguments are what happens:
 *   fail=N      the Nth reservation of memory fails (in front of the others)
 *   start       the first screen is shown
 *   run         flows go on until nothing is left to do
 *   17          so many milliseconds pass, then they go on
 *   event=F,C,O the component C of the flow F sends an event out of its output O
 *   read=F,C,P  tells the text of the component's property P
 */
#include "lvgl-stand-in.cpp"
#include "qel-flow.cpp"
#include <cstdlib>

static uint32_t tick;
static long reservationsLeft = -1;
static long blockCount;
static size_t bytesInUse;
static size_t mostBytes;

extern "C" {
void *lv_malloc(size_t size) {
    if (reservationsLeft >= 0 && reservationsLeft-- == 0) return nullptr;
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

static void tell(const char *kind, const char *text) {
    const long left = reservationsLeft;
    reservationsLeft = -1;
    const Value quoted = writeText([&](TextSink &sink) { writeQuoted(sink, toTextView(text)); });
    printf("{\"%s\": %s}\n", kind, quoted.getString());
    reservationsLeft = left;
}

int main(int count, char **arguments) {
    std::vector<uint8_t> image;
    for (int byte; (byte = getchar()) != EOF;) image.push_back((uint8_t)byte);
    const uint16_t flows[] = {0, 1, 2, 3};
    static lv_obj_t *objects[20];
    for (lv_obj_t *&object : objects) object = (lv_obj_t *)(void *)makeStandIn();
    qel_flow_project_t project = {};
    project.objects = objects;
    project.object_count = 20;
    project.assets = image.data();
    project.assets_size = (uint32_t)image.size();
    project.screen_count = 4;
    project.screen_flows = flows;
    qel_flow_on_log([](const char *text) { tell("log", text); });
    qel_flow_on_error([](const char *message, int, int) { tell("error", message); });
    int first = 1;
    if (count > 1 && sscanf(arguments[1], "fail=%ld", &reservationsLeft) == 1) first++;
    if (qel_flow_init(&project)) {
        for (int i = first; i < count; i++) {
            int place[3];
            if (strcmp(arguments[i], "start") == 0) qel_flow_show_screen(0);
            else if (sscanf(arguments[i], "event=%d,%d,%d", place, place + 1, place + 2) == 3) flowPropagateValueLVGLEvent(getFlowState(0, place[0]), place[1], place[2], nullptr);
            else if (sscanf(arguments[i], "read=%d,%d,%d", place, place + 1, place + 2) == 3) tell("text", evalTextProperty(getFlowState(0, place[0]), place[1], place[2], "text"));
            else if (strcmp(arguments[i], "run") != 0) tick += (uint32_t)atoi(arguments[i]);
            for (int turns = 0; qel_flow_tick() && queue.length && turns < 100; turns++) {}
        }
        reservationsLeft = -1;
        for (const std::string &note : notes) tell("call", note.c_str());
        for (unsigned i = 0; i < ::image.globalCount; i++) tell("variable", toText(globals[i]).getString());
    }
    qel_flow_end();
    printf("{\"blocks\": %ld, \"most\": %zu}\n", blockCount, mostBytes);
}
