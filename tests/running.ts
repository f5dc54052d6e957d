interface Running {
    describe(): Promise<string>;
}

/** Whatever a test runs against and can say how it stands. */
export const running = new Set<Running>();

let current: { name: string; result?: { state: string } } | undefined;

export const begin = (test: typeof current): void => void (current = test);

/** What somebody would see who sat before the screen when a journey fails. Many end what they run against before anybody else hears of it. */
export async function tellFailure(...applications: Running[]): Promise<void> {
    if (current?.result?.state !== 'fail') return;
    for (const application of applications) console.error(`"${current.name}" ended here:\n${await application.describe()}`);
}
