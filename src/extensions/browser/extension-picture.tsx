import { useState } from 'react';
import type { ExtensionDescriptor } from '../../platform/common/extensions/extension-descriptor.ts';
import { Icon } from '../../ui/browser/icon/icon.tsx';
import './extensions.css';

/** The extension's picture, or a sign in its place, also where the picture can't be loaded. */
export function ExtensionPicture({ extension: { image }, size }: { extension: ExtensionDescriptor; size: number }) {
    const [failed, setFailed] = useState<string>();
    return (
        <div className="extension-picture" style={{ width: size, height: size }}>
            {image && image !== failed ? (
                <img src={image} alt="" draggable={false} loading="lazy" onError={() => setFailed(image)} />
            ) : (
                <Icon icon="material:extension" size={size / 2} />
            )}
        </div>
    );
}
