/*
 * Holds the instructions of one upload while the user edits them. Choosing a file sets the path
 * and then derives name and folder from it, except where the user has typed something that isn't
 * blank. New settings can change the kind of file name, so a derived name is derived again. The
 * check runs over a copy of the values, and its errors can be read from the form afterwards.
 */
import { action, makeObservable, observable } from 'mobx';
import { getFileName, getShortFileName, getValidFileNameFromFileName, isValidFileName, isValidPath } from '../../../base/common/file-names.ts';
import { makeValidator } from '../../../base/common/make-validator.ts';
import { validators } from '../../../base/common/validators.ts';
import type { UploadInstructions } from '../../common/upload-instructions.ts';

type Paths = Pick<UploadInstructions, 'sourceFilePath' | 'destinationFileName' | 'destinationFolderPath'>;

/** What of an upload isn't asked for each time. */
export type UploadSettings = Omit<UploadInstructions, keyof Paths>;

/** Where a file goes on an instrument. Name and folder follow the chosen file until the user types them. */
export class UploadForm {
    instructions: UploadInstructions;
    /**
     * Fields stay in here once typed in, even when they are emptied; `isFree` looks at the text as
     * well.
     */
    private readonly typed = new Set<keyof Paths>();
    private readonly validation;

    /** `fileExists` looks on this computer. */
    constructor(given: UploadInstructions, fileExists: (path: string) => Promise<boolean>) {
        this.instructions = { ...given };
        // A function, because the settings can switch short names on or off after the validator
        // was made.
        const isShort = () => this.instructions.shortFileName;
        this.validation = makeValidator({
            sourceFilePath: [validators.required, async ({ sourceFilePath: path }) => (!path || (await fileExists(path as string)) ? null : 'File not found.')],
            destinationFileName: [validators.required, ({ destinationFileName: name }) => (!name || isValidFileName(name as string, isShort()) ? null : 'Invalid file name.')],
            // An empty folder is accepted, unlike an empty file path or name.
            destinationFolderPath: ({ destinationFolderPath: path }) => (!path || isValidPath(path as string, isShort()) ? null : 'Invalid path.')
        });
        // Comes after `instructions` has its value, which MobX needs to make its fields
        // observable. They change within actions, so observers see path, name and folder change
        // together.
        makeObservable(this, { instructions: observable, chooseFile: action, type: action, applySettings: action });
    }

    get errors() {
        return this.validation.errors;
    }

    /** The folders that the instrument has for some kinds of files. */
    get suggestedFolders(): string[] {
        // The set drops repeated folders and keeps the order of their first appearance.
        return [...new Set((this.instructions.favoriteDestinationPaths ?? []).map(({ path }) => path))];
    }

    chooseFile(path: string): void {
        const { instructions } = this;
        instructions.sourceFilePath = path;
        // The path must be set before this, since name and folder are derived from it.
        if (this.isFree('destinationFileName')) instructions.destinationFileName = this.deriveName();
        if (this.isFree('destinationFolderPath')) instructions.destinationFolderPath = this.deriveFolder();
    }

    type(field: 'destinationFileName' | 'destinationFolderPath', text: string): void {
        this.typed.add(field);
        this.instructions[field] = text;
    }

    applySettings(settings: UploadSettings): void {
        // Compared before the settings change, as the old ones gave the present name. With "report
        // data.csv" and short names the name is REPORTDA.CSV; when short names are turned off, it
        // becomes "report data.csv". A name that differs from the derived one is kept.
        const isDerived = this.instructions.destinationFileName === this.deriveName();
        Object.assign(this.instructions, settings);
        if (isDerived) this.instructions.destinationFileName = this.deriveName();
    }

    check(): Promise<boolean> {
        return this.validation.checkValidity({ ...this.instructions });
    }

    private isFree(field: 'destinationFileName' | 'destinationFolderPath'): boolean {
        // Free means never typed in, or blank now.
        return !this.typed.has(field) || !this.instructions[field].trim();
    }

    private deriveName(): string {
        const { sourceFilePath, shortFileName } = this.instructions;
        return shortFileName ? getShortFileName(sourceFilePath) : getValidFileNameFromFileName(getFileName(sourceFilePath));
    }

    private deriveFolder(): string {
        const { favoriteDestinationPaths = [], sourceFilePath, destinationFolderPath } = this.instructions;
        // The first entry whose extension ends the path wins. Empty extensions are skipped because
        // each path ends with an empty text. Without a match the present folder stays.
        return favoriteDestinationPaths.find(({ ext }) => ext && sourceFilePath.endsWith(ext))?.path ?? destinationFolderPath;
    }
}
