import { ActionComponent } from '../../../pages/common/components/action-component.ts';

/** For what takes part in a flow with its own connectors at most, such as labels and comments: further ones are not offered. */
export const noConnectorsOfUsers = (['customInputs', 'customOutputs', 'catchError'] as const).map(name => ({
    ...ActionComponent.classInfo.properties.find(property => property.name === name)!,
    name,
    hideInPropertyGrid: true,
    hideInDocumentation: 'all' as const
}));
