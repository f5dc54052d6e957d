import { useEffect, useRef } from 'react';
import './help-page.css';

/** Others have written it: it comes from an origin of its own and can reach nothing of the application. */
export function HelpPage({ address }: { address: string }) {
    const frame = useRef<HTMLIFrameElement>(null);
    useEffect(() => {
        const element = frame.current!;
        let wasHidden = false;
        const sizes = new ResizeObserver(() => {
            const isHidden = element.clientHeight === 0;
            // While it is hidden, the page goes back to its top.
            if (wasHidden && !isHidden) element.src = address;
            wasHidden = isHidden;
        });
        sizes.observe(element);
        return () => sizes.disconnect();
    }, [address]);
    return <iframe key={address} ref={frame} className="help-page" title="Help" src={address} sandbox="allow-scripts allow-popups" />;
}
