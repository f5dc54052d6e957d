#pragma once
#include "value.h"

/** A whole number of up to 1,400 bits: numbers turn into decimals and back without an error. */
struct BigNumber {
    static const int CAPACITY = 44;
    uint32_t words[CAPACITY];
    int length;

    explicit BigNumber(uint64_t value) : length(0) {
        for (; value; value >>= 32) words[length++] = (uint32_t)value;
    }

    void multiply(uint32_t factor, uint32_t more = 0) {
        uint64_t carry = more;
        for (int i = 0; i < length; i++) {
            carry += (uint64_t)words[i] * factor;
            words[i] = (uint32_t)carry;
            carry >>= 32;
        }
        if (carry && length < CAPACITY) words[length++] = (uint32_t)carry;
    }

    void multiplyByPowerOf10(int exponent) {
        for (; exponent >= 9; exponent -= 9) multiply(1000000000);
        for (; exponent > 0; exponent--) multiply(10);
    }

    void shiftLeft(int bits) {
        if (length == 0) return;
        for (; bits >= 32; bits -= 32) {
            if (length == CAPACITY) return;
            memmove(words + 1, words, (size_t)length * sizeof(uint32_t));
            words[0] = 0;
            length++;
        }
        if (bits) multiply(1u << bits);
    }

    int countBits() const { return length ? length * 32 - __builtin_clz(words[length - 1]) : 0; }

    int compare(const BigNumber &other) const {
        if (length != other.length) return length < other.length ? -1 : 1;
        for (int i = length - 1; i >= 0; i--)
            if (words[i] != other.words[i]) return words[i] < other.words[i] ? -1 : 1;
        return 0;
    }

    /** The other one isn't greater. */
    void subtract(const BigNumber &other) {
        int64_t carry = 0;
        for (int i = 0; i < length; i++) {
            carry += (int64_t)words[i] - (i < other.length ? other.words[i] : 0);
            words[i] = (uint32_t)carry;
            carry >>= 32;
        }
        while (length && words[length - 1] == 0) length--;
    }
};
