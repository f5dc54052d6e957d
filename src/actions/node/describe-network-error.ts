/** A name with several addresses fails with an error for each. */
export function describeNetworkError(error: Error): string {
    return error instanceof AggregateError && error.errors.length > 0 ? (error.errors[0] as Error).message : error.message;
}
