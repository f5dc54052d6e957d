import { messageOf } from '../../base/common/error-message.ts';
import { WRITE_REASONS } from '../../base/common/file-errors.ts';
import type { ProblemPlace } from '../common/new-projects-service.ts';

/** What the file system answers, as the user can act on it. */
const REASONS: Record<string, string> = {
    ...WRITE_REASONS,
    ENOENT: 'No folder can be made there.'
};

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
        if (error instanceof CreationProblem) throw error;
        const { code = '' } = error as NodeJS.ErrnoException;
        const isWriting = place === 'name' || place === 'location';
        throw new CreationProblem(place, (isWriting && REASONS[code]) || messageOf(error), { cause: error });
    }
}
