import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState, type ComponentType, type ReactNode } from 'react';

/**
 * A view whose data (often more code of the application) is loaded when an instance first appears, with the properties
 * it has then. Until the data is there, and when it can't be loaded, the view is empty.
 */
export function makeLazyComponent<Props extends object, Data>(
    load: (props: Props) => Promise<Data>,
    render: (data: Data, props: Props) => ReactNode,
    dispose?: (data: Data | undefined) => void
): ComponentType<Props> {
    return observer((props: Props) => {
        const [loaded, setLoaded] = useState<{ data: Data }>();
        const latest = useRef(loaded);
        latest.current = loaded;
        useEffect(() => {
            let isRemoved = false;
            load(props).then(
                data => !isRemoved && setLoaded({ data }),
                error => console.error(error)
            );
            return () => {
                isRemoved = true;
                dispose?.(latest.current?.data);
            };
        }, []);
        return loaded ? render(loaded.data, props) : null;
    });
}
