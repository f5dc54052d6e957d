// Loaded before the application, whose clock then goes ahead by the milliseconds in the file "clock-ahead" of its user data.
const { readFileSync } = require('node:fs');
const { join } = require('node:path');

const Clock = Date;
const ahead = join(process.env.BRIVON_USER_DATA, 'clock-ahead');
const now = () => Clock.now() + Number(readFileSync(ahead, 'utf8'));

globalThis.Date = new Proxy(Clock, {
    construct: (_, time) => new Clock(...(time.length > 0 ? time : [now()])),
    get: (_, name) => (name === 'now' ? now : Clock[name])
});
