import type { Page } from 'playwright-core';
import { measureWork } from './longest-task.ts';
import { median } from './times.ts';

/** For how long so many plain elements hold a page while they come and go, in milliseconds: what holds on this computer are measured against. */
export async function measurePlainElements(page: Page, count: number): Promise<number> {
    await measureWork(page, async () => {});
    const plain = [];
    for (let round = 0; round < 3; round++) plain.push((await measureWork(page, () => page.evaluate(showPlainElements, count))).longest);
    return median(plain);
}

/** Runs in the page. */
function showPlainElements(count: number): void {
    const parent = document.body.appendChild(document.createElement('div'));
    for (let index = 0; index < count; index++) {
        const element = parent.appendChild(document.createElement('div'));
        element.style.cssText = `position: absolute; left: ${index % 900}px; top: ${index % 700}px`;
        element.textContent = String(index);
    }
    parent.getBoundingClientRect();
    for (const element of [...parent.children]) element.remove();
    parent.remove();
}
