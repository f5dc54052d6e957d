import { messageOf } from '../../base/common/error-message.ts';
import type { ProblemPlace } from '../common/new-projects-service.ts';

/** A failure that the user is told beside the field where it can be mended. */
export class CreationProblem extends Error {
    constructor(
        readonly place: ProblemPlace,
        message: string,
        options?: ErrorOptions
    ) {
        super(message, options);
    }
}

/** Does one step of a creation; its failures belong to this place. */
export async function stepAt<T>(place: ProblemPlace, work: () => Promise<T>): Promise<T> {
    try {
        return await work();
    } catch (error) {
        throw error instanceof CreationProblem ? error : new CreationProblem(place, messageOf(error), { cause: error });
    }
}
