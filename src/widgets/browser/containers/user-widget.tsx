import { observer } from 'mobx-react-lite';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import { UserWidgetWidget } from '../../common/containers/user-widget.ts';
import { ShownPage } from './shown-page.tsx';

const UserWidget = observer(function UserWidget({ children, ...props }: ComponentViewProps<UserWidgetWidget>) {
    return (
        <>
            <ShownPage {...props} page={props.component.getUserWidgetPage(props.flowContext)} />
            {children}
        </>
    );
});
registerView(UserWidgetWidget, UserWidget);
