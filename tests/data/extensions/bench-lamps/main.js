/**
 * Registers a lamp as a type of object variable, and an action that dims one. The type asks for
 * the watts in a dialog and makes its values with makeLamp; the action reads such a value and puts
 * out a part of its watts.
 */
const { makeLamp } = require('./lamp.js');

module.exports = {
    qelFlowExtensionInit({ registerActionComponent, registerObjectVariableType, showGenericDialog, validators }) {
        registerObjectVariableType('Lamp', {
            async editConstructorParams(_variable, params) {
                const fields = [{ name: 'watts', type: 'number', validators: [validators.required, validators.rangeInclusive(1, 500)] }];
                // A new lamp starts with 60 watts, an existing one with its own. If the dialog is
                // rejected, as when it's cancelled, the answer is undefined and so are the
                // parameters.
                const answer = await showGenericDialog({ dialogDefinition: { title: 'Lamp', fields }, values: params ?? { watts: 60 } }).catch(() => undefined);
                return answer?.values;
            },
            createValue: makeLamp,
            destroyValue() {},
            valueFieldDescriptions: [{ name: 'watts', valueType: 'double', getFieldValue: lamp => lamp.watts }]
        });

        registerActionComponent({
            name: 'Dim',
            icon: '<svg viewBox="0 0 24 24"><circle cx="12" cy="12" r="8" fill="currentColor" /></svg>',
            properties: [
                { name: 'lamp', type: 'expression', valueType: 'object:bench-lamps/Lamp' },
                { name: 'part', type: 'expression', valueType: 'double' }
            ],
            outputs: [{ name: 'watts', type: 'double', isSequenceOutput: false, isOptionalOutput: true }],
            bodyPropertyName: 'part',
            execute(context) {
                const lamp = context.evalProperty('lamp');
                const part = context.evalProperty('part');
                // Written as a negation so that NaN and undefined are refused too, as every
                // comparison with them is false. 0 and 1 are allowed.
                if (!(part >= 0 && part <= 1)) return context.throwError(`A lamp can't be dimmed to ${part}`);
                // The action goes on after execute has returned, so this is asked for before the
                // timer starts.
                const step = context.startAsyncExecution();
                setTimeout(() => {
                    // The value goes out before the sequence continues, so that the next step
                    // finds it: 60 watts at 0.5 give 30. The execution ends last.
                    step.propagateValue('watts', lamp.watts * part);
                    step.propagateValueThroughSeqout();
                    step.endAsyncExecution();
                });
            }
        });
    }
};
