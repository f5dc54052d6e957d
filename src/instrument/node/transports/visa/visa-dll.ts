import { createRequire } from 'node:module';
import { join } from 'node:path';
import type { LibraryHandle } from 'koffi';
import { describeStatus, isError, VI_ERROR_TMO } from './visa-constants.ts';
import { VISA_NOT_SUPPORTED } from './visa-service.ts';

/** What the library is called. Where several makers have one, the first that is there is taken. Windows would look for a name alone in the current folder too. */
const NAMES: Partial<Record<NodeJS.Platform, string[]>> = {
    darwin: ['/Library/Frameworks/RsVisa.framework/Versions/Current/RsVisa/librsvisa.dylib', '/Library/Frameworks/VISA.framework/VISA'],
    linux: ['librsvisa.so', 'libvisa.so'],
    win32: [join(process.env['SystemRoot'] ?? 'C:\\Windows', 'System32', process.arch === 'x64' ? 'visa64.dll' : 'visa32.dll')]
};

/** Libraries of makers use more of it than is given to calls usually. */
const STACK_SIZE = 1 << 20;

const DECLARATIONS = {
    viOpenDefaultRM: '_Out_ uint32_t *session',
    viFindRsrc: 'uint32_t session, const char *expression, _Out_ uint32_t *list, _Out_ uint32_t *count, _Out_ uint8_t *descriptor',
    viFindNext: 'uint32_t list, _Out_ uint8_t *descriptor',
    viOpen: 'uint32_t session, const char *name, uint32_t mode, uint32_t timeout, _Out_ uint32_t *opened',
    viClose: 'uint32_t object',
    viRead: 'uint32_t session, _Out_ uint8_t *buffer, uint32_t size, _Out_ uint32_t *count',
    viWrite: 'uint32_t session, const uint8_t *buffer, uint32_t size, _Out_ uint32_t *count',
    viSetAttribute: 'uint32_t object, uint32_t attribute, uintptr_t value'
};

type FunctionName = keyof typeof DECLARATIONS;

/** The VISA library of this computer. Its functions block until they are done, so each call has a thread of its own. */
export class VisaLibrary {
    readonly #functions: Record<FunctionName, ReturnType<LibraryHandle['func']>>;

    constructor() {
        const koffi = createRequire(import.meta.url)('koffi') as typeof import('koffi');
        koffi.config({ ...koffi.config(), async_stack_size: STACK_SIZE });
        const library = findLibrary(koffi.load);
        // It matters on 32-bit Windows alone.
        const convention = process.platform === 'win32' ? '__stdcall ' : '';
        const define = ([name, parameters]: [string, string]) => [name, library.func(`uint32_t ${convention}${name}(${parameters})`)];
        this.#functions = Object.fromEntries(Object.entries(DECLARATIONS).map(define));
    }

    /** Answers the status. Fails with what the library says, unless it only was too slow. */
    call(name: FunctionName, ...parameters: unknown[]): Promise<number> {
        return new Promise((resolve, reject) => {
            this.#functions[name].async(...parameters, (error: Error | null, status: number) => {
                if (error) reject(error);
                else if (isError(status) && status !== VI_ERROR_TMO) reject(new Error(describeStatus(status)));
                else resolve(status);
            });
        });
    }
}

function findLibrary(load: (name: string) => LibraryHandle): LibraryHandle {
    for (const name of NAMES[process.platform] ?? []) {
        try {
            return load(name);
        } catch {
            // Another one may be there.
        }
    }
    throw new Error(VISA_NOT_SUPPORTED);
}
