// Every feature of the home window adds itself when it loads: its tabs, pages, kinds of items and commands.
import './home-tab/register.tsx';
import './projects/new-projects.tsx';
import './projects/register.tsx';
import './instruments/register.tsx';
import './transfer/register.tsx';
import './history/register.tsx';
import './extensions/register.tsx';
import './settings/register.tsx';
import '../../history/browser/register-items.ts';
import '../../history/browser/charts/register.ts';
import '../../history/browser/figures/register.ts';
import '../../instrument-lists/browser/history/list-items.tsx';
import '../../notebooks/browser/register.tsx';
import '../../shortcuts/browser/register.tsx';
import '../../instrument-tab/browser/register.ts';
import '../../runtime/browser/dashboards/register.tsx';
import '../../editor/browser/register.ts';
