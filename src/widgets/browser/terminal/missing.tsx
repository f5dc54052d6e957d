import { useEffect, useState } from 'react';
import { Loader } from '../../../ui/browser/loader/loader.tsx';

/** For so long a missing instrument may still come, in milliseconds. */
const PATIENCE = 1000;

/** A busy sign at first, then what is missing. */
export function Missing({ text }: { text: string }) {
    const [isPatient, setPatient] = useState(true);
    useEffect(() => {
        const timer = setTimeout(() => setPatient(false), PATIENCE);
        return () => clearTimeout(timer);
    }, []);
    return isPatient ? <Loader centered /> : <p>{text}</p>;
}
