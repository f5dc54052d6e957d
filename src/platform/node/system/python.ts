/** What the interpreter of the system may be called, the likeliest first. */
export const PYTHONS = process.platform === 'win32' ? ['python', 'py'] : ['python3', 'python'];

/** Every line comes at once, in the encoding that is expected here; every version of Python knows these. */
export const PYTHON_SETTINGS = { PYTHONUNBUFFERED: '1', PYTHONIOENCODING: 'utf-8' };
