import type { ExtensionDescriptor } from '../../platform/common/extensions/extension-descriptor.ts';
import { Icon } from '../../ui/browser/icon/icon.tsx';
import './extensions.css';

/** The extension's picture, or a sign in its place. */
export const ExtensionPicture = ({ extension, size }: { extension: ExtensionDescriptor; size: number }) => (
    <div className="extension-picture" style={{ width: size, height: size }}>
        {extension.image ? <img src={extension.image} alt="" draggable={false} loading="lazy" /> : <Icon icon="material:extension" size={size / 2} />}
    </div>
);
