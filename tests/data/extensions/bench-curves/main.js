/** How the samples change from one to the next, per second. */
function measureSlope(task) {
    const { xStartIndex, xNumSamples, samplingRate, getSampleValueAtIndex } = task;
    const slopeAt = index => (getSampleValueAtIndex(index + 1) - getSampleValueAtIndex(index)) * samplingRate;
    // Each slope needs two samples, so five samples give four slopes, and no index beyond the
    // range is read. At 1000 samples a second, a step from 1 to 1.5 is a slope of 500.
    const data = Float64Array.from({ length: xNumSamples - 1 }, (_, index) => slopeAt(xStartIndex + index));
    task.result = { data, samplingRate, xAxes: { unit: 'time' }, yAxes: { unit: 'unknown' } };
}

/** The mean distance from a level. */
function measureDistance(task) {
    const { xStartIndex, xNumSamples, getSampleValueAtIndex, parameters } = task;
    let sum = 0;
    for (let i = xStartIndex; i < xStartIndex + xNumSamples; i++) sum += getSampleValueAtIndex(i) - parameters.level;
    // Distances keep their sign, so those below the level offset those above: samples 1, 2 and 6
    // at level 2 give (-1 + 0 + 4) / 3 = 1.
    task.result = sum / xNumSamples;
}

/**
 * Scripts return nothing, but leave their answer in task.result: an object with samples for the
 * chart, a plain number for the other.
 */
export default {
    measurementFunctions: [
        { id: 'bench-slope', name: 'Slope', resultType: 'chart', script: measureSlope },
        { id: 'bench-distance', name: 'Distance', parametersDescription: [{ name: 'level', displayName: 'Level', type: 'number', defaultValue: 0 }], script: measureDistance }
    ]
};
