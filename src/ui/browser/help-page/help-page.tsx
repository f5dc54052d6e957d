import { useEffect, useRef } from 'react';
import { CONTENT_HOST } from '../../../platform/common/origins.ts';
import './help-page.css';

/** A page that others have written. Those of the web are for the user's own browser. */
export function HelpPage({ address }: { address: string }) {
    if (address.startsWith(`http://${CONTENT_HOST}`)) return <HelpFrame address={address} />;
    return (
        <p className="help-page-note">
            The help page is on the web: <a href={address}>{address}</a>
        </p>
    );
}

/** It comes from an origin of its own and can reach nothing of the application. */
function HelpFrame({ address }: { address: string }) {
    const frame = useRef<HTMLIFrameElement>(null);
    useEffect(() => {
        const element = frame.current!;
        let isShown = false;
        const sizes = new ResizeObserver(() => {
            const wasShown = isShown;
            isShown = element.clientWidth > 0 && element.clientHeight > 0;
            // Without a size the page doesn't find the place that the address names, and while it is hidden it goes back to its top.
            if (isShown && !wasShown) element.src = address;
        });
        sizes.observe(element);
        return () => sizes.disconnect();
    }, [address]);
    return <iframe key={address} ref={frame} className="help-page" title="Help" sandbox="allow-scripts allow-popups" />;
}
