#include "qel-flow-sha256.h"

static const uint32_t ROUNDS[64] = {
    0x428a2f98, 0x71374491, 0xb5c0fbcf, 0xe9b5dba5, 0x3956c25b, 0x59f111f1, 0x923f82a4, 0xab1c5ed5, 0xd807aa98, 0x12835b01, 0x243185be,
    0x550c7dc3, 0x72be5d74, 0x80deb1fe, 0x9bdc06a7, 0xc19bf174, 0xe49b69c1, 0xefbe4786, 0x0fc19dc6, 0x240ca1cc, 0x2de92c6f, 0x4a7484aa,
    0x5cb0a9dc, 0x76f988da, 0x983e5152, 0xa831c66d, 0xb00327c8, 0xbf597fc7, 0xc6e00bf3, 0xd5a79147, 0x06ca6351, 0x14292967, 0x27b70a85,
    0x2e1b2138, 0x4d2c6dfc, 0x53380d13, 0x650a7354, 0x766a0abb, 0x81c2c92e, 0x92722c85, 0xa2bfe8a1, 0xa81a664b, 0xc24b8b70, 0xc76c51a3,
    0xd192e819, 0xd6990624, 0xf40e3585, 0x106aa070, 0x19a4c116, 0x1e376c08, 0x2748774c, 0x34b0bcb5, 0x391c0cb3, 0x4ed8aa4a, 0x5b9cca4f,
    0x682e6ff3, 0x748f82ee, 0x78a5636f, 0x84c87814, 0x8cc70208, 0x90befffa, 0xa4506ceb, 0xbef9a3f7, 0xc67178f2};

static uint32_t rotate(uint32_t word, int bits) { return word >> bits | word << (32 - bits); }

/* The byte at a position of the message, behind which a one follows, zeros, and its length in bits. */
static uint32_t byte_at(const uint8_t *data, uint32_t size, uint32_t position, uint32_t whole_size) {
    if (position < size) return data[position];
    if (position == size) return 0x80;
    if (position < whole_size - 8) return 0;
    return (uint8_t)((uint64_t)size * 8 >> (whole_size - 1 - position) * 8);
}

void qel_flow_sha256(const uint8_t *data, uint32_t size, uint8_t digest[32]) {
    uint32_t hash[8] = {0x6a09e667, 0xbb67ae85, 0x3c6ef372, 0xa54ff53a, 0x510e527f, 0x9b05688c, 0x1f83d9ab, 0x5be0cd19};
    const uint32_t whole_size = (size + 8) / 64 * 64 + 64;
    uint32_t position = 0;
    int i;
    while (position < whole_size) {
        uint32_t words[64];
        uint32_t state[8];
        for (i = 0; i < 64; i++) {
            if (i < 16) {
                int byte;
                words[i] = 0;
                for (byte = 0; byte < 4; byte++) words[i] = words[i] << 8 | byte_at(data, size, position++, whole_size);
            } else {
                const uint32_t a = words[i - 15];
                const uint32_t b = words[i - 2];
                words[i] = words[i - 16] + (rotate(a, 7) ^ rotate(a, 18) ^ a >> 3) + words[i - 7] + (rotate(b, 17) ^ rotate(b, 19) ^ b >> 10);
            }
        }
        for (i = 0; i < 8; i++) state[i] = hash[i];
        for (i = 0; i < 64; i++) {
            const uint32_t a = state[0];
            const uint32_t e = state[4];
            const uint32_t first = state[7] + (rotate(e, 6) ^ rotate(e, 11) ^ rotate(e, 25)) + ((e & state[5]) ^ (~e & state[6])) + ROUNDS[i] + words[i];
            const uint32_t second = (rotate(a, 2) ^ rotate(a, 13) ^ rotate(a, 22)) + ((a & state[1]) ^ (a & state[2]) ^ (state[1] & state[2]));
            int j;
            for (j = 7; j > 0; j--) state[j] = state[j - 1];
            state[4] += first;
            state[0] = first + second;
        }
        for (i = 0; i < 8; i++) hash[i] += state[i];
    }
    for (i = 0; i < 32; i++) digest[i] = (uint8_t)(hash[i / 4] >> (24 - i % 4 * 8));
}
