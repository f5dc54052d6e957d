import * as v from 'valibot';
import { providedFunction } from '../../../base/common/provided.ts';
import { service } from '../../../platform/common/database/service.ts';
import type { CommandDefinition, CommandEnum } from '../scpi/command-definition.ts';
import type { InstrumentExtensionSection } from './instrument-extension.ts';

/** What the definition files tell of an instrument beside its commands. */
export interface InstrumentDefinition {
    /** Names the files. */
    extensionName: string;
    idfGuid: string;
    idfName?: string;
    idfShortName?: string;
    idfFirmwareVersion?: string;
    idfRevisionNumber?: string;
    idfDescription?: string;
    idfSupportedModels?: string;
    idfRevisionComments?: string;
    idfAuthor?: string;
    sdlFriendlyName?: string;
}

/** All that the package of an instrument extension is made of. Paths are absolute. */
export interface InstrumentPackage {
    definition: InstrumentDefinition;
    /** Only instruments that speak SCPI have definition files; the section has the commands of others. */
    scpi?: { commands: CommandDefinition[]; enums: CommandEnum[] };
    section: InstrumentExtensionSection;
    /** The folder of the help pages. */
    docFolder?: string;
    /** The project files of the dashboards. */
    dashboards: string[];
    /** Files for the page that behaves like the instrument: where each is, and its name in the package. */
    simulatorFiles: [path: string, name: string][];
}

const bytes = v.custom<Uint8Array>(value => value instanceof Uint8Array);

const packageFile = v.object({
    path: v.string(),
    /** An `InstrumentPackage` as JSON text: thousands of commands would hold up the main process as records. */
    content: bytes,
    image: v.optional(bytes)
});

export type InstrumentPackageFile = v.InferOutput<typeof packageFile>;

export const buildInWorker = service<void>()('instrument-extensions/build', packageFile);

/** Writes the package of an instrument extension. Programs that have no workers provide what does it there. */
export const [buildInstrumentExtension, provideExtensionWriter] = providedFunction<(file: InstrumentPackageFile) => Promise<void>>(buildInWorker);
