/*
 * Writes the C source of an image for LVGL 9 from data that is already encoded. The blocks go one
 * after another into a single byte array, and the lv_image_dsc_t after it describes them with
 * format, flags, size and stride. The generator hands on the pauses of the array writer.
 */
import { getFileName } from '../../../../base/common/file-names.ts';
import { writeArray } from '../array-text.ts';
import { allowAttributes } from '../source-head.ts';
import { nameOfFormat } from './color-format.ts';

interface SourceForm {
    name: string;
    /**
     * One of the numbers in ColorFormat; any other is written as UNKNOWN.
     */
    cf: number;
    flags: readonly string[];
    w: number;
    h: number;
    stride: number;
    /** Each begins with a line of its own. */
    blocks: readonly { data: Uint8Array; bytesInLine: number }[];
}

/** The name of an image in C, from that of its file. */
export const toVariableName = (fileName: string): string => getFileName(fileName).split('.')[0]!.replaceAll('-', '_');

/** An image as a constant of C. */
export function* writeSource({ name, cf, flags, w, h, stride, blocks }: SourceForm): Generator<void, string> {
    // The name goes into identifiers unchanged apart from its case, so it has to be valid in C.
    const attribute = `LV_ATTRIBUTE_${name.toUpperCase()}`;
    let text = `
#if defined(LV_LVGL_H_INCLUDE_SIMPLE)
#include "lvgl.h"
#elif defined(LV_LVGL_H_INCLUDE_SYSTEM)
#include <lvgl.h>
#elif defined(LV_BUILD_TEST)
#include "../lvgl.h"
#else
#include "lvgl/lvgl.h"
#endif

${allowAttributes(attribute)}
static const
LV_ATTRIBUTE_MEM_ALIGN LV_ATTRIBUTE_LARGE_CONST ${attribute}
uint8_t ${name}_map[] = {
`;
    for (const { data, bytesInLine } of blocks) text += `\n${yield* writeArray(data, { bytesInLine, lineStart: '    ', separator: ',', lineEnd: '\n' })}`;
    // The 0 in front of the flags keeps the field valid when there are none. The size is left to
    // sizeof, which covers all blocks together.
    return `${text}
};

const lv_image_dsc_t ${name} = {
  .header = {
    .magic = LV_IMAGE_HEADER_MAGIC,
    .cf = LV_COLOR_FORMAT_${nameOfFormat(cf)},
    .flags = ${['0', ...flags].join(' | ')},
    .w = ${w},
    .h = ${h},
    .stride = ${stride},
    .reserved_2 = 0,
  },
  .data_size = sizeof(${name}_map),
  .data = ${name}_map,
  .reserved = NULL,
};
`;
}
