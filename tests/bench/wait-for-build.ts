import type { Page } from 'playwright-core';

/** The time from the next click to the message that the build was successful, which soon goes. */
export const waitForBuild = (page: Page): Promise<number> =>
    page.evaluate(
        () =>
            new Promise(resolve => {
                let start = 0;
                addEventListener('click', ({ timeStamp }) => (start = timeStamp), { once: true, capture: true });
                const observer = new MutationObserver(changes => {
                    if (!changes.some(({ addedNodes }) => [...addedNodes].some(({ textContent }) => textContent?.includes('Build successful.')))) return;
                    observer.disconnect();
                    resolve(performance.now() - start);
                });
                observer.observe(document.body, { childList: true, subtree: true });
            })
    );
