/** Begins C code. Firmware has LVGL's header beside its own, or in a folder. */
export const FIND_LVGL = `#ifdef __has_include
    #if __has_include("lvgl.h")
        #ifndef LV_LVGL_H_INCLUDE_SIMPLE
            #define LV_LVGL_H_INCLUDE_SIMPLE
        #endif
    #endif
#endif
`;

/** Lets firmware say where the data of an image lies, with an attribute for all images and one for this. */
export const allowAttributes = (attribute: string): string => `#ifndef LV_ATTRIBUTE_MEM_ALIGN
#define LV_ATTRIBUTE_MEM_ALIGN
#endif

#ifndef ${attribute}
#define ${attribute}
#endif
`;
