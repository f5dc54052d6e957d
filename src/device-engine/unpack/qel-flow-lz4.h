#ifndef QEL_FLOW_LZ4_H
#define QEL_FLOW_LZ4_H

#include <stdbool.h>
#include <stdint.h>

#ifdef __cplusplus
extern "C" {
#endif

/* Unpacks one LZ4 block. Answers false unless it gives exactly so many bytes. */
bool qel_flow_unpack(const uint8_t *source, uint32_t source_size, uint8_t *target, uint32_t target_size);

#ifdef __cplusplus
}
#endif

#endif
