#pragma once
#include "../run/engine.h"

const unsigned HEADER_SIZE = 12;
/** Behind the tag: version 3, the depth of colours, type 6 for LVGL, and DEVICE_RECORDS_VERSION of the build, which must be 2. */
const uint32_t KIND_OF_PROJECT = 0x02060003;
const uint32_t COLOR_DEPTH = 0xff00;

/** How an image begins: "~QEL", or "~qel" when it is compressed. */
enum ImageTag : uint32_t { PLAIN_IMAGE = 0x4c45517e, COMPRESSED_IMAGE = 0x6c65717e };

/** Answers false when these bytes are no built project with flows. */
bool openImage(const uint8_t *bytes, uint32_t size) {
    const Record header = {bytes};
    if (size < HEADER_SIZE || (header.uint32(4) & ~COLOR_DEPTH) != KIND_OF_PROJECT) return false;
    engine.image.root = header.at(HEADER_SIZE);
#if QEL_FOR_LVGL_LZ4_OPTION
    if (header.uint32(0) == COMPRESSED_IMAGE) {
        const uint32_t unpackedSize = header.uint32(8);
        engine.image.unpacked = (uint8_t *)allocate(unpackedSize);
        if (!engine.image.unpacked || !qel_flow_unpack(engine.image.root.start, size - HEADER_SIZE, engine.image.unpacked, unpackedSize)) return false;
        engine.image.root = {engine.image.unpacked};
    } else
#endif
    if (header.uint32(0) != PLAIN_IMAGE) return false;
    const Record data = engine.image.root.reference(ROOT_FLOWS);
    engine.image.flowCount = (uint16_t)data.count(0);
    engine.image.flows = data.reference(4);
    engine.image.constants = data.reference(FLOWS_CONSTANTS + 4);
    engine.image.globalCount = (uint16_t)data.count(FLOWS_GLOBAL_VARIABLES);
    return true;
}
