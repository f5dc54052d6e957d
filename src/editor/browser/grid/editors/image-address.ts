import { useEffect, useState } from 'react';
import { projectFiles } from '../../../../project/common/store/project-files.ts';

/** The address under which a page can show an image: that of embedded data, or of a file that is read first. */
export function useImageAddress(source: string): string | undefined {
    const isHere = source === '' || source.startsWith('data:');
    const [address, setAddress] = useState<string>();
    useEffect(() => {
        if (isHere) return;
        let made: string | undefined;
        let isWanted = true;
        const show = (bytes: Uint8Array) => {
            if (isWanted) setAddress((made = URL.createObjectURL(new Blob([bytes as BlobPart]))));
        };
        projectFiles().read(source).then(show, () => setAddress(undefined));
        return () => {
            isWanted = false;
            if (made) URL.revokeObjectURL(made);
        };
    }, [source, isHere]);
    return isHere ? source || undefined : address;
}
