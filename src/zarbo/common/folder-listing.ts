/** A script with the files that belong to it, all in one folder of the instrument. */
export interface ScriptOnInstrument {
    name: string;
    /** Known only of scripts that were installed from here. */
    version?: string | undefined;
    files: string[];
}

/** The names in a folder's listing: `"demo.py,BIN,120","Docs,FOLD,0"`. */
export function readFileNames(listing: string): string[] {
    return listing
        .replace(/^"|"$/g, '')
        .split('","')
        .map(entry => entry.split(',', 1)[0]!)
        .filter(name => name !== '');
}

/** "demo.py" makes a script, to which "demo.res" and "demo.jpg" belong. What belongs to no script is left out. */
export function findScripts(fileNames: readonly string[], previous: readonly ScriptOnInstrument[]): ScriptOnInstrument[] {
    const isScript = (file: string) => /\.py$/i.test(file);
    const scripts = fileNames.filter(isScript).map(file => {
        const name = file.slice(0, -3);
        return { name, version: previous.find(script => script.name === name)?.version, files: [file] };
    });
    for (const file of fileNames) {
        if (isScript(file)) continue;
        // "demo.2.res" is that of "demo.2", if there is such a script.
        const owners = scripts.filter(({ name }) => file.startsWith(`${name}.`)).sort((a, b) => b.name.length - a.name.length);
        owners[0]?.files.push(file);
    }
    return scripts;
}
