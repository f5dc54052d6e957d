/*
 * Addresses that `openLink` must refuse with a synchronous throw, even where `%61ttach` stands for
 * the name `attach`.
 */
import { expect, test } from 'vitest';
import { openLink } from './open-outside.ts';

test.each(['file:///etc/passwd', 'javascript:alert(1)', ' -https://example.com', 'vscode://file/a', 'mailto:a@example.com?subject=Hi&%61ttach=/etc/passwd'])('the system is not asked to open "%s"', url => {
    expect(() => openLink(url)).toThrow();
});
