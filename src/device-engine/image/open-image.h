#pragma once
#include "../run/engine.h"

const unsigned HEADER_SIZE = 12;
const uint8_t FORMAT_VERSION = 3;
/** A project for LVGL is of the type 6. In the byte behind stands DEVICE_RECORDS_VERSION of the build, which must be 1. */
const uint16_t LVGL_PROJECT = 0x0106;

/* How an image begins: "~QEL", or "~qel" when it is compressed. */
const uint32_t PLAIN_IMAGE = 0x4c45517e;
const uint32_t COMPRESSED_IMAGE = 0x6c65717e;

/** Answers false when these bytes are no built project with flows. */
bool openImage(const uint8_t *bytes, uint32_t size) {
    if (!bytes || size < HEADER_SIZE || bytes[4] != FORMAT_VERSION || Record{bytes}.uint16(6) != LVGL_PROJECT) return false;
    image.root = {bytes + HEADER_SIZE};
#if QEL_FOR_LVGL_LZ4_OPTION
    if (Record{bytes}.uint32(0) == COMPRESSED_IMAGE) {
        const uint32_t unpackedSize = Record{bytes}.uint32(8);
        image.unpacked = (uint8_t *)allocate(unpackedSize);
        if (!image.unpacked || !qel_flow_unpack(bytes + HEADER_SIZE, size - HEADER_SIZE, image.unpacked, unpackedSize)) return false;
        image.root = {image.unpacked};
    } else
#endif
    if (Record{bytes}.uint32(0) != PLAIN_IMAGE) return false;
    if (image.root.int32(ROOT_FLOWS) == 0) return false;
    const Record data = image.root.reference(ROOT_FLOWS);
    image.flowCount = (uint16_t)data.count(0);
    image.flows = data.reference(4);
    image.constants = data.reference(FLOWS_CONSTANTS + 4);
    image.globalCount = (uint16_t)data.count(FLOWS_GLOBAL_VARIABLES);
    return true;
}
