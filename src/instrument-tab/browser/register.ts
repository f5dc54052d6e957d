// The tab of an instrument and its pages.
import './instrument-tab.tsx';
import './terminal/register.tsx';
import './shortcuts/register.tsx';
import './lists/register.tsx';
import './scripts/register.tsx';
