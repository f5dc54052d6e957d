import { observer } from 'mobx-react-lite';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import { AppViewWidget } from '../../common/device/app-view.ts';
import { ShownPage } from '../containers/shown-page.tsx';

/** The page stands between the ground, which the view of all device widgets draws, and the connectors. */
const AppView = observer(function AppView({ children, ...props }: ComponentViewProps<AppViewWidget>) {
    return (
        <>
            {children}
            <ShownPage {...props} page={props.component.getPage(props.flowContext)} />
        </>
    );
});
registerView(AppViewWidget, AppView);
