const waiting: (() => void)[] = [];
let isArmed = false;

/** Runs one request per turn of the event loop, in order, so that a page full of editors stays responsive. */
export function enqueueCreation(create: () => void): void {
    waiting.push(create);
    arm();
}

function arm(): void {
    if (isArmed || waiting.length === 0) return;
    isArmed = true;
    setTimeout(() => {
        isArmed = false;
        const create = waiting.shift()!;
        arm();
        create();
    });
}
