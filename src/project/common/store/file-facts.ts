import { observable, runInAction } from 'mobx';
import { projectFiles } from './project-files.ts';

/** Which files exist, for checks that can't wait for the answer. A file counts as present until it is known to be missing. */
export class FileFacts {
    private readonly missing = observable.set<string>();
    private readonly asked = new Set<string>();
    private answers: Promise<boolean>[] = [];

    exists(path: string): boolean {
        if (!this.asked.has(path)) this.ask(path);
        return !this.missing.has(path);
    }

    /** Files come and go without notice: each check asks anew. */
    forget(): void {
        this.asked.clear();
    }

    /** Completes when everything asked so far is known; answers whether anything differs from what was said. */
    async settled(): Promise<boolean> {
        const { answers } = this;
        this.answers = [];
        return (await Promise.all(answers)).includes(true);
    }

    private ask(path: string): void {
        this.asked.add(path);
        const learn = (exists: boolean): boolean => {
            const isNew = exists === this.missing.has(path);
            runInAction(() => (exists ? this.missing.delete(path) : this.missing.add(path)));
            return isNew;
        };
        const answer = projectFiles()
            .exists(path)
            .then(learn, () => learn(false));
        this.answers.push(answer);
    }
}
