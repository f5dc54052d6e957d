/*
 * Checks the cleanup of C sources, which settles preprocessor conditions on known names and drops
 * chosen includes and surplus blank lines, and the evaluator for constant conditions. What can't
 * be decided must stay as it was written, so many cases expect their own input back.
 */
import { expect, test } from 'vitest';
import { cleanupSourceFile } from './cleanup-source-file.ts';
import { evaluateCondition } from './preprocessor-expression.ts';

/**
 * Cases are written on one line, with a comma and a space for each line break, so no source line
 * in them can hold that pair itself.
 */
const lines = (text: string) => text.replaceAll(', ', '\n');

// A true #elif after an undecided #if turns into #else, and the branches behind it go: with P
// unknown and YES known, A and B stay while C and D are dropped. An #endif with a comment behind
// it isn't taken for a directive. In the nested case the last #endif therefore closes the inner
// block, and the commented one stays as text.
test.each([
    // Known names decide, the others stay
    ['#ifdef YES, A, #else, B, #endif', 'A'],
    ['#ifdef NO, A, #else, B, #endif', 'B'],
    ['#ifndef NO, A, #endif, C', 'A, C'],
    ['#ifndef X, A, #endif', '#ifndef X, A, #endif'],
    ['#if P, A, #elif NO, B, #else, C, #endif', '#if P, A, #else, C, #endif'],
    ['#if NO, A, #elif P, B, #endif', '#if P, B, #endif'],
    ['#ifndef X, A, #elif NO, B, #else, C, #endif', '#ifndef X, A, #else, C, #endif'],
    ['#if P, A, #elif YES, B, #elif Q, C, #else, D, #endif', '#if P, A, #else, B, #endif'],
    ['C, #if OFF, A, #endif', 'C'],
    // Conditions
    ['#if defined(P) || 1, A, #endif', 'A'],
    ['C, #if P && 0, A, #endif', 'C'],
    ['#if P || R, A, #endif', '#if P || R, A, #endif'],
    ['#if !defined(P) || 1, A, #endif', '#if !defined(P) || 1, A, #endif'],
    ['#if P > 5, A, #endif', '#if P > 5, A, #endif'],
    ['#if TWO == 2 && TWO != 3, A, #endif', 'A'],
    ['#if MACRO(1), A, #endif', '#if MACRO(1), A, #endif'],
    ['#if FLAGS & 2 || (P) + 1, A, #endif', '#if FLAGS & 2 || (P) + 1, A, #endif'],
    // Blocks in blocks
    ['#ifdef YES, #ifdef P, A, #endif, #ifdef NO, B, #endif, #endif', '#ifdef P, A, #endif'],
    ['#ifdef P, #ifdef YES, A, #endif, #else, #if NO, B, #endif, C, #endif', '#ifdef P, A, #else, C, #endif'],
    // What only looks like a directive
    ['#ifdef YES, A, #endif // YES', '#ifdef YES, A, #endif // YES'],
    ['#ifdef P, #ifdef YES, A, #endif // YES, B, #endif', '#ifdef P, A, #endif // YES, B'],
    ['#else, #endif, A', '#else, #endif, A'],
    ['#if(YES), A, #endif', '#if(YES), A, #endif'],
    ['  #  ifdef  YES  , A,   # endif ', 'A']
])('%s', (source, cleaned) => {
    // YES is defined without a value, OFF as 0 and TWO as 2, while NO is known to be undefined. P,
    // Q, R and X are in neither list, so conditions that hang on them stay open.
    expect(cleanupSourceFile(lines(source), ['YES', 'OFF=0', 'TWO=2'], ['NO'])).toBe(lines(cleaned));
});

test('includes and blank lines', () => {
    const text = '\n\n  #include <qel/core.h> // core\n#include "qel/flow.h"\n#include "lvgl.h"\n\n\n\n    a;\n \n    b;\n\n\n';
    expect(cleanupSourceFile(text, [], [], ['qel/'])).toBe('#include "lvgl.h"\n\na;\n \n    b;');
    expect(cleanupSourceFile('#include <qel/core.h>', [])).toBe('#include <qel/core.h>');
    // One line break at the start goes and the indentation stays, but a run of three takes the
    // indentation with it, as the next case shows.
    expect(cleanupSourceFile('\n  a', [])).toBe('  a');
    expect(cleanupSourceFile('\n\n\n  a', [])).toBe('a');
});

// Undefined means that the text can't be evaluated, which differs from false. Numbers follow C:
// 1/2 is 0, 010 is 8, and -1 exceeds 0u because it is converted to unsigned. In 1 << 4 | 1 == 17
// the comparison binds first, which gives 16 | 0. A division by zero does no harm behind 0 &&,
// where it isn't reached.
test.each([
    ['1/2', false],
    ['7 / 2 == 3 && -7 % 3 == -1', true],
    ['1 + 2 * 3 == 7 && (1 + 2) * 3 == 9', true],
    ['1 << 4 | 1 == 17', true],
    ['0x10 == 16 && 010 == 8 && 0b11 == 3 && 10L == 10ULL', true],
    ["'a' == 97 && '\\n' == 10 && '\\x41' == 65 && '\\0' == 0", true],
    ['1 ? 0 : 1', false],
    ['0 ? 1 : 0 ? 0 : 1', true],
    ['-1 < 0 && -1 > 0u', true],
    ['~0 == -1 && !0', true],
    ['0 && 1 / 0', false],
    ['true && !false', true],
    ['1 / 0', undefined],
    ['08', undefined],
    ['1.5', undefined],
    ['"text"', undefined],
    ['1 1', undefined],
    ['(1', undefined],
    ['1 // comment', undefined],
    ['NAME', undefined],
    ['', undefined]
])('the condition %s', (text, value) => expect(evaluateCondition(text)).toBe(value));
