/*
 * Shows the alert boxes and the balloon in the gallery. Dismissing does nothing here, so the boxes
 * with a close control stay in place when it is clicked.
 */
import { addToGallery } from '../gallery/gallery.ts';
import { Alert, AlertDanger, Balloon } from './alert.tsx';

addToGallery({
    title: 'Alerts and balloons',
    states: {
        'Alert': () => <Alert>The instrument answers slowly.</Alert>,
        'Alert that can be dismissed': () => <Alert onDismiss={() => {}}>A newer version of the extension is available.</Alert>,
        'Danger': () => <AlertDanger onDismiss={() => {}}>Connection refused: no instrument answers at this address.</AlertDanger>,
        'Balloon': () => <Balloon>Checked the output with the second probe.</Balloon>
    }
});
