import { useEffect, useState } from 'react';

/** An address under which the page finds the bytes, for as long as the view is shown. */
export function useObjectUrl(data: Uint8Array | undefined, type?: string): string | undefined {
    const [url, setUrl] = useState<string>();
    useEffect(() => {
        if (!data) return setUrl(undefined);
        const created = URL.createObjectURL(new Blob([data as Uint8Array<ArrayBuffer>], { type }));
        setUrl(created);
        return () => URL.revokeObjectURL(created);
    }, [data, type]);
    return url;
}
