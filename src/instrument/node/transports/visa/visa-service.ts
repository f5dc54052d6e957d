/** What the program that has the library loaded does for the application. Sessions are numbers of the library. */
export interface VisaService {
    /** The names of all that can be connected. A search of the network takes longer. */
    listResources(searchesNetwork: boolean): Promise<string[]>;
    open(resource: string): Promise<number>;
    write(session: number, bytes: Uint8Array): Promise<void>;
    /** Gives what has come until the instrument has ended its message, or the library's time was over. */
    read(session: number): Promise<{ bytes: Uint8Array; status: number }>;
    close(session: number): Promise<void>;
}

export interface VisaRequest {
    id: number;
    method: keyof VisaService;
    parameters: unknown[];
}

export interface VisaAnswer {
    id: number;
    result?: unknown;
    error?: string;
}

/** There is no library: the user has to install one. */
export const VISA_NOT_SUPPORTED = 'VISA not supported';

/** On plain network connections and serial lines, messages have no end but that of their line. */
export const hasOnlyLines = (resource: string): boolean => /^ASRL|::SOCKET$/i.test(resource);
