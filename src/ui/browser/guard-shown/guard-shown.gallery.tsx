/*
 * Shows the placeholder by itself, with a button that does nothing when pressed.
 */
import { addToGallery } from '../gallery/gallery.ts';
import { PassedOver } from './guard-shown.tsx';

addToGallery({
    title: 'What has stopped a window',
    states: {
        'Passed over': () => <PassedOver name="The item of 14:30" onShow={() => {}} />
    }
});
