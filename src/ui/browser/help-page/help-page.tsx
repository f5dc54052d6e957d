import { useEffect, useRef, useState } from 'react';
import { CONTENT_HOST } from '../../../platform/common/origins.ts';
import { ForeignPage } from '../foreign-page/foreign-page.tsx';
import './help-page.css';

/** A page that others have written. Those of the web are for the user's own browser. */
export function HelpPage({ address }: { address: string }) {
    if (address.startsWith(`http://${CONTENT_HOST}`)) return <ShownPage address={address} />;
    return (
        <p className="help-page-note">
            The help page is on the web: <a href={address}>{address}</a>
        </p>
    );
}

/** Loads the page each time when it comes into view: without a size it doesn't find the place that its address names, and while it is hidden it goes back to its top. */
function ShownPage({ address }: { address: string }) {
    const box = useRef<HTMLDivElement>(null);
    const [timesShown, setTimesShown] = useState(0);
    useEffect(() => {
        let isShown = false;
        const sizes = new ResizeObserver(([entry]) => {
            const wasShown = isShown;
            isShown = entry!.contentRect.width > 0 && entry!.contentRect.height > 0;
            if (isShown && !wasShown) setTimesShown(times => times + 1);
        });
        sizes.observe(box.current!);
        return () => sizes.disconnect();
    }, []);
    return (
        <div ref={box} className="help-page">
            {timesShown > 0 && <ForeignPage key={timesShown} title="Help" address={address} />}
        </div>
    );
}
