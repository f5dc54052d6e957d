import { readFileSync } from 'node:fs';

/** The decoders of images read their WebAssembly from a file beside them. In a bundle it is inside. */
export const decodersOfImages = {
    name: 'decoders-of-images',
    setup: ({ onLoad }) =>
        onLoad({ filter: /@cwasm[\\/][\w-]+[\\/]index\.js$/ }, ({ path }) => ({
            contents: readFileSync(path, 'utf8')
                .replace(/fs\.readFileSync\(path\.join\(__dirname, '(.+?)'\)\)/, "require('./$1')")
                .replace(/^const (fs|path) = .*$/gm, '')
        }))
};
