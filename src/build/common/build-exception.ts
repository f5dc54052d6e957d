import type { QelNode } from '../../project/common/model/object-tree.ts';

/** Ends a build, and tells the user where to look. */
export class BuildException extends Error {
    constructor(
        message: string,
        readonly object?: QelNode
    ) {
        super(message);
    }
}
