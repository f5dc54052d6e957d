#ifndef QEL_FLOW_SHA256_H
#define QEL_FLOW_SHA256_H

#include <stdint.h>

#ifdef __cplusplus
extern "C" {
#endif

void qel_flow_sha256(const uint8_t *data, uint32_t size, uint8_t digest[32]);

#ifdef __cplusplus
}
#endif

#endif
