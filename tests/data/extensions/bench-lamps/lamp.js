// Makes a lamp from its watts, and keeps the parameters with it.
exports.makeLamp = constructorParams => {
    const { watts } = constructorParams ?? {};
    return { constructorParams, watts, status: { label: `Lamp ${watts}`, color: 'green' } };
};
