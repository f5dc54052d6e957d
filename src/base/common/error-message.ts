/** What went wrong, as users are told it. Anything can be thrown. */
export const messageOf = (error: unknown): string => (error instanceof Error ? error.message : String(error));

/** A failure that isn't true any more once its matter is settled, such as a file that is written after all. */
export class FailureOf extends Error {
    constructor(
        readonly matter: string,
        message: string,
        options?: ErrorOptions
    ) {
        super(message, options);
    }
}
