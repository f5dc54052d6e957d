import { observable, runInAction } from 'mobx';
import { projectFiles } from './project-files.ts';

/** Which files exist, for checks that can't wait for the answer. A file counts as present until it is known to be missing. */
export class FileFacts {
    /** Another number as soon as any answer differs from what was said before. */
    revision = 0;
    private readonly missing = observable.set<string>();
    private readonly asked = new Set<string>();
    private answers: Promise<void>[] = [];

    exists(path: string): boolean {
        if (!this.asked.has(path)) this.ask(path);
        return !this.missing.has(path);
    }

    /** Files come and go without notice: each check asks anew. */
    forget(): void {
        this.asked.clear();
    }

    /** Completes when everything asked so far is known. */
    async settled(): Promise<void> {
        const { answers } = this;
        this.answers = [];
        await Promise.all(answers);
    }

    private ask(path: string): void {
        this.asked.add(path);
        const learn = (exists: boolean) => {
            if (exists !== this.missing.has(path)) return;
            this.revision++;
            runInAction(() => (exists ? this.missing.delete(path) : this.missing.add(path)));
        };
        const answer = projectFiles()
            .exists(path)
            .then(learn, () => learn(false));
        this.answers.push(answer);
    }
}
